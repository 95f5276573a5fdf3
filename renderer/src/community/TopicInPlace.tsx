import type { ReactNode } from 'react';
import { ConsultationDetail } from './ConsultationDetail';

interface TopicInPlaceProps {
  /** The number of the open topic; empty if none is open. */
  consultNo: string;
  onBack: () => void;
  children: ReactNode;
}

/**
 * Opens topics in place of their list. The list is only hidden, so it keeps its rows and scrolling.
 */
export const TopicInPlace = ({ consultNo, onBack, children }: TopicInPlaceProps) => (
  <>
    {consultNo && <ConsultationDetail consultNo={consultNo} onBack={onBack} />}
    <div className="under-topic" hidden={consultNo !== ''}>
      {children}
    </div>
  </>
);
