import type { ReactNode } from 'react';
import { FoldIcon } from './icons';
import './SidePanel.css';

interface SideHeadProps {
  title: string;
  /** Shown instead of the title. */
  heading?: ReactNode;
  /** Shown before the close button. */
  tools?: ReactNode;
  closeLabel: string;
  onClose?: () => void;
}

interface SidePanelProps extends SideHeadProps {
  /** Stays at the bottom while the content scrolls. */
  footer?: ReactNode;
  children: ReactNode;
}

/**
 * The head of all panels at the right edge. It always has the same height, so nothing moves when
 * the user switches panels.
 */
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

export function SidePanel({ footer, children, ...head }: SidePanelProps) {
  return (
    <aside className="side-panel" aria-label={head.title}>
      <SideHead {...head} />
      <div className="side-body">{children}</div>
      {footer && <footer className="side-foot">{footer}</footer>}
    </aside>
  );
}
