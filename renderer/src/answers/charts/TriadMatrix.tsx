/*
 * Draws three parties as a triangle whose edges show the score of each pair. `layoutTriad` places
 * nodes, edges and badges and finds the strongest and weakest visible pair; `TriadMatrix` renders
 * them and holds two independent states. Hovering an edge fades the others and opens a tooltip,
 * while pressing the centre toggles a written conclusion. An edge is identified throughout by its
 * position in `spec.edges`, which also selects its colour and is passed to `onDrill`.
 */
import { type KeyboardEvent, useState } from 'react';
import { pairLabel, type TriadSpec } from '../spec/types';
import { ChartTooltip } from './ChartTooltip';
import { Drawing, type DrawingContext } from './Drawing';
import { polarPoint } from './geometry/paths';
import { axisAngle } from './geometry/radar';
import { fmtNum } from './geometry/scale';
import { relColor } from './palette';
import { useHovered } from './useHovered';

const NODE_R = 17;
/**
 * Room outside the triangle for the circle and name of the top node: the name's baseline is 23
 * pixels above the node's centre, which leaves 11 for the letters.
 */
const MARGIN = 34;
const LEAST_RADIUS = 30;
const BADGE_OFFSET = 13;
/**
 * Visible edges are only 2 to 8 pixels wide, so a second, wider line on top of each one takes the
 * pointer.
 */
const HIT_WIDTH = 18;
const CENTRE_R = 24;

/** The position of each party's name beside its circle. */
const NAMES = [
  { dx: 0, dy: -NODE_R - 6, anchor: 'middle' },
  { dx: 6, dy: NODE_R + 14, anchor: 'start' },
  { dx: -6, dy: NODE_R + 14, anchor: 'end' },
] as const;

export function layoutTriad(spec: TriadSpec, { width, height, hidden }: DrawingContext) {
  const [cx, cy] = [width / 2, height / 2];
  // A 256 × 150 drawing gives 75 - 34 = 41. In very small drawings the lower limit wins over the
  // margin.
  const radius = Math.max(LEAST_RADIUS, Math.min(cx, cy) - MARGIN);
  // Node 0 is at the top, 1 at the lower right and 2 at the lower left. `NAMES` relies on this
  // order.
  const nodes = spec.nodes.map((_, i) => polarPoint(cx, cy, radius, axisAngle(i, 3)));
  const edges = spec.edges
    .map((edge, index) => {
      // `from` and `to` are indices into the nodes and must be valid, as nothing checks them here.
      const [from, to] = [nodes[edge.from]!, nodes[edge.to]!];
      const middle = { x: (from.x + to.x) / 2, y: (from.y + to.y) / 2 };
      const reach = Math.hypot(middle.x - cx, middle.y - cy);
      // Pushes the badge 13 pixels outwards from the middle of its edge. With a radius of 41 that
      // middle is 20.5 from the centre, so the factor is about 1.63 and the badge ends up 33.5
      // away. The least radius keeps `reach` above zero for two different nodes.
      const outwards = 1 + BADGE_OFFSET / reach;
      // The line width grows from 2 at a score of 0 to 5 at 50 and 8 at 100. Scores beyond that
      // range are clamped for the width only.
      return {
        ...edge,
        index,
        line: { x1: from.x, y1: from.y, x2: to.x, y2: to.y },
        width: 2 + (Math.min(100, Math.max(0, edge.score)) / 100) * 6,
        badge: { x: cx + (middle.x - cx) * outwards, y: cy + (middle.y - cy) * outwards },
      };
    })
    .filter(({ index }) => !hidden.includes(index));
  // If scores are equal, the earlier pair wins.
  const byScore = edges.toSorted((a, b) => b.score - a.score);
  // Undefined if all edges are hidden, and the conclusion then leaves out this pair.
  const strongest = byScore[0];
  // Searches in the original order, because the last sorted entry would be the later of two
  // equals: scores of 20, 90 and 20 give edge 0, not 2. If all scores are equal, this is the same
  // object as `strongest`, and the conclusion mentions it only once.
  const weakest = edges.find(({ score }) => score === byScore.at(-1)?.score);
  return { cx, cy, nodes, edges, strongest, weakest };
}

/**
 * Without `onDrill`, edges still react to hovering, but clicks do nothing and the hint in the
 * conclusion is omitted.
 */
