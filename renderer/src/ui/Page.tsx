import type { ReactNode } from 'react';
import './Page.css';

interface PageProps {
  title: string;
  /** Set if the page was opened from another one. */
  back?: { label: string; onClick: () => void };
  /** Shown before the title instead of `back`. */
  lead?: ReactNode;
  /** Shown after the title: a hint, or the tabs of the page. */
  note?: ReactNode;
  /** Shown at the right end of the head. */
  tools?: ReactNode;
  /**
   * Everything below the head of `wide` and `column` pages scrolls; `column` is for one column of
   * text. In a `fixed` page only a part scrolls.
   */
  layout: 'wide' | 'column' | 'fixed';
  children: ReactNode;
}

export function Page({ title, back, lead, note, tools, layout, children }: PageProps) {
  return (
    <div className={`page page-${layout}`}>
      <header className="page-head">
        {lead}
        {back && (
          <button type="button" className="btn-icon" title="返回上一页" onClick={back.onClick}>
            ‹ 返回{back.label}
          </button>
        )}
        <h1>{title}</h1>
        {typeof note === 'string' ? <p className="hint">{note}</p> : note}
        <div className="page-tools">{tools}</div>
      </header>
      <div className="page-body">{children}</div>
    </div>
  );
}
