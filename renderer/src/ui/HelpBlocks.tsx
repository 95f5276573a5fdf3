import type { ReactNode } from 'react';
import './helpBlocks.css';

/** A part of a help text. Texts may hold **bold** words and `code`. */
export type HelpBlock =
  | { k: 'p' | 'note' | 'warn'; t: string }
  | { k: 'ul' | 'ol'; items: readonly string[] }
  /** The first row is the header. */
  | { k: 'table'; rows: readonly (readonly string[])[] };

type Inline = (text: string) => ReactNode[];

const MARK = /\*\*([^*]+)\*\*|`([^`]+)`/;

export const renderInline: Inline = (text) =>
  text.split(new RegExp(MARK, 'g')).flatMap((piece, i) => {
    // `split` returns the plain texts, and between them both groups of `MARK`, one of which is
    // undefined.
    if (!piece) return [];
    if (i % 3 === 1) return [<b key={i}>{piece}</b>];
    return [i % 3 === 2 ? <code key={i}>{piece}</code> : piece];
  });

/** `hi` renders the texts, for example with search results highlighted. */
export function HelpBlockView({ b, hi = renderInline }: { b: HelpBlock; hi?: Inline }) {
  switch (b.k) {
    case 'p':
      return <p className="help-p">{hi(b.t)}</p>;
    case 'ul':
    case 'ol': {
      const List = b.k;
      return (
        <List className={`help-${b.k}`}>
          {b.items.map((item, i) => (
            <li key={i}>{hi(item)}</li>
          ))}
        </List>
      );
    }
    case 'note':
    case 'warn':
      return (
        <p className={`help-callout help-callout-${b.k}`}>
          <span className="help-callout-tag">{b.k === 'note' ? '提示' : '注意'}</span>
          {hi(b.t)}
        </p>
      );
    case 'table':
      return <HelpTable rows={b.rows} hi={hi} />;
  }
}

function HelpTable({ rows, hi }: { rows: readonly (readonly string[])[]; hi: Inline }) {
  const [head = [], ...body] = rows;
  return (
    <div className="help-table-wrap">
      <table className="help-table">
        <thead>
          <tr>
            {head.map((cell, i) => (
              <th key={i}>{hi(cell)}</th>
            ))}
          </tr>
        </thead>
        <tbody>
          {body.map((row, i) => (
            <tr key={i}>
              {row.map((cell, j) => (
                <td key={j}>{hi(cell)}</td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}
