import type { CSSProperties } from 'react';
import { coverColor, kindWord } from './coverColor';
import { coverTitle, titleColumns } from './coverTitle';
import './covers.css';

interface BookCoverProps {
  assetType: string;
  assetId: string;
  name: string;
  /** Shown on hover. */
  hint?: string;
  /** Shows the whole title in several columns instead of cutting it to one. */
  hasWholeTitle?: boolean;
}

/** The cover of a book or an entry pack: a thread-bound book with the title at the upper left. */
export function BookCover({ assetType, assetId, name, hint, hasWholeTitle }: BookCoverProps) {
  const { text, size } = coverTitle(name);
  const style = {
    '--cover': coverColor(`${assetType}:${assetId}`),
    '--title-size': size,
  } as CSSProperties;
  return (
    <span className="cover cover-book" style={style} title={hasWholeTitle ? name : undefined}>
      <span className="cover-kind">Vondrel · {kindWord(assetType)}</span>
      <span className="cover-title">
        {(hasWholeTitle ? titleColumns(name) : [text]).map((column, i) => (
          <span key={i}>{column}</span>
        ))}
      </span>
      {hint && <span className="cover-hint">{hint}</span>}
    </span>
  );
}
