import { Children, type ReactNode } from 'react';

interface SectionProps {
  title: string;
  count: string;
  note?: ReactNode;
  /** Shown at the right end of the head. */
  tools?: ReactNode;
  /** Set for skills, whose cards are wider than those of books. */
  isWide?: boolean;
  /** Shown instead of the cards if there are none. */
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
