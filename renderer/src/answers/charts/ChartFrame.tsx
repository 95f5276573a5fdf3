/*
 * Puts the shared card around a chart and owns the state of its legend. The frame settles the
 * width, measured on the page or fixed in documents, and passes it to `children` with the height
 * and the hidden indices; the chart then draws itself from that context. A press on a legend
 * button changes the hidden list, which renders the drawing again without those series. The table
 * gets its data from the caller, so hiding a series leaves its rows in place.
 */
import { type ReactNode, useState } from 'react';
import type { DataTable } from '../spec/specTable';
import type { Summary } from '../spec/types';
import type { DrawingContext } from './Drawing';
import { PAPER_WIDTH, useOnPaper } from './onPaper';
import { relColor, seriesColor } from './palette';
import { useMeasure } from './useMeasure';
import './chart.css';

interface ChartFrameProps {
  title?: string;
  unit?: string;
  summary?: Summary;
  /** In the order of the chart. With fewer than two items, no legend is shown. */
  legendItems: readonly string[];
  /**
   * Asks for a legend; `legendItems` must also have at least two names.
   */
  legend: boolean;
  /** Height of the drawing. */
  height: number;
  /** The width in documents. */
  paperWidth?: number;
  /**
   * Without rows, the button for the table is left out too.
   */
  table: DataTable;
  /**
   * Chooses the palette of the legend swatches, which must be the one that the drawing uses.
   */
  legendColorMode?: 'series' | 'rel';
  /** Shown below the drawing in documents. */
  details?: ReactNode;
  /**
   * Called during render, and not while the width is 0, so a drawing can count on a positive
   * width.
   */
  children: (ctx: DrawingContext) => ReactNode;
}

/** The card around a chart: title, summary, legend and table, which all kinds share. */
export function ChartFrame(props: ChartFrameProps) {
  const { title, unit, summary, legendItems, height, table, legendColorMode = 'series' } = props;
  const [measure, measured] = useMeasure();
  const onPaper = useOnPaper();
  // In documents the measured width is ignored.
  const width = onPaper ? (props.paperWidth ?? PAPER_WIDTH) : measured;
  // Positions in `legendItems`, which have to match the positions in the chart's own list, since
  // the drawing filters by them. They are kept in the order of the presses.
  const [hidden, setHidden] = useState<readonly number[]>([]);
  const hasLegend = props.legend && legendItems.length > 1;
  // With 0 and 2 hidden, pressing 2 leaves 0, and pressing 1 gives 0, 2, 1. A new array is made
  // each time, as React would skip the render for a changed old one.
  const toggle = (index: number) =>
    setHidden(
      hidden.includes(index) ? hidden.filter((other) => other !== index) : [...hidden, index],
    );
  return (
    <section className="chart-card">
      {title && (
        <h3 className="chart-title">
          {title}
          {unit && <small>{unit}</small>}
        </h3>
      )}
      <div
        ref={measure}
        className="chart-plot"
        style={{ minHeight: `calc(${height}px * var(--fs))` }}
      >
        {width > 0 && props.children({ width, height, hidden, onPaper })}
      </div>
      {hasLegend && (
        <div className="chart-legend">
          {legendItems.map((name, i) => {
            const isShown = !hidden.includes(i);
            // Coloured by position in the full list, so the swatches do not shift when a series is
            // hidden.
            const color = legendColorMode === 'rel' ? relColor(i) : seriesColor(i);
            return (
              <button
                key={i}
                type="button"
                aria-pressed={isShown}
                title={isShown ? '点击隐藏' : '点击显示'}
                onClick={() => toggle(i)}
              >
                <i style={{ background: color }} />
                <span>{name}</span>
              </button>
            );
          })}
        </div>
      )}
      <SummaryBar summary={summary} />
      {onPaper && props.details}
      {table.rows.length > 0 && <TableArea {...table} />}
      {hasLegend && legendItems.length > 2 && legendColorMode === 'series' && (
        <p className="chart-a11y-hint">提示：不同系列同时使用线型/纹理区分，可点击图例单独查看</p>
      )}
    </section>
  );
}

/**
 * Keys without an entry here are shown as they are.
 */
const SUMMARY_LABELS = new Map([
  ['total', '总分'],
  ['overall', '整体'],
  ['best', '最强项'],
  ['worst', '最弱项'],
]);

/**
 * A summary is either a sentence, shown as a paragraph, or a map of keys to values, shown as pairs
 * in the map's order. A missing or empty map shows nothing. Fractions get one decimal, so 86.54
 * reads 86.5, while 87 stays 87.
 */
function SummaryBar({ summary }: { summary?: Summary }) {
  if (typeof summary === 'string') return <p className="chart-summary">{summary}</p>;
  if (!summary?.size) return null;
  return (
    <dl className="chart-summary">
      {[...summary].map(([key, value]) => (
        <div key={key}>
          <dt>{SUMMARY_LABELS.get(key) ?? key}</dt>
          <dd>
            {typeof value === 'number' && !Number.isInteger(value)
              ? value.toFixed(1)
              : String(value)}
          </dd>
        </div>
      ))}
    </dl>
  );
}

/**
 * Starts closed, and builds the table only while it is open. Cells are keyed by position, because
 * names and values may repeat.
 */
function TableArea({ head, rows }: DataTable) {
  const [open, setOpen] = useState(false);
  return (
    <div className="chart-table-wrap">
      <button type="button" className="link" aria-expanded={open} onClick={() => setOpen(!open)}>
        {open ? '收起数据表' : '查看数据表'}
      </button>
      {open && (
        <div className="chart-table">
          <table>
            <thead>
              <tr>
                {head.map((cell, i) => (
                  <th key={i}>{cell}</th>
                ))}
              </tr>
            </thead>
            <tbody>
              {rows.map((row, i) => (
                <tr key={i}>
                  {row.map((cell, j) => (
                    <td key={j}>{cell}</td>
                  ))}
                </tr>
              ))}
            </tbody>
          </table>
        </div>
      )}
    </div>
  );
}

/** Shown while the data of a chart is still arriving. */
export function ChartSkeleton() {
  return (
    <section className="chart-card chart-skeleton" aria-busy="true">
      <i />
      <p>图表生成中…</p>
    </section>
  );
}
