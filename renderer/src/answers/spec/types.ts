export interface Series {
  name: string;
  values: number[];
}

export type Summary = string | ReadonlyMap<string, string | number | boolean>;
export type Notes = ReadonlyMap<string, string>;

interface Common {
  title?: string;
  unit?: string;
  legend: boolean;
  summary?: Summary;
}

export interface LineSpec extends Common {
  type: 'line';
  xAxis: string[];
  series: Series[];
  smooth: boolean;
  area: boolean;
}

export interface BarSpec extends Common {
  type: 'bar';
  xAxis: string[];
  series: Series[];
  stacked: boolean;
}

export interface PieSpec extends Common {
  type: 'pie';
  items: { name: string; value: number }[];
  donut: boolean;
}

export interface RadarSpec extends Common {
  type: 'radar' | 'radar-multi';
  axes: string[];
  series: Series[];
  /** The value of the outer ring. */
  max: number;
  /** The keys are the names of the axes. */
  notes?: Notes;
}

/** The relation of two of the three parties. */
export interface TriadEdge {
  from: number;
  to: number;
  score: number;
  /** One score for each axis, or none. */
  dims: number[];
}

export interface TriadSpec extends Common {
  type: 'triad-matrix';
  nodes: { name: string }[];
  edges: TriadEdge[];
  axes: string[];
  overall?: number;
  /** The keys are the labels of the pairs. */
  notes?: Notes;
}

/** The checked description of a chart. Missing names are filled in. */
export type ChartSpec = LineSpec | BarSpec | PieSpec | RadarSpec | TriadSpec;

export function pairLabel({ nodes }: TriadSpec, { from, to }: TriadEdge): string {
  return `${nodes[from]?.name} × ${nodes[to]?.name}`;
}
