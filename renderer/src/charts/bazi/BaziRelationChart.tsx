/*
 * Draws the stems and branches of the pillars as two rows of nodes in an SVG, joined by labelled
 * relation lines. The names become lines through `buildBaziRelLines`, and `layoutRelations` turns
 * these into shapes that depend on the text zoom, which follows the drawn width. The node under
 * the pointer is state of the chart: nodes set it, and lines that do not touch it are faded. Nodes
 * and lines share one set of study hover handlers, and plain SVG tooltips appear only while study
 * is off.
 */
import {
  type CSSProperties,
  type PointerEvent,
  useCallback,
  useId,
  useMemo,
  useState,
} from 'react';
import { type StudyHoverEvent, type StudyHoverHandlers, useStudyHover } from '../useStudyHover';
import {
  CHART_WIDTH,
  COLS,
  GY,
  layoutRelations,
  NODE_RADIUS,
  REL_LABEL,
  type RelShape,
  textZoomOf,
  X,
  ZY,
} from './relationLayout';
import {
  type BaziNode,
  type BaziRelTarget,
  type BaziRelType,
  buildBaziRelLines,
} from './relations';
import { type BaziStudyTarget, studyKeyOf } from './targets';
import { wuxingColorVar, wuxingOf } from '../wuxing';
import './relations.css';

export interface BaziRelationChartProps {
  /** The stems and the branches of the four pillars of the birth. */
  gans: readonly string[];
  zhis: readonly string[];
  studyOn?: boolean;
  onStudyHover?: (event: StudyHoverEvent<BaziStudyTarget>) => void;
  onStudyProbe?: () => void;
}

type Hover = StudyHoverHandlers<BaziStudyTarget>;

/**
 * `Object.keys` returns plain strings, hence the cast. The order of the labels is also the order
 * of the legend.
 */
const REL_TYPES = Object.keys(REL_LABEL) as BaziRelType[];

/** 干支关系: the relations between the stems and branches of the four pillars. */
export function BaziRelationChart(props: BaziRelationChartProps) {
  const { gans, zhis, studyOn = false, onStudyHover, onStudyProbe } = props;
  // Holds a node id such as g0 or z3; while it is null, no line is faded.
  const [pointed, setPointed] = useState<BaziNode | null>(null);
  const [textZoom, setTextZoom] = useState(1);
  // Used as a ref callback. The empty dependency list keeps it the same function, so React does
  // not detach and observe the SVG anew on each render. The observer also reports once when it
  // starts, which sets the first zoom, and the returned function disconnects it when the SVG goes
  // away.
  const followWidth = useCallback((chart: SVGSVGElement) => {
    const observer = new ResizeObserver(() => setTextZoom(textZoomOf(chart.clientWidth)));
    observer.observe(chart);
    return () => observer.disconnect();
  }, []);
  // Pointing at a node renders the chart again, but lines and layout are reused until the names or
  // the zoom change. The arrays are compared by identity, so a caller that passes new ones each
  // time loses this.
  const lines = useMemo(() => buildBaziRelLines(gans, zhis), [gans, zhis]);
  const layout = useMemo(() => layoutRelations(lines, textZoom), [lines, textZoom]);
  // Marker ids are global to the page, so each chart needs its own prefix.
  const arrows = useId();
  const hover = useStudyHover<BaziStudyTarget, BaziStudyTarget>(
    studyOn,
    onStudyHover && ((event) => event && onStudyHover(event)),
    onStudyProbe,
    { resolve: (_, target) => target, keyOf: studyKeyOf },
  );

  // The key is the row and position, such as gan0, because two pillars may share a character.
  const nodes = (row: 'gan' | 'zhi', names: readonly string[]) =>
    names.map((name, i) => (
      <Node
        key={row + i}
        row={row}
        name={name}
        i={i}
        hover={hover}
        hasTip={!studyOn}
        onPoint={setPointed}
      />
    ));
  const shared = { pointed, arrows, hover, hasTip: !studyOn };
  // SVG paints in document order, so the nodes come last and cover the line ends. The heading is
  // HTML outside the SVG, so its place midway between the rows is measured from `layout.top` and
  // converted at 8 drawing units to 1cqw: 200 units below the top become 25cqw.
  return (
    <section className="bazi-card bazi-relations">
      <h3 className="rel-heading" style={{ top: `${((GY + ZY) / 2 - layout.top) / 8}cqw` }}>
        干支关系
      </h3>
      <svg
        ref={followWidth}
        className="rel-chart"
        style={{ '--zoom': textZoom } as CSSProperties}
        viewBox={`0 ${layout.top} ${CHART_WIDTH} ${layout.bottom - layout.top}`}
      >
        <defs>
          <Arrow id={`${arrows}-sheng`} color="var(--wuxing-shui)" />
          <Arrow id={`${arrows}-ke`} color="var(--wuxing-huo)" />
        </defs>
        {COLS.map((title, i) => (
          <text key={title} className={`rel-title rel-title-${i}`} x={X[i]} y={layout.titleY}>
            {title}
          </text>
        ))}
        <Lines shapes={layout.stemArcs} {...shared} />
        <Lines shapes={layout.branchArcs} {...shared} />
        <Lines shapes={layout.inside} {...shared} />
        {nodes('gan', gans)}
        {nodes('zhi', zhis)}
      </svg>
      <ul className="rel-legend">
        {REL_TYPES.map((type) => (
          <li key={type} className={`rel-${type}`}>
            {REL_LABEL[type]}
          </li>
        ))}
      </ul>
    </section>
  );
}

