/*
 * Computes where the cards, bands, lines and labels of a palace drawing go, without drawing
 * anything. Cards are built first from the parts the palace has; each relation then finds its two
 * cards by comparing the names in its note with the card labels, so those labels are keys as well
 * as texts. Lines run between card borders, and their labels are placed one after another around
 * the cards and the labels already set. Positions are kept for one base canvas and scaled evenly
 * to the requested size.
 */
import {
  GAN_WUXING,
  MEN_WUXING,
  monthOf,
  type PalaceDetail,
  type PalaceEdge,
  type QimenChart,
  type QimenPalace,
  starWuXingOf,
  type WangShuaiConfig,
  type WangShuaiSubject,
  wangShuaiWord,
} from '@vondrel/qimen';
import { edgePointOf, type Point, type Rect } from '../../edgePoint';
import { LABEL_SIZE, labelPlace, type Line } from './labelPlace';
import { textSizeOf } from './textSize';

/**
 * Where the parts of a palace stand in the drawing of their relations, and the lines between them.
 * Everything lies on a canvas of 720 × 460 that is stretched to the size asked for.
 */

const QM_PALACE_CANVAS = { w: 720, h: 460 };
const QM_NODE_BASE = { w: 140, h: 54 };
const QM_GOD_CHIP_BASE = { cx: 663, cy: 230, h: 48 };

/**
 * The palace, door and month share the centre x 300, so the door's line to the palace is vertical.
 * Moving a slot also moves the lines, and the detour around the door depends on the door standing
 * between star and earth stem.
 */
const QM_SLOT_BASE = {
  palace: { cx: 300, cy: 372, w: 190, h: 104 },
  month: { cx: 300, cy: 42, w: 400, h: 52 },
  star: { cx: 150, cy: 116, ...QM_NODE_BASE },
  door: { cx: 300, cy: 220, ...QM_NODE_BASE },
  tianGan: { cx: 450, cy: 116, ...QM_NODE_BASE },
  diGan: { cx: 500, cy: 372, ...QM_NODE_BASE },
} satisfies Record<string, Rect>;

/** 天 人 地 across, 神 down the right side. */
const QM_BAND_BASE = [
  { key: 'tian', label: '天', orient: 'h', x: [6, 600], y: [6, 150] },
  { key: 'ren', label: '人', orient: 'h', x: [6, 600], y: [162, 278] },
  { key: 'di', label: '地', orient: 'h', x: [6, 600], y: [290, 454] },
  { key: 'shen', label: '神', orient: 'v', x: [612, 714], y: [6, 454] },
] as const;

export type SlotKey = 'star' | 'door' | 'tianGan' | 'diGan';
type NodeKey = 'palace' | 'month' | SlotKey;

export interface LayoutNode {
  key: NodeKey;
  label: string;
  element?: string;
  wangShuai?: string;
  rect: Rect;
}

export interface LayoutEdge {
  /**
   * Keys of the source and target cards, such as door--palace.
   */
  key: string;
  /** Index among the edges of the palace's detail. */
  edgeIndex: number;
  sourceLabel: string;
  targetLabel: string;
  a: Point;
  /** The control point of a bent line; the middle of a straight one. */
  via: Point;
  b: Point;
  /** Names all relations of the line. */
  label: Rect & { text: string };
  dominant: string;
  /**
   * As the edge gives them; this may be empty while the label still names the types of the edge's
   * items.
   */
  relations: readonly string[];
  arrowAtSource: boolean;
  arrowAtTarget: boolean;
}

export interface PalaceLayout {
  width: number;
  height: number;
  /**
   * Rounded to two decimals, so it can be 0 for a tiny drawing; positions are then computed with
   * 1.
   */
  scale: number;
  nodes: readonly LayoutNode[];
  godChip?: Rect & { label: string };
  bands: readonly { key: string; label: string; orient: 'h' | 'v'; rect: Rect }[];
  edges: readonly LayoutEdge[];
  /**
   * True if no line could be drawn, even when there are cards.
   */
  empty: boolean;
}

/** 月令, with the 节气 that the board stands in. */
export type ChartMonth = NonNullable<ReturnType<typeof monthNodeOf>>;

/**
 * Gives nothing if the board has no month; an empty 节气 becomes undefined.
 */
export function monthNodeOf(chart: QimenChart) {
  const month = monthOf(chart);
  return month && { ...month, jieQi: chart.timeInfo.jieQi || undefined };
}

const r2 = (value: number) => Math.round(value * 100) / 100;
/**
 * Zero, negative, infinite and NaN sizes count as missing, which keeps them out of the scale.
 */
