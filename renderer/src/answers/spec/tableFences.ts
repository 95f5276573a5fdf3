import { CHART_LIMITS } from './fields';

/* Answers may also contain two kinds of charts as plain tables. They are converted to the JSON form
   and parsed like any other chart. */

interface Row {
  name: string;
  score: number;
  span: string;
  remark: string;
}

const ADAPTERS = new Map<string, (body: string) => object | undefined>([
  ['hepan-radar', adaptHepanRadar],
  ['life-trend', adaptLifeTrend],
]);

const normalizeLang = (lang: string) => lang.trim().toLowerCase().replaceAll('_', '-');

export const isLegacyChartLang = (lang: string): boolean => ADAPTERS.has(normalizeLang(lang));

/** Returns the chart as JSON, or undefined if the table has too few rows. */
export function legacyChartToJson(lang: string, body: string): string | undefined {
  const spec = ADAPTERS.get(normalizeLang(lang))?.(body);
  return spec && JSON.stringify(spec);
}

function readCells(body: string): string[][] {
  return body
    .split(/\r\n?|\n/)
    .map((line) => line.replace(/^\uFEFF/, '').trim())
    .filter((line) => !/^[\s|:-]*$/.test(line))
    .map((line) => {
      const row = line.replace(/^\|/, '').replace(/\|$/, '');
      // Between such marks, a comma belongs to the text.
      const cells = row.split(row.includes('|') ? '|' : /[,，\t]/);
      return cells.map((cell) => cell.trim());
    });
}

/** Reads scores like 82, "82分" and "**82/100**". Undefined for header cells, which have no number. */
function toNumber(cell = ''): number | undefined {
  const score = cell.replace(/^([\d.*\s]+分?)[/／][\d.*\s]+分?$/, '$1');
  const digits = score.replace(/[^0-9.+-]/g, '');
  return /^[+-]?(\d+(\.\d*)?|\.\d+)$/.test(digits) ? Number(digits) : undefined;
}

function readRows(
  body: string,
  columns: { span?: number; score: number; remark: number },
  most: number,
): Row[] {
  return readCells(body)
    .flatMap((cells) => {
      const score = toNumber(cells[columns.score]);
      const name = cells[0];
      if (!name || score === undefined || !Number.isFinite(score)) return [];
      const span = (columns.span && cells[columns.span]) || '';
      return { name, score, span, remark: cells[columns.remark] ?? '' };
    })
    .slice(0, most);
}

const byScore = (a: Row, b: Row) => a.score - b.score;

/** 合盘: one row for each dimension. */
function adaptHepanRadar(body: string): object | undefined {
  const rows = readRows(body, { score: 1, remark: 2 }, CHART_LIMITS.maxAxes);
  if (rows.length < 3) return undefined;
  const scores = rows.map(({ score }) => score);
  const notes = rows.filter(({ remark }) => remark).map(({ name, remark }) => [name, remark]);
  return {
    type: 'radar',
    title: '合盘匹配度',
    legend: false,
    axes: rows.map(({ name }) => name),
    series: [{ name: '匹配度', values: scores }],
    max: scores.some((score) => score > 5) ? 100 : 5,
    summary: {
      total: Math.round(scores.reduce((sum, score) => sum + score, 0) / rows.length),
      best: rows.toSorted((a, b) => byScore(b, a))[0]?.name,
      worst: rows.toSorted(byScore)[0]?.name,
    },
    notes: notes.length > 0 ? Object.fromEntries(notes) : undefined,
  };
}

/** 大限: one row for each decade. */
function adaptLifeTrend(body: string): object | undefined {
  const rows = readRows(body, { span: 1, score: 2, remark: 3 }, CHART_LIMITS.maxPoints);
  const best = rows.toSorted((a, b) => byScore(b, a))[0];
  if (rows.length < 2 || !best) return undefined;
  return {
    type: 'line',
    title: '大限运势走势',
    unit: '分',
    legend: false,
    smooth: true,
    area: true,
    xAxis: rows.map(({ name, span }) => (span ? `${name} ${span}` : name)),
    series: [{ name: '运势评分', values: rows.map(({ score }) => score) }],
    summary: `走势高峰：${best.name} ${best.score} 分${best.remark && `（${best.remark}）`}`,
  };
}
