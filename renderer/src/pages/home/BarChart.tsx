/*
 * Draws a horizontal bar for each key that has a value, scaled to the largest one. The caller sets
 * the order and colours, and decides whether rows can be clicked.
 */
import './BarChart.css';

interface BarChartProps {
  data: Readonly<Record<string, number>>;
  /** The order of the rows; those without data are left out. */
  order: readonly string[];
  /** The colour of a bar. */
  colorOf?: (key: string) => string | undefined;
  /**
   * Turns each row into a button; without it the rows are plain and titleOf has no effect.
   */
  onRowClick?: (key: string) => void;
  titleOf?: (key: string) => string;
}

export function BarChart({ data, order, colorOf, onRowClick, titleOf }: BarChartProps) {
  // A value of 0 keeps its row, with an empty bar. Keys of data that order doesn't name are not
  // drawn.
  const rows = order.flatMap((key) => {
    const value = data[key];
    return value === undefined ? [] : [{ key, value }];
  });
  // The 1 prevents a division by zero when all values are 0, and -Infinity when there are no rows.
  // Values of 2 and 4 give widths of 50% and 100%.
  const max = Math.max(1, ...rows.map(({ value }) => value));
  return (
    <ul className="bars">
      {rows.map(({ key, value }) => {
        const row = (
          <>
            <span className="bars-key">{key}</span>
            <span className="bars-track">
              <span
                className="bars-fill"
                style={{ width: `${(value / max) * 100}%`, background: colorOf?.(key) }}
              />
            </span>
            <span className="bars-value">{value}</span>
          </>
        );
        return (
          <li key={key}>
            {onRowClick ? (
              <button
                type="button"
                className="bars-row bars-link"
                title={titleOf?.(key)}
                onClick={() => onRowClick(key)}
              >
                {row}
              </button>
            ) : (
              <div className="bars-row">{row}</div>
            )}
          </li>
        );
      })}
    </ul>
  );
}