const finiteOr = (value: number | undefined, usual: number) =>
  value !== undefined && Number.isFinite(value) && value > 0 ? value : usual;

/** The two ends that an edge names: 边：开门 → 坎1宫. */
export function parseEdgeNote(
  note: string | undefined,
): { source: string; target: string } | undefined {
  // Splits at the first arrow, and the target may span line breaks. A note that doesn't match
  // leaves both names empty, and one empty name is enough to reject the note.
  const [, source = '', target = ''] = /^边：(.*?)→(.*)$/s.exec(note?.trim() ?? '') ?? [];
  const ends = { source: source.trim(), target: target.trim() };
  return ends.source && ends.target ? ends : undefined;
}

/**
 * Must be spelled as in the notes, for example 坎1宫, or the lines to the palace disappear.
 */
function palaceNodeLabel(gua: string, gong: number): string {
  return `${gua}${gong}宫`;
}

/**
 * The plate's name keeps the two stems apart when both are the same, since cards are looked up by
 * label.
 */
function ganNodeLabel(side: 'tian' | 'di', gan: string): string {
  return (side === 'tian' ? '天盘' : '地盘') + gan;
}

interface LayoutInput {
  detail: PalaceDetail | undefined;
  month: ChartMonth | undefined;
  /** Size of the drawing. */
  width?: number;
  height?: number;
  wangShuai: WangShuaiConfig;
  /** The factor by which the texts are larger than at the usual font size. */
  growth?: number;
}

/**
 * Works without a palace too: the result then has a size but no cards, and is marked empty.
 */
export function buildQimenPalaceLayout(input: LayoutInput): PalaceLayout {
  const { detail, month, wangShuai, growth = 1 } = input;
  const width = finiteOr(input.width, QM_PALACE_CANVAS.w);
  const height = finiteOr(input.height, QM_PALACE_CANVAS.h);
  // The smaller ratio makes the whole canvas fit: 720 × 920 gives the ratios 1 and 2, and so the
  // scale 1.
  const scale = r2(Math.min(width / QM_PALACE_CANVAS.w, height / QM_PALACE_CANVAS.h));
  const placed = placer(width, height, scale || 1);
  const frame = { width, height, scale };
  if (!detail?.gong?.gong) return { ...frame, nodes: [], bands: [], edges: [], empty: true };

  const nodes = nodesOf(detail.gong, month, wangShuai, placed);
  // Labels are measured at the size at which they are drawn, so larger page text makes them claim
  // more space.
  const edges = edgesOf(detail.edges, nodes, textSizeOf(LABEL_SIZE, scale || 1) * growth);
  const god = detail.gong.shen?.trim();
  // Allows 13 for each character and 24 around them, within 92 and 360: two characters would need
  // 50 and get 92, six get 102. The width is in base units and is scaled with the rest.
  const godWidth = Math.max(92, Math.min(360, 13 * (god?.length ?? 0) + 24));
  return {
    ...frame,
    nodes,
    ...(god && { godChip: { ...placed({ ...QM_GOD_CHIP_BASE, w: godWidth }), label: god } }),
    bands: QM_BAND_BASE.map(({ key, label, orient, x: [left, right], y: [top, bottom] }) => ({
      key,
      label,
      orient,
      rect: placed({
        cx: (left + right) / 2,
        cy: (top + bottom) / 2,
        w: right - left,
        h: bottom - top,
      }),
    })),
    edges,
    empty: edges.length === 0,
  };
}

/** Converts rectangles from the base canvas to the drawing, with the canvas in its middle. */
function placer(width: number, height: number, s: number): (rect: Rect) => Rect {
  // Half of the space that the scaled canvas leaves over: at 720 × 920 and scale 1, left is 0 and
  // top is 230.
  const left = (width - QM_PALACE_CANVAS.w * s) / 2;
  const top = (height - QM_PALACE_CANVAS.h * s) / 2;
  return ({ cx, cy, w, h }) => ({
    cx: r2(left + cx * s),
    cy: r2(top + cy * s),
    w: r2(w * s),
    h: r2(h * s),
  });
}

