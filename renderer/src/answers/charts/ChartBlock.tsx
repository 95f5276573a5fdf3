/*
 * Turns the raw text of a chart in an answer into a drawn chart. A skeleton stands in until the
 * code fence is closed; then the text is parsed, and a failed parse shows the reason with the raw
 * data. A parsed chart goes into a `ChartFrame`, which calls back with the drawing context, and
 * the chart's type picks the component that draws. The triad matrix takes its own path, because
 * pressing a pair can open a radar of that pair's scores below it.
 */
import { memo, type ReactNode, useState } from 'react';
import { parseChartSpec } from '../spec/parseChartSpec';
import { chartSpecToTable } from '../spec/specTable';
import { type ChartSpec, pairLabel, type RadarSpec, type TriadSpec } from '../spec/types';
import { BarChart } from './BarChart';
import { ChartFrame, ChartSkeleton } from './ChartFrame';
import type { DrawingContext } from './Drawing';
import { LineChart } from './LineChart';
import { NARROW_PAPER_WIDTH, PAPER_WIDTH } from './onPaper';
import { PaperDetails } from './PaperDetails';
import { PieChart } from './PieChart';
import { RadarChart } from './RadarChart';
import { TriadMatrix } from './TriadMatrix';

/**
 * Keyed by the chart's type, so a new type does not compile until it has a height here.
 */
const HEIGHTS: Readonly<Record<ChartSpec['type'], number>> = {
  line: 220,
  bar: 220,
  pie: 220,
  radar: 260,
  'radar-multi': 260,
  'triad-matrix': 280,
};
const DRILL_HEIGHT = 240;

interface ChartBlockProps {
  raw: string;
  /** True if the end of the code fence has arrived. */
  closed: boolean;
}

/** A chart in an answer. Exports find charts by this element. */
export const ChartBlock = memo(function ChartBlock({ raw, closed }: ChartBlockProps) {
  return (
    <div className="chart-block">
      {/* The key resets hidden series and open details if another chart takes this place. */}
      {closed ? <Chart key={raw} raw={raw} /> : <ChartSkeleton />}
    </div>
  );
});

function Chart({ raw }: { raw: string }) {
  // Parsed once per mount, in the state initialiser. This stays correct because `ChartBlock` uses
  // `raw` as the key, so other text mounts a new `Chart`; without that key the old reading would
  // remain.
  const [reading] = useState(() => parseChartSpec(raw));
  if (!reading.ok) return <ChartFallback raw={raw} reason={reading.reason} />;
  const { spec } = reading;
  if (spec.type === 'triad-matrix') return <TriadBlock spec={spec} />;
  return (
    <ChartFrame
      {...frameOf(spec)}
      legendItems={(spec.type === 'pie' ? spec.items : spec.series).map(({ name }) => name)}
    >
      {(ctx) => drawingOf(spec, ctx)}
    </ChartFrame>
  );
}

/**
 * The frame's props that every kind of chart shares; the legend names differ and are added by the
 * callers. A chart with `axes`, such as a radar, gets the narrow width in documents, while line
 * and bar charts have `xAxis` and do not match.
 */
const frameOf = (spec: ChartSpec) => ({
  title: spec.title,
  unit: spec.unit,
  summary: spec.summary,
  legend: spec.legend,
  height: HEIGHTS[spec.type],
  paperWidth: 'axes' in spec ? NARROW_PAPER_WIDTH : PAPER_WIDTH,
  table: chartSpecToTable(spec),
  details: <PaperDetails spec={spec} />,
});

/**
 * `Chart` has already sent the triad matrix elsewhere, and the parameter type holds callers to
 * that.
 */
function drawingOf(spec: Exclude<ChartSpec, TriadSpec>, ctx: DrawingContext): ReactNode {
  switch (spec.type) {
    case 'line':
      return <LineChart spec={spec} ctx={ctx} />;
    case 'bar':
      return <BarChart spec={spec} ctx={ctx} />;
    case 'pie':
      return <PieChart spec={spec} ctx={ctx} />;
    // Takes both `radar` and `radar-multi`.
    default:
      return <RadarChart spec={spec} ctx={ctx} />;
  }
}

function ChartFallback({ raw, reason }: { raw: string; reason: string }) {
  return (
    <div className="chart-fallback">
      <p>图表无法渲染：{reason}（以下为原始数据）</p>
      <pre>{raw}</pre>
    </div>
  );
}

function TriadBlock({ spec }: { spec: TriadSpec }) {
  // Index into `spec.edges` of the open pair, or null. It has to be compared with null, since 0 is
  // the first pair.
  const [drilled, setDrilled] = useState<number | null>(null);
  // Pressing the open pair again closes it; pressing another one switches to it, and the changed
  // key then mounts a fresh `DrillDown` that scrolls into view.
  const onDrill = (edge: number) => setDrilled(edge === drilled ? null : edge);
  const edge = drilled === null ? undefined : spec.edges[drilled];
  return (
    <>
      <ChartFrame
        {...frameOf(spec)}
        legendItems={spec.edges.map((one) => pairLabel(spec, one))}
        legendColorMode="rel"
      >
        {(ctx) => (
          <TriadMatrix spec={spec} ctx={ctx} onDrill={spec.axes.length > 0 ? onDrill : undefined} />
        )}
      </ChartFrame>
      {edge && edge.dims.length > 0 && (
        <DrillDown
          key={drilled}
          title={`${pairLabel(spec, edge)} 各维度`}
          axes={spec.axes}
          values={edge.dims}
          onClose={() => setDrilled(null)}
        />
      )}
    </>
  );
}

interface DrillDownProps {
  title: string;
  axes: string[];
  values: number[];
  onClose: () => void;
}

/**
 * Kept outside the component so that the ref is the same function on each render; an inline one
 * would be called again every time and scroll the page. React may pass null when the element goes.
 */
const bringIntoView = (element: Element | null) => element?.scrollIntoView({ block: 'nearest' });

/** A radar chart with the scores of one pair. */
function DrillDown({ title, axes, values, onClose }: DrillDownProps) {
  // Builds an ordinary radar spec from the pair's scores, so that the drawing and the table need
  // no special case. The scale is fixed at 100, which keeps different pairs comparable.
  const spec: RadarSpec = {
    type: 'radar',
    title,
    axes,
    series: [{ name: '匹配度', values }],
    max: 100,
    legend: false,
  };
  return (
    <div className="chart-drill" ref={bringIntoView}>
      <header>
        <span>下钻：{title}</span>
        <button type="button" className="link" onClick={onClose}>
          收起
        </button>
      </header>
      <ChartFrame
        legend={false}
        legendItems={[]}
        height={DRILL_HEIGHT}
        table={chartSpecToTable(spec)}
      >
        {(ctx) => <RadarChart spec={spec} ctx={ctx} />}
      </ChartFrame>
    </div>
  );
}
