import type { BaziRelLine, BaziRelTarget, BaziRelType } from './relations';

/** The drawing space; the card scales it to its width. */
export const CHART_WIDTH = 800;
const CHART_HEIGHT = 248;
/** The height of its lowest part, into which the legend reaches. */
const FOOT = 36;
export const COLS = ['年柱', '月柱', '日柱', '时柱'] as const;
export const X = [100, 300, 500, 700] as const;
const TITLE_Y = 20;
/** The rows of stems and of branches. */
export const GY = 74;
export const ZY = 150;
export const NODE_RADIUS = 17;

export const REL_LABEL: Readonly<Record<BaziRelType, string>> = {
  he: '合',
  sheng: '生',
  ke: '克',
  chong: '冲',
  xing: '刑',
  hai: '害',
  po: '破',
  sanhe: '三合',
};

/** A relation as it is drawn: a path, and a label with its baseline at `y`. */
export interface RelShape {
  target: BaziRelTarget;
  d: string;
  label: { x: number; y: number };
}

export interface RelLayout {
  /** Baseline of the column titles. */
  titleY: number;
  /**
   * Top and bottom of the drawing. In rare cases the arcs of one pillar need more than the usual
   * height.
   */
  top: number;
  bottom: number;
  stemArcs: readonly RelShape[];
  branchArcs: readonly RelShape[];
  /** Relations between the stem and the branch of one pillar. */
  inside: readonly RelShape[];
}

/** The factor by which texts are enlarged, so that they can be read in a card of this width. */
export function textZoomOf(width: number): number {
  return Math.min(2, Math.max(1, Math.round(8600 / width) / 10));
}

export function layoutRelations(lines: readonly BaziRelLine[], textZoom = 1): RelLayout {
  const pairs = lines.filter((line) => line.j >= 0);
  const isStem = (line: BaziRelLine) => line.nodes[0].startsWith('g');
  const stemArcs = arcsOf(pairs.filter(isStem), { rowY: GY, side: -1, maxLift: 44 });
  const branchArcs = arcsOf(
    pairs.filter((line) => !isStem(line)),
    { rowY: ZY, side: 1, maxLift: 52 },
  );
  const arcs = [...stemArcs, ...branchArcs].map(({ arc }) => arc);
  const heights = arcs.map((arc) => pointOf(arc, 0.5).y);
  const titleY = titleYOver(stemArcs.map(({ arc }) => arc));
  const labels = new Labels(textZoom, titleY);
  const shapeOf = ({ line, arc }: PlacedArc): RelShape => ({
    target: targetOf(line),
    d: pathBetweenRims(arc),
    label: labels.place(
      arc,
      REL_LABEL[line.type],
      arcs.filter((other) => other !== arc),
    ),
  });
  return {
    titleY,
    top: Math.min(titleY - 20 * textZoom, ...heights.map((y) => y - 10 * textZoom)),
    bottom: Math.max(CHART_HEIGHT, ...heights.map((y) => y + 10 * textZoom + FOOT)),
    stemArcs: stemArcs.map(shapeOf),
    branchArcs: branchArcs.map(shapeOf),
    inside: lines.filter((line) => line.j < 0).map(insideLine),
  };
}

/** Places the titles above all arcs that pass under them. */
function titleYOver(stemArcs: readonly Arc[]): number {
  const passing = stemArcs.flatMap((arc) =>
    X.map((x) => (x - arc.x1) / (arc.x2 - arc.x1))
      .filter((t) => t > 0 && t < 1)
      .map((t) => pointOf(arc, t).y),
  );
  return Math.min(TITLE_Y, ...passing.map((y) => y - 9));
}

const targetOf = ({ rev, ...target }: BaziRelLine): BaziRelTarget => target;

function insideLine(line: BaziRelLine): RelShape {
  const x = X[line.i] ?? 0;
  const [from, to] = [GY + NODE_RADIUS + 1, ZY - NODE_RADIUS - 1];
  return {
    target: targetOf(line),
    d: line.dir === 'down' ? `M${x} ${from}V${to}` : `M${x} ${to}V${from}`,
    label: { x: x + 11, y: 116 },
  };
}

/** A quadratic curve between two nodes of a row; `rise` is how far its control point lies off. */
interface Arc {
  x1: number;
  x2: number;
  rowY: number;
  rise: number;
}

interface PlacedArc {
  line: BaziRelLine;
  arc: Arc;
}

interface Row {
  rowY: number;
  /** −1: over the nodes; 1: under them. */
  side: 1 | -1;
  maxLift: number;
}

/** The pillar from which an arc sets out. */
const startIdxOf = (line: BaziRelLine): number => (line.rev ? line.j : line.i);

