import type { ReactNode } from 'react';
import './Entries.css';

interface EntriesProps {
  /** Set while the entries are on their way: a change would look as if it still counted. */
  isSending: boolean;
  children: ReactNode;
}

/** The entries of a form that is sent with `useSending`. */
export const Entries = ({ isSending, children }: EntriesProps) => (
  <fieldset className="entries" disabled={isSending}>
    {children}
  </fieldset>
);
