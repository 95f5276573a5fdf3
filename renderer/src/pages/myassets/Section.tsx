import { Children, type ReactNode } from 'react';

interface SectionProps {
  title: string;
  count: string;
  note?: ReactNode;
  /** At the right end of the head. */
  tools?: ReactNode;
  /** Skills are wider than books. */
  isWide?: boolean;
  /** In the place of the cards. */
  empty: string;
  children: readonly ReactNode[];
}

export function Section({ title, count, note, tools, isWide, empty, children }: SectionProps) {
  return (
    <section>
      <header className="own-head">
        <h2>
          {title} <small>{count}</small>
        </h2>
        {note}
        {tools}
      </header>
      {Children.count(children) === 0 ? (
        <p className="own-empty">{empty}</p>
      ) : (
        <div className={isWide ? 'own-cards own-wide' : 'own-cards'}>{children}</div>
      )}
    </section>
  );
}
