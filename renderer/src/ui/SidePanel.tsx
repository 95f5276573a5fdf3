import type { ReactNode } from 'react';
import { FoldIcon } from './icons';
import './SidePanel.css';

interface SidePanelProps {
  title: string;
  /** Stands in the place of the title. */
  heading?: ReactNode;
  /** Before the button that closes it. */
  tools?: ReactNode;
  closeLabel: string;
  onClose: () => void;
  /** Stays below what scrolls. */
  footer?: ReactNode;
  children: ReactNode;
}

/** A panel at the right edge of a page. */
export function SidePanel(props: SidePanelProps) {
  const { title, heading, tools, closeLabel, onClose, footer, children } = props;
  return (
    <aside className="side-panel" aria-label={title}>
      <header className="side-head">
        {heading ?? <h2 title={title}>{title}</h2>}
        {tools}
        <button
          type="button"
          className="btn-icon"
          title={closeLabel}
          aria-label={closeLabel}
          onClick={onClose}
        >
          <FoldIcon />
        </button>
      </header>
      <div className="side-body">{children}</div>
      {footer && <footer className="side-foot">{footer}</footer>}
    </aside>
  );
}