interface TriadMatrixProps {
  spec: TriadSpec;
  ctx: DrawingContext;
  /** Called when an edge is clicked. */
  onDrill?: (edge: number) => void;
}

/** Shows three parties and how well each two of them match. */
export function TriadMatrix({ spec, ctx, onDrill }: TriadMatrixProps) {
  const [hovered, zone] = useHovered();
  const [isOpen, setOpen] = useState(false);
  const { cx, cy, nodes, edges, strongest, weakest } = layoutTriad(spec, ctx);
  const current = edges.find(({ index }) => index === hovered);
  const { overall, axes } = spec;
  const toggle = () => setOpen(!isOpen);
  const described = (edge: (typeof edges)[number]) =>
    `${pairLabel(spec, edge)}（${fmtNum(edge.score)}）`;
  return (
    <>
      <Drawing ctx={ctx} label={spec.title ?? '三角关系矩阵'} interactive>
        {edges.map(({ index, line, width }) => (
          <g key={index}>
            <line
              className="triad-edge"
              {...line}
              stroke={relColor(index)}
              strokeWidth={width}
              opacity={!current || index === hovered ? 0.9 : 0.45}
            />
            <line
              className={onDrill ? 'triad-hit triad-press' : 'triad-hit'}
              {...line}
              strokeWidth={HIT_WIDTH}
              onClick={() => onDrill?.(index)}
              {...zone(index)}
            />
          </g>
        ))}
        {edges.map(({ index, badge, score }) => {
          const text = fmtNum(score);
          // Estimates the text at 7 pixels per character plus 12 of padding, so "12.3" gets a
          // badge 40 pixels wide.
          const width = text.length * 7 + 12;
          return (
            <g key={index} className="triad-badge">
              <rect x={badge.x - width / 2} y={badge.y - 9} width={width} height={18} rx={9} />
              <text {...badge}>{text}</text>
            </g>
          );
        })}
        {nodes.map(({ x, y }, i) => {
          // The circle shows the first two characters of this name. Spreading the string splits it
          // by code point, so a rare character stored as a surrogate pair isn't cut in half.
          const name = spec.nodes[i]?.name ?? '';
          const { dx, dy, anchor } = NAMES[i]!;
          return (
            <g key={i} className="triad-node">
              <circle cx={x} cy={y} r={NODE_R} />
              <text x={x} y={y}>
                {[...name].slice(0, 2).join('')}
              </text>
              <text className="triad-name" x={x + dx} y={y + dy} textAnchor={anchor}>
                {name}
              </text>
            </g>
          );
        })}
        {overall !== undefined && (
          <g
            className="triad-centre triad-press"
            role="button"
            tabIndex={0}
            aria-label="整体契合度，点击展开结论"
            aria-expanded={isOpen}
            onClick={toggle}
            onKeyDown={(event) => isPress(event) && toggle()}
          >
            <circle cx={cx} cy={cy} r={CENTRE_R} />
            <text x={cx} y={cy - 5}>
              {fmtNum(overall)}
            </text>
            <text className="triad-caption" x={cx} y={cy + 11}>
              整体
            </text>
          </g>
        )}
      </Drawing>
      {current && (
        <ChartTooltip
          x={current.badge.x}
          y={Math.max(0, current.badge.y - 12)}
          containerWidth={ctx.width}
          title={pairLabel(spec, current)}
          rows={[
            { label: '总分', value: fmtNum(current.score), color: relColor(current.index) },
            ...(current.dims.length > 0 ? axes : []).map((label, i) => ({
              label,
              value: fmtNum(current.dims[i] ?? 0),
            })),
          ]}
          footnote={spec.notes?.get(pairLabel(spec, current))}
        />
      )}
      {isOpen && overall !== undefined && (
        <div className="triad-conclusion">
          <b>整体契合度 {fmtNum(overall)}</b>
          {strongest && <p>最强关系：{described(strongest)}</p>}
          {weakest && weakest !== strongest && <p>短板关系：{described(weakest)}</p>}
          {onDrill && <p className="hint">点击任一条边可下钻查看该对的详细雷达图</p>}
        </div>
      )}
    </>
  );
}

/**
 * An SVG group has no keyboard behaviour of its own, even with the role of a button. Preventing
 * the default keeps the space bar from scrolling the page.
 */
function isPress(event: KeyboardEvent): boolean {
  const pressed = event.key === 'Enter' || event.key === ' ';
  if (pressed) event.preventDefault();
  return pressed;
}
