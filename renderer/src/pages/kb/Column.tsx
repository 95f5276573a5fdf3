import type { ReactNode } from 'react';

interface ColumnProps {
  title: ReactNode;
  tools?: ReactNode;
  children: ReactNode;
}

/** One of the three columns of a tab. Its head stays, the rest scrolls. */
export function Column({ title, tools, children }: ColumnProps) {
  return (
    <section className="card kb-column">
      <header className="card-head compact">
        <h2>{title}</h2>
        {tools}
      </header>
      {children}
    </section>
  );
}
