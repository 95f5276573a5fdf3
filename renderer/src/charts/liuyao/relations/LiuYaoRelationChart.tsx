/*
 * Draws the selected line in the middle of an SVG, with the cards that act on it around it and the
 * relations as arrows between them. linesOf supplies the geometry and lookOf the colour and dash
 * of a type, which lines, labels and legend share. SVG paints in document order, so the order of
 * the children matters: lines come before most cards, and labels after all of them. A click on
 * another card reports its position to the caller, which passes it back as `pos`.
 */
import type { LiuYaoChart, RelationType } from '@vondrel/liuyao';
import { useId, useMemo } from 'react';
import { ArrowDefs, arrowOf } from '../../ArrowDefs';
import {
  LABEL_SIZE,
  linesOf,
  REL_CANVAS,
  REL_COL_L,
  REL_COL_R,
  type RelationLine,
} from './relationLayout';
import { BIAN_LEGEND, lookOf, REL_COLORS, REL_LEGEND } from './relationLook';
import { CenterNode, ChangedNode, HeavenNodes, YaoNode } from './RelationNodes';
import { Text } from './Text';
import './relations.css';

interface LiuYaoRelationChartProps {
  chart: LiuYaoChart;
  /** The selected line, 1 to 6, which is drawn in the middle. */
  pos: number;
  /**
   * If absent, the cards of the other lines are drawn without a button role or a tab stop.
   */
  onSelectYao?: (pos: number) => void;
}

/**
 * Several types may share a colour, and one arrowhead per colour is enough. ArrowDefs and arrowOf
 * must get this same list.
 */
const COLORS = [...new Set(REL_COLORS)];

/** How month, day and the other lines act on one line, and what it changes into. */
export function LiuYaoRelationChart({ chart, pos, onSelectYao }: LiuYaoRelationChartProps) {
  // Hooks have to run in the same order on every render, so this stands before the early return
  // for a `pos` that is not in the chart.
  const lines = useMemo(() => linesOf(chart, pos), [chart, pos]);
  // Ids are global to the page; a prefix per instance keeps two charts from using each other's
  // arrowheads.
  const arrows = useId();
  const yao = chart.yaoList.find((line) => line.pos === pos);
  if (!yao) return null;
  return (
    <div className="ly-rel">
      <svg
        viewBox={`0 0 ${REL_CANVAS.w} ${REL_CANVAS.h}`}
        role="group"
        aria-label={`${yao.liuQin}${yao.ganZhi}${yao.wuxing}的生克冲合刑害`}
      >
        <ArrowDefs prefix={arrows} colors={COLORS} />
        {yao.moving && <ChangedNode chart={chart} yao={yao} />}
        {lines.map((line, index) => (
          <Line key={index} line={line} arrows={arrows} />
        ))}
        <Text x={395} y={26} size={13} className="ly-dim">
          天
        </Text>
        <HeavenNodes chart={chart} yao={yao} />
        <line className="ly-rel-divider" x1={34} y1={130} x2={756} y2={130} />
        <Text x={REL_COL_L} y={118} size={12} className="ly-dim">
          地 · 内卦（初二三）
        </Text>
        <Text x={REL_COL_R} y={118} size={12} className="ly-dim">
          地 · 外卦（四五六）
        </Text>
        {chart.yaoList.map(
          (other) =>
            other !== yao && <YaoNode key={other.pos} yao={other} onSelect={onSelectYao} />,
        )}
        <CenterNode chart={chart} yao={yao} />
        {/* Drawn last, because long rows of labels reach over the edges of the cards. */}
        {lines.map((line, index) => (
          <Label key={index} line={line} />
        ))}
        <Legend title="关系：" y={468} types={REL_LEGEND} step={66} />
        <Legend title="动变：" y={520} types={BIAN_LEGEND} step={74} />
      </svg>
    </div>
  );
}

/**
 * `a` lies at the middle card and `b` at the other one. So 'out' has a head only at `b`, 'in' only
 * at `a`, and any other direction has both. The colour is set on the group, from where its
 * children inherit it.
 */
function Line({ line, arrows }: { line: RelationLine; arrows: string }) {
  const { item, a, b, width, opacity } = line;
  const { color, dash } = lookOf(item.type);
  const arrow = arrowOf(arrows, COLORS, color);
  const way = { x1: a.x, y1: a.y, x2: b.x, y2: b.y };
  return (
    <g className="ly-rel-line" style={{ color }}>
      <title>{item.note}</title>
      <line
        {...way}
        strokeWidth={width}
        strokeDasharray={dash}
        opacity={opacity}
        markerStart={item.direction === 'out' ? undefined : arrow}
        markerEnd={item.direction === 'in' ? undefined : arrow}
      />
      <line {...way} className="ly-rel-catch" />
    </g>
  );
}

/**
 * Kept apart from Line so that the chart can paint the labels after the cards. The position comes
 * from linesOf, and the note is repeated as a tooltip because the text is not inside the group of
 * its line.
 */
function Label({ line: { item, label } }: { line: RelationLine }) {
  return (
    <text
      {...label}
      className="ly-rel-label"
      fontSize={LABEL_SIZE}
      style={{ color: lookOf(item.type).color }}
    >
      <title>{item.note}</title>
      {item.type}
    </text>
  );
}

interface LegendProps {
  title: string;
  y: number;
  types: readonly RelationType[];
  step: number;
}

function Legend({ title, y, types, step }: LegendProps) {
  return (
    <g transform={`translate(24 ${y})`}>
      <Text x={0} y={0} size={12} anchor="start" className="ly-dim">
        {title}
      </Text>
      {types.map((type, index) => {
        const { color, dash } = lookOf(type);
        // The first 52 units are left for the title. With a step of 66 the third entry starts at
        // 52 + 2 × 66 = 184, its sample ends at 206 and its text begins at 212, all counted from
        // the group's own origin.
        const x = 52 + step * index;
        return (
          <g key={type}>
            <line
              x1={x}
              y1={-4}
              x2={x + 22}
              y2={-4}
              strokeWidth={2.2}
              strokeDasharray={dash}
              style={{ stroke: color }}
            />
            <Text x={x + 28} y={0} size={12} anchor="start">
              {type}
            </Text>
          </g>
        );
      })}
    </g>
  );
}
