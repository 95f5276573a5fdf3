import type { CSSProperties } from 'react';
import type { LuckCell } from './luck';

interface LuckStripProps {
  title: string;
  cells: readonly LuckCell[];
  /** The number of cells to leave room for, even if there are fewer. */
  slots: number;
  picked: number;
  onPick: (index: number) => void;
  /** Shown if there are no cells. */
  empty?: string;
}

/** A row of luck pillars to pick from. */
export function LuckStrip({ title, cells, slots, picked, onPick, empty = '—' }: LuckStripProps) {
  return (
    <div className="luck-strip hue-text">
      <h3>{title}</h3>
      <div
        className="luck-cells"
        style={{ '--slots': Math.max(slots, cells.length) } as CSSProperties}
      >
        {cells.map(({ texts, signs }, i) => (
          <button
            key={texts.join()}
            type="button"
            className="luck-cell"
            aria-pressed={i === picked}
            onClick={() => onPick(i)}
          >
            <span className="luck-texts">
              <span>{texts[0]}</span> <span>{texts[1]}</span>
            </span>
            {signs.map(({ name, color, god }, row) => (
              <span key={row} className="luck-sign">
                <b style={{ color }}>{name}</b>
                <i>{god}</i>
              </span>
            ))}
          </button>
        ))}
        {cells.length === 0 && <p className="luck-empty">{empty}</p>}
      </div>
    </div>
  );
}
