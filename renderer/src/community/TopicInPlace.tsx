import type { ReactNode } from 'react';
import { ConsultationDetail } from './ConsultationDetail';

interface TopicInPlaceProps {
  /** Of the open topic; empty while there is none. */
  consultNo: string;
  onBack: () => void;
  children: ReactNode;
}

/** A list whose topics open in its place. Meanwhile it keeps its rows and where it was scrolled to. */
export const TopicInPlace = ({ consultNo, onBack, children }: TopicInPlaceProps) => (
  <>
    {consultNo && <ConsultationDetail consultNo={consultNo} onBack={onBack} />}
    <div className="under-topic" hidden={consultNo !== ''}>
      {children}
    </div>
  </>
);
