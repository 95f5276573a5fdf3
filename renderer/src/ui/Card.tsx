import type { ReactNode } from 'react';

interface CardProps {
  title?: string;
  /** Shown in the head, at the right end. */
  tools?: ReactNode;
  /** Class for the layout of the page. */
  className?: string;
  children: ReactNode;
}

/** A section of a page in a frame. */
export function Card({ title, tools, className = '', children }: CardProps) {
  return (
    <section className={`card ${className}`}>
      {title && (
        <header className="card-head">
          <h2>{title}</h2>
          {tools}
        </header>
      )}
      {children}
    </section>
  );
}