function nodesOf(
  palace: QimenPalace,
  month: ChartMonth | undefined,
  config: WangShuaiConfig,
  placed: (rect: Rect) => Rect,
): LayoutNode[] {
  // A node without a subject, such as the month, gets no 旺衰 word.
  const node = (
    key: NodeKey,
    label: string,
    element: string | undefined,
    subject?: WangShuaiSubject,
  ): LayoutNode => ({
    key,
    label,
    element,
    wangShuai: subject && wangShuaiWord(subject, element, month?.wuXing, config),
    rect: placed(QM_SLOT_BASE[key]),
  });
  const star = palace.xing?.trim() ?? '';
  const door = palace.men?.trim() ?? '';
  const tian = palace.tianGan?.trim() ?? '';
  const di = palace.diGan?.trim() ?? '';
  // The palace comes first, and the painting order of the cards relies on it. A missing part
  // leaves an empty string or undefined in the list, which the filter drops, so it has no card and
  // no lines.
  const nodes = [
    node('palace', palaceNodeLabel(palace.gua, palace.gong), palace.element, 'gong'),
    month && node('month', monthLabel(month), month.wuXing),
    star && node('star', star, starWuXingOf(star), 'star'),
    door && node('door', door, MEN_WUXING.get(door), 'door'),
    tian && node('tianGan', ganNodeLabel('tian', tian), GAN_WUXING.get(tian), 'gan'),
    di && node('diGan', ganNodeLabel('di', di), GAN_WUXING.get(di), 'diGan'),
  ];
  return nodes.filter((one) => typeof one === 'object');
}

const monthLabel = ({ zhi, wuXing }: ChartMonth) => `月令·${zhi}（${wuXing}）`;

function edgesOf(
  edges: readonly PalaceEdge[],
  nodes: readonly LayoutNode[],
  em: number,
): LayoutEdge[] {
  const named = new Map(nodes.map((node) => [node.label, node]));
  const center = nodes.find(({ key }) => key === 'palace')?.rect ?? QM_SLOT_BASE.palace;
  // All lines are settled before any label is placed, because each label must also keep clear of
  // lines that come later in the list.
  const drawn = edges.flatMap((edge, edgeIndex) => {
    const ends = parseEdgeNote(edge?.notes?.[0]);
    const source = named.get(ends?.source ?? '');
    const target = named.get(ends?.target ?? edge?.target?.label ?? '');
    // Relations without two different cards are dropped, so edgeIndex must be kept to find the
    // edge again.
    if (!source || !target || source === target) return [];
    const line =
      source.key === 'star' && target.key === 'diGan'
        ? aroundDoor(source.rect, target.rect)
        : straight(source.rect, target.rect);
    return [{ edge, edgeIndex, source, target, line }];
  });
  // Starts with the cards and grows by each placed label, so earlier edges get the better places.
  const taken = nodes.map(({ rect }) => rect);
  return drawn.map(({ edge, edgeIndex, source, target, line }) => {
    const relations = edge.relations ?? [];
    const types = relations.length > 0 ? relations : edge.items.map(({ type }) => type);
    const others = drawn.flatMap((other) => (other.line === line ? [] : [other.line]));
    const around = { palace: middleOf(center), taken, others };
    // Names a type once, however many items share it: 生, 克, 生 becomes 生·克.
    const text = [...new Set(types)].join('·');
    const place = labelPlace(text, line, around, em);
    taken.push(place);
    // One matching item is enough, so an edge with one item in and one out has arrows at both
    // ends.
    const points = (...ways: string[]) =>
      edge.items.some(({ direction }) => direction === 'both' || ways.includes(direction));
    return {
      key: `${source.key}--${target.key}`,
      edgeIndex,
      sourceLabel: source.label,
      targetLabel: target.label,
      a: rounded(line[0]),
      via: rounded(line[1]),
      b: rounded(line[2]),
      label: { ...place, text },
      dominant: edge.dominant ?? '',
      relations,
      arrowAtSource: points('in'),
      arrowAtTarget: points('out'),
    };
  });
}

/**
 * Aims each end at the other card's centre and stops at the border. The control point in the
 * middle lets straight and bent lines be drawn as the same kind of curve.
 */
function straight(from: Rect, to: Rect): Line {
  const a = edgePointOf(from, middleOf(to));
  const b = edgePointOf(to, middleOf(from));
  return [a, { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 }, b];
}

/** A straight line from the star to the earth stem would run through the door. */
function aroundDoor(star: Rect, stem: Rect): Line {
  // Leaves the star's right side a quarter of its height below the centre, runs level at first and
  // bends down to the stem's top, left of its middle. On the base canvas that is (220, 129.5),
  // control point (430, 129.5) and end (482.5, 345).
  const y = star.cy + star.h / 4;
  return [
    { x: star.cx + star.w / 2, y },
    { x: stem.cx - stem.w / 2, y },
    { x: stem.cx - stem.w / 8, y: stem.cy - stem.h / 2 },
  ];
}

const middleOf = ({ cx, cy }: Rect): Point => ({ x: cx, y: cy });
const rounded = ({ x, y }: Point): Point => ({ x: r2(x), y: r2(y) });
