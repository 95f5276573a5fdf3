/*
 * Draws a table of selects, one row per star and one column per branch, over a draft owned by the
 * parent. A choice goes up through `onChange`, and the changed draft comes back down as props;
 * nothing is kept here.
 */
import { memo } from 'react';
import { DIZHI_COLS, MIAO_WANG_STATUSES } from '../../../../charts/ziwei/miaowang';
import type { STAR_CATALOG } from '../../../../charts/ziwei/starCatalog';
import type { MiaoWangMap } from '../../../../charts/ziwei/types';
import { statusIn } from './draft';
import './brightness.css';

type Star = (typeof STAR_CATALOG)[number];
/**
 * All three arguments are strings, so the compiler would not notice star and branch being swapped.
 */
type SetCell = (star: string, branch: string, status: string) => void;

interface BrightnessTableProps {
  stars: readonly Star[];
  draft: MiaoWangMap;
  onChange: SetCell;
}

/**
 * Each row is given only its own star's statuses. Passing the whole draft would give each row a
 * new prop after each edit and defeat the memo, as would an `onChange` that is a new function on
 * each render.
 */
export const BrightnessTable = ({ stars, draft, onChange }: BrightnessTableProps) => (
  <table className="brightness">
    <thead>
      <tr>
        <th>星</th>
        {DIZHI_COLS.map(({ code, name }) => (
          <th key={code}>{name}</th>
        ))}
      </tr>
    </thead>
    <tbody>
      {stars.map((star) => (
        <StarRow key={star.code} star={star} statuses={draft[star.code]} onChange={onChange} />
      ))}
    </tbody>
  </table>
);

interface StarRowProps {
  star: Star;
  /**
   * Undefined when the draft has no entry for the star.
   */
  statuses: MiaoWangMap[string] | undefined;
  onChange: SetCell;
}

/** Memoized, so that a change renders only its own row again. */
const StarRow = memo(function StarRow({ star, statuses, onChange }: StarRowProps) {
  // `statusIn` looks a star up in a whole map, so the row's statuses are wrapped in a map of one
  // star.
  const map = statuses ? { [star.code]: statuses } : {};
  return (
    <tr>
      <th>{star.name}</th>
      {DIZHI_COLS.map(({ code, name }) => {
        // An empty status is shown as 空 and marks the select with `data-empty`. For other values
        // the attribute gets undefined, which leaves it out; React would write false as the text
        // "false", and the attribute would still be present.
        const value = statusIn(map, star.code, code);
        return (
          <td key={code}>
            <select
              title={star.name + name}
              aria-label={star.name + name}
              data-empty={value === '' || undefined}
              value={value}
              onChange={(event) => onChange(star.code, code, event.target.value)}
            >
              {MIAO_WANG_STATUSES.map((status) => (
                <option key={status} value={status}>
                  {status || '空'}
                </option>
              ))}
            </select>
          </td>
        );
      })}
    </tr>
  );
});
