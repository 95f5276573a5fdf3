import type { ReactNode } from 'react';
import './Guide.css';

interface GuideProps {
  icon: ReactNode;
  title: string;
  text: string;
  /** The buttons for the next steps. */
  children: ReactNode;
}

/** The head of a page while nothing is open. */
export function Guide({ icon, title, text, children }: GuideProps) {
  return (
    <header className="guide">
      {icon}
      <div className="guide-text">
        <h1>{title}</h1>
        <p className="hint">{text}</p>
      </div>
      <div className="guide-tools">{children}</div>
    </header>
  );
}
