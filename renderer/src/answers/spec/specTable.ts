/*
 * Writes a checked chart as a table of texts, with one row for each item, pair or label. It relies
 * on the checks of parseChartSpec, such as a pie total above 0 and series as long as their labels.
 */
import { type ChartSpec, pairLabel } from './types';

export interface DataTable {
  head: string[];
  rows: string[][];
}

/**
 * Whole numbers stay as they are, others get one decimal: 1.25 becomes "1.3".
 */
const written = (value: number) => (Number.isInteger(value) ? String(value) : value.toFixed(1));

export function chartSpecToTable(spec: ChartSpec): DataTable {
  switch (spec.type) {
    case 'pie': {
      const total = spec.items.reduce((sum, { value }) => sum + value, 0);
      return {
        head: ['项目', '数值', '占比'],
        rows: spec.items.map(({ name, value }) => [
          name,
          written(value),
          `${((value / total) * 100).toFixed(1)}%`,
        ]),
      };
    }
    case 'triad-matrix':
      return {
        head: ['关系', '总分', ...spec.axes],
        rows: spec.edges.map((edge) => [
          pairLabel(spec, edge),
          written(edge.score),
          ...(spec.axes.length > 0 ? edge.dims.map(written) : []),
        ]),
      };
    default: {
      // Among the types left here, only the radar ones have `axes`.
      const isRadar = 'axes' in spec;
      const labels = isRadar ? spec.axes : spec.xAxis;
      return {
        head: [isRadar ? '维度' : '项目', ...spec.series.map(({ name }) => name)],
        rows: labels.map((label, i) => [
          label,
          ...spec.series.map(({ values }) => written(values[i] ?? 0)),
        ]),
      };
    }
  }
}
