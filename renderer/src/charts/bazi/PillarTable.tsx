/*
 * Draws the chart as a table with one table column per entry in `columns`. The single-text rows
 * come from two constant lists through `textRow`, the rows of hidden stems and their ten gods from
 * `listRow`. The component keeps no state: with `hover` given, the pointer handlers of a cell pass
 * on a target that names its row, column and text and carries the columns on display.
 */
import type { PointerEvent } from 'react';
import type { StudyHoverHandlers } from '../useStudyHover';
import type { BaziColumn } from './columns';
import type { BaziCellTarget, BaziRow } from './targets';

interface PillarTableProps {
  columns: readonly BaziColumn[];
  /** Only while study is on. */
  hover?: StudyHoverHandlers<BaziCellTarget>;
}

/** A row with one text per column. A row without a `target` does not react to the pointer. */
interface TextRow {
  title: string;
  text: (column: BaziColumn) => string;
  target?: BaziRow;
  color?: (column: BaziColumn) => string;
  className?: string;
}

const SIGNS: readonly TextRow[] = [
  { title: '主星', text: (column) => column.tenGod, target: 'tenGod' },
  {
    title: '天干',
    text: (column) => column.gan,
    target: 'gan',
    color: (column) => column.ganColor,
    className: 'bazi-sign',
  },
  {
    title: '地支',
    text: (column) => column.zhi,
    target: 'zhi',
    color: (column) => column.zhiColor,
    className: 'bazi-sign',
  },
];

const STATES: readonly TextRow[] = [
  { title: '星运', text: (column) => column.xingYun, target: 'xingYun' },
  { title: '自坐', text: (column) => column.ziZuo, target: 'ziZuo' },
  { title: '空亡', text: (column) => column.xunKong },
  { title: '纳音', text: (column) => column.naYin, target: 'naYin' },
];

/** The four pillars of the birth beside the three of luck. */
export function PillarTable({ columns, hover }: PillarTableProps) {
  // Gives the props to spread on a cell, or undefined without `hover`; spreading undefined adds
  // nothing. `subIdx` is the place in a hidden-stem list and stays undefined for rows with one
  // text.
  const handlers = (row: BaziRow, colIdx: number, text: string, subIdx?: number) => {
    const colLabel = columns[colIdx]?.header ?? '';
    // `shown` matters once another luck pillar is picked: `buildBaziCellFacts` prefers it to the
    // columns of today's luck.
    const target: BaziCellTarget = {
      kind: 'bazi-cell',
      row,
      colIdx,
      colLabel,
      text,
      subIdx,
      shown: columns,
    };
    return (
      hover && {
        onPointerMove: (event: PointerEvent) => hover.handleMove(event, target),
        onPointerLeave: hover.handleLeave,
      }
    );
  };

  // An empty text gets no handlers: the `&&` chain stops at the empty string, and spreading that
  // adds no props.
  const textRow = ({ title, text, target, color, className }: TextRow) => (
    <tr key={title} className={className}>
      <th scope="row">{title}</th>
      {columns.map((column, i) => (
        <td
          key={column.key}
          style={color && { color: color(column) }}
          {...(target && text(column) && handlers(target, i, text(column)))}
        >
          {text(column) || '—'}
        </td>
      ))}
    </tr>
  );

  /** Hidden stems or their ten gods, one per line, so that each stem is level with its ten god. */
  const listRow = (
    title: string,
    row: BaziRow,
    list: (column: BaziColumn) => readonly string[],
  ) => (
    <tr className="bazi-list">
      <th scope="row">{title}</th>
      {columns.map((column, i) => (
        <td key={column.key}>
          {list(column).map((text, at) => (
            <span
              key={at}
              style={{ color: column.hiddenColors[at] ?? 'var(--text-2)' }}
              {...handlers(row, i, text, at)}
            >
              {text}
            </span>
          ))}
        </td>
      ))}
    </tr>
  );

  return (
    <table className="bazi-table hue-text">
      <thead>
        <tr>
          <th scope="row">时间</th>
          {columns.map((column) => (
            <th key={column.key} scope="col">
              {column.header}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>{SIGNS.map(textRow)}</tbody>
      <tbody>
        {listRow('藏干', 'hidden', (column) => column.hidden)}
        {listRow('副星', 'subTenGod', (column) => column.zhiTenGods)}
      </tbody>
      <tbody>{STATES.map(textRow)}</tbody>
    </table>
  );
}