/** Each further arc that sets out from the same pillar lies higher. */
function arcsOf(lines: readonly BaziRelLine[], { rowY, side, maxLift }: Row): PlacedArc[] {
  const taken = new Set<string>();
  return lines.map((line, at) => {
    const start = startIdxOf(line);
    const x1 = X[start] ?? 0;
    const x2 = X[line.i + line.j - start] ?? 0;
    const seq = lines.slice(0, at).filter((other) => startIdxOf(other) === start).length;
    let lift = Math.min(maxLift, 34 + 0.05 * Math.abs(x2 - x1)) + 20 * seq;
    // Otherwise a combination and the control in the opposite direction (乙庚) would cover each
    // other.
    while (taken.has(`${line.i}-${line.j}:${lift}`)) lift += 8;
    taken.add(`${line.i}-${line.j}:${lift}`);
    return { line, arc: { x1, x2, rowY, rise: side * lift } };
  });
}

/** The control point lies midway, so that x grows evenly with t. */
const pointOf = ({ x1, x2, rowY, rise }: Arc, t: number) => ({
  x: x1 + (x2 - x1) * t,
  y: rowY + 2 * t * (1 - t) * rise,
});

/** The part of the curve outside the circles of its nodes, so that arrowheads are seen. */
function pathBetweenRims(arc: Arc): string {
  let [inside, t] = [0, 0.5];
  while (t - inside > 0.001) {
    const middle = (inside + t) / 2;
    const { x, y } = pointOf(arc, middle);
    if (Math.hypot(x - arc.x1, y - arc.rowY) < NODE_RADIUS + 1) inside = middle;
    else t = middle;
  }
  const control = { x: (arc.x1 + arc.x2) / 2, y: arc.rowY + (t * t + (1 - t) ** 2) * arc.rise };
  const [from, over, to] = [pointOf(arc, t), control, pointOf(arc, 1 - t)].map(
    ({ x, y }) => `${x.toFixed(1)} ${y.toFixed(1)}`,
  );
  return `M${from}Q${over} ${to}`;
}

interface Box {
  x: number;
  y: number;
  halfWidth: number;
  halfHeight: number;
}

/** The circles with their borders and a small margin. */
const CIRCLES = X.flatMap((x) => [GY, ZY].map((y) => ({ x, y, radius: NODE_RADIUS + 2 })));

const areApart = (a: Box, b: Box): boolean =>
  Math.abs(a.x - b.x) >= a.halfWidth + b.halfWidth ||
  Math.abs(a.y - b.y) >= a.halfHeight + b.halfHeight;

/** Finds places for labels that cover no column title, no circle and no earlier label. */
class Labels {
  readonly #taken: Box[];

  constructor(
    readonly textZoom: number,
    titleY: number,
  ) {
    this.#taken = X.map((x) => ({
      x,
      y: titleY - 4.5 * textZoom,
      halfWidth: 15 * textZoom,
      halfHeight: 7.5 * textZoom,
    }));
  }

  /**
   * The turning point of the curve, or the nearest free place on it, if possible one that no other
   * curve crosses.
   */
  place(arc: Arc, text: string, others: readonly Arc[]): { x: number; y: number } {
    const halfWidth = (text.length * 6 + 1) * this.textZoom;
    const halfHeight = 6.8 * this.textZoom;
    const step = 4 / Math.abs(arc.x2 - arc.x1);
    let free: Box | undefined;
    let best: Box | undefined;
    for (let off = 0; off < 0.4 && !best; off += step) {
      for (const t of [0.5 - off, 0.5 + off]) {
        const box = { ...pointOf(arc, t), halfWidth, halfHeight };
        if (!this.#isFree(box)) continue;
        free ??= box;
        if (!others.some((other) => runsThrough(other, box))) best ??= box;
      }
    }
    const box = best ?? free ?? { ...pointOf(arc, 0.5), halfWidth, halfHeight };
    this.#taken.push(box);
    return { x: box.x, y: box.y + 4 * this.textZoom };
  }

  #isFree(box: Box): boolean {
    return (
      this.#taken.every((other) => areApart(other, box)) &&
      CIRCLES.every(
        ({ x, y, radius }) =>
          Math.hypot(
            Math.max(0, Math.abs(x - box.x) - box.halfWidth),
            Math.max(0, Math.abs(y - box.y) - box.halfHeight),
          ) >= radius,
      )
    );
  }
}

function runsThrough(arc: Arc, { x, y, halfWidth, halfHeight }: Box): boolean {
  return [x - halfWidth, x, x + halfWidth].some((at) => {
    const t = (at - arc.x1) / (arc.x2 - arc.x1);
    return t > 0 && t < 1 && Math.abs(pointOf(arc, t).y - y) < halfHeight;
  });
}
