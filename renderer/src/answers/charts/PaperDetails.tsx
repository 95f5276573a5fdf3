import { chartSpecToTable } from '../spec/specTable';
import { type ChartSpec, pairLabel } from '../spec/types';
import { tablesForPaper } from './tablesForPaper';

/** The names of axes or pairs that have a sentence, in the order of the chart. */
function notedIn(spec: ChartSpec): string[] {
  if (!('notes' in spec)) return [];
  const names = 'nodes' in spec ? spec.edges.map((edge) => pairLabel(spec, edge)) : spec.axes;
  return names.filter((name) => spec.notes?.get(name));
}

/** A radar of one series has its values beside the axes. */
const showsValues = (spec: ChartSpec) => 'max' in spec && spec.series.length === 1;

/**
 * The values and sentences that the page shows under the pointer. Documents have them below the
 * drawing, in their own style.
 */
export function PaperDetails({ spec }: { spec: ChartSpec }) {
  const tables = showsValues(spec) ? [] : tablesForPaper(chartSpecToTable(spec));
  return (
    <div className="chart-details">
      {tables.map(({ head, rows }, i) => (
        <table key={i}>
          <thead>
            <tr>
              {head.map((cell, j) => (
                <th key={j}>{cell}</th>
              ))}
            </tr>
          </thead>
          <tbody>
            {rows.map(([name, ...values], j) => (
              <tr key={j}>
                <th>{name}</th>
                {values.map((value, k) => (
                  <td key={k}>{value}</td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      ))}
      {notedIn(spec).map((name) => (
        <p key={name}>
          <b>{name}</b>：{'notes' in spec && spec.notes?.get(name)}
        </p>
      ))}
    </div>
  );
}
