import { type Point, polarPoint } from './geometry/paths';

interface Slice {
  name: string;
  index: number;
  share: number;
  start: number;
  end: number;
}

interface Pie {
  cx: number;
  cy: number;
  outer: number;
}

const LINE_H = 13;
/** From the edge of the pie to the bend of the line, and from its centre to the column of names. */
const BEND = 7;
const COLUMN = 24;

interface Label<Named> {
  slice: Named;
  text: Point;
  isRight: boolean;
}

/**
 * Places the names in a column on either side of the pie, each as near to its slice as it can be.
 * If there are too many for the height of the pie, the smallest slices get none.
 */
export function placeNames<Named extends Slice>(
  slices: readonly Named[],
  { cx, cy, outer }: Pie,
): Label<Named>[] {
  const middleOf = ({ start, end }: Slice) => (start + end) / 2;
  const most = Math.floor((2 * outer) / LINE_H) + 1;
  return [true, false].flatMap((isRight) => {
    const side = slices
      .filter((slice) => middleOf(slice) <= Math.PI === isRight)
      .toSorted((a, b) => b.share - a.share)
      .slice(0, most)
      // From top to bottom.
      .toSorted((a, b) => (isRight ? a.start - b.start : b.start - a.start));
    const heights = side.map((slice) => polarPoint(cx, cy, outer + BEND, middleOf(slice)).y);
    heights.forEach((y, i) => {
      heights[i] = Math.max(y, i === 0 ? cy - outer : heights[i - 1]! + LINE_H);
    });
    for (let i = heights.length - 1, lowest = cy + outer; i >= 0; i--, lowest -= LINE_H)
      heights[i] = Math.min(heights[i]!, lowest);
    const x = cx + (outer + COLUMN) * (isRight ? 1 : -1);
    return side.map((slice, i) => ({ slice, text: { x, y: heights[i]! }, isRight }));
  });
}

/** In documents, the name and share of each slice stand beside it, because colours may be lost. */
export function SliceNames({ slices, ...pie }: Pie & { slices: readonly Slice[] }) {
  const { cx, cy, outer } = pie;
  return placeNames(slices, pie).map(({ slice, text, isRight }) => {
    const { index, name, share, start, end } = slice;
    const from = polarPoint(cx, cy, outer, (start + end) / 2);
    const bend = polarPoint(cx, cy, outer + BEND, (start + end) / 2);
    return (
      <g key={index}>
        <path
          className="chart-axis"
          d={`M${from.x},${from.y}L${bend.x},${bend.y}L${text.x},${text.y}`}
        />
        <text
          className="chart-radar-label"
          x={text.x + (isRight ? 4 : -4)}
          y={text.y}
          textAnchor={isRight ? 'start' : 'end'}
        >
          {name} {(share * 100).toFixed(1)}%
        </text>
      </g>
    );
  });
}