interface LinesProps {
  shapes: readonly RelShape[];
  pointed: BaziNode | null;
  /** Prefix of the ids of the arrowheads. */
  arrows: string;
  hover: Hover;
  /** Off while the study pop-up is on, because that says the same. */
  hasTip: boolean;
}

/**
 * The type is part of the key so that two relations between the same nodes stay distinct, as in
 * ke-g0-g1 and sheng-g0-g1.
 */
const keyOf = ({ type, nodes }: BaziRelTarget) => `${type}-${nodes.join('-')}`;

/** Draws all lines first and the labels above them, so that no line crosses a label. */
function Lines({ shapes, pointed, arrows, hover, hasTip }: LinesProps) {
  // Shared by the line and its label, so both fade and answer the pointer together. With g0
  // pointed at, a line between g0 and g2 stays clear and one between g1 and g3 fades.
  const groupProps = ({ target }: RelShape, look = '') => ({
    className:
      `rel-line rel-${target.type} ${look}` +
      (target.j < 0 ? ' rel-inside' : '') +
      (pointed && !target.nodes.includes(pointed) ? ' rel-faded' : ''),
    onPointerMove: (event: PointerEvent) => hover.handleMove(event, target),
    onPointerLeave: hover.handleLeave,
  });
  // Only sheng and ke lines get an arrowhead, and their marker ids must match those defined in the
  // chart's `defs`.
  return (
    <>
      {shapes.map((shape) => (
        <g key={keyOf(shape.target)} {...groupProps(shape)}>
          {hasTip && <title>{shape.target.title}</title>}
          <path
            className="rel-stroke"
            d={shape.d}
            markerEnd={
              shape.target.type === 'sheng' || shape.target.type === 'ke'
                ? `url(#${arrows}-${shape.target.type})`
                : undefined
            }
          />
          <path className="rel-catch" d={shape.d} />
        </g>
      ))}
      {shapes.map((shape) => (
        <g key={keyOf(shape.target)} {...groupProps(shape, 'hue-text')}>
          {hasTip && <title>{shape.target.title}</title>}
          <text className="rel-label" {...shape.label}>
            {REL_LABEL[shape.target.type]}
          </text>
        </g>
      ))}
    </>
  );
}

/**
 * The reference point at 8.5 lies just behind the tip at 9, so the tip sits at the end of the
 * line, and `orient` turns it along the line's direction.
 */
function Arrow({ id, color }: { id: string; color: string }) {
  return (
    <marker
      id={id}
      viewBox="0 0 10 10"
      refX="8.5"
      refY="5"
      markerWidth="5"
      markerHeight="5"
      orient="auto"
    >
      <path d="M1 1 L9 5 L1 9 Z" style={{ fill: color }} />
    </marker>
  );
}

interface NodeProps {
  row: 'gan' | 'zhi';
  name: string;
  i: number;
  hover: Hover;
  hasTip: boolean;
  onPoint: (node: BaziNode | null) => void;
}

function Node({ row, name, i, hover, hasTip, onPoint }: NodeProps) {
  // The id must have the form used in the targets' `nodes`, or pointing would fade the node's own
  // lines. `as const` keeps it a template type instead of a plain string.
  const [x, y, id, kind] =
    row === 'gan' ? [X[i], GY, `g${i}` as const, '天干'] : [X[i], ZY, `z${i}` as const, '地支'];
  const colLabel = COLS[i] ?? '';
  const wx = wuxingOf(name);
  const color = wuxingColorVar(wx);
  return (
    <g
      className="rel-node"
      style={{ color }}
      // Not when the pointer enters, because the board can open under a resting pointer.
      onPointerMove={(event) => {
        // Runs on every move, but setting the same id again changes no state. It works with study
        // off too.
        onPoint(id);
        hover.handleMove(event, { kind: 'bazi-cell', row, colIdx: i, colLabel, text: name });
      }}
      onPointerLeave={() => {
        onPoint(null);
        hover.handleLeave();
      }}
    >
      {hasTip && <title>{`${colLabel}${kind} ${name}（${wx}）`}</title>}
      <circle cx={x} cy={y} r={NODE_RADIUS} />
      <text className="hue-text" style={{ fill: color }} x={x} y={y + 5.5}>
        {name}
      </text>
    </g>
  );
}
