/*
 * Draws the small summary that floats beside a palace of the board. The palace number is turned
 * into a grid area and class names, and the prepared texts of `GongHover` are then laid out as a
 * heading, omens and lines.
 */
import { qimenGongCoord } from './grid';
import type { GongHover } from './hover';
import './hover.css';

/** Beside its palace, inside the grid: above it in the bottom row, below it elsewhere. */
function hoverPlacementOf(gong: number): { className: string; gridArea: string } {
  // A number without a place on the grid falls back to the centre, column 2 and row 2.
  const { col, row } = qimenGongCoord(gong) ?? { col: 2, row: 2 };
  // Columns count from 1 and the array from 0. Column 3 in row 3 gives `qm-over qm-right
  // qm-upwards` and the area `3 / 3`.
  const side = ['left', 'middle', 'right'][col - 1];
  return {
    className: `qm-over qm-${side}${row === 3 ? ' qm-upwards' : ''}`,
    gridArea: `${row} / ${col}`,
  };
}

/** A summary of a palace, shown while the pointer rests on it. */
export function GongHoverPopup({ info }: { info: GongHover }) {
  // `more` is the number of entries not listed here; at 0 the hint about them is left out.
  const { gong, gua, element, numbers, omens, lines, more } = info;
  const { className, gridArea } = hoverPlacementOf(gong);
  return (
    <div className={className} style={{ gridArea }} aria-hidden="true">
      <div className="pop qm-hover">
        <header>
          <b>
            {gua}
            {gong}
          </b>
          {element}
          {numbers.map(({ key, short, value }) => (
            <span key={key}>
              <small>{short}</small> {value}
            </span>
          ))}
        </header>
        {omens.map(({ type, label, note }) => (
          <p key={label} className="qm-hover-omen">
            <span className="badge">{type}</span> <b>{label}</b> {note}
          </p>
        ))}
        {lines.map(({ layer, name, grade, text, fromJi }, i) => (
          <p key={i}>
            <span className="badge">{layer}</span> {name && <b>{name}</b>} {grade}{' '}
            {fromJi && <span className="badge badge-brand">寄宫</span>} {text}
          </p>
        ))}
        {lines.length === 0 && <p className="hint">本宫无克应</p>}
        {more > 0 && <p className="hint">{`另有 ${more} 条，详见宫位详情`}</p>}
      </div>
    </div>
  );
}
