import type { ReactNode } from 'react';
import { FoldIcon } from './icons';
import './SidePanel.css';

interface SideHeadProps {
  title: string;
  /** Stands in the place of the title. */
  heading?: ReactNode;
  /** Before the button that closes it. */
  tools?: ReactNode;
  closeLabel: string;
  onClose?: () => void;
}

interface SidePanelProps extends SideHeadProps {
  /** Stays below what scrolls. */
  footer?: ReactNode;
  children: ReactNode;
}

/** The head of whatever opens at the right edge: as high in each, so that nothing moves between them. */
export function SideHead({ title, heading, tools, closeLabel, onClose }: SideHeadProps) {
  return (
    <header className="side-head compact">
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
  );
}

/** A panel at the right edge of a page. */
export function SidePanel({ footer, children, ...head }: SidePanelProps) {
  return (
    <aside className="side-panel" aria-label={head.title}>
      <SideHead {...head} />
      <div className="side-body">{children}</div>
      {footer && <footer className="side-foot">{footer}</footer>}
    </aside>
  );
}
