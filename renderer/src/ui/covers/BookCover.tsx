import type { CSSProperties } from 'react';
import { coverColor, kindWord } from './coverColor';
import { coverTitle, titleColumns } from './coverTitle';
import './covers.css';

interface BookCoverProps {
  assetType: string;
  assetId: string;
  name: string;
  /** Shown when the pointer comes. */
  hint?: string;
  /** However long it is; otherwise it is cut to one column. */
  hasWholeTitle?: boolean;
}

/** A book or an entry pack: thread-bound, with its title slip at the upper left. */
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
