import type { ReactNode } from 'react';

interface CardProps {
  title?: string;
  /** Beside the title, at the right end. */
  tools?: ReactNode;
  /** For its place in the page. */
  className?: string;
  children: ReactNode;
}

/** A part of a page. */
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
