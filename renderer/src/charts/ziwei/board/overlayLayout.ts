import type { Hua, OverlayArgs, SanFang, ZihuaLine } from '../types';
import { labelBox, labelSpot } from './geometry/labelSpot';
import {
  innerTextPos,
  lineEndpoints,
  sanFangPoint,
  zihuaMarkStep,
  zihuaMarkStepV,
} from './geometry/longLines';
import type { Point, Rect } from './geometry/shapes';
import {
  markPos,
  SHORT_GEO,
  SHORT_GEO_COMPACT,
  shortInner,
  shortOuter,
} from './geometry/shortMarks';
import { spreadLine, zihuaSpreadSlots } from './geometry/spread';
import { inTurns, turnsOf } from './geometry/turns';
import { HUA_COLOR, HUA_LETTER, HUA_TEXT, RED, ZIHUA_LINE_COLOR } from './hua';
import { starKey, type PalaceRect, type StarChipRect } from './rects';

/** A transformation that flies from the selected palace to the palace of the transformed star. */
export interface FeiGongLine {
  from: string;
  /** Equal to `from` when the star stands in the selected palace itself. */
  to: string;
  hua: Hua;
  star: string;
}

/** Look of an overlay shape; widths, dashes and text sizes belong to these. */
export type OverlayStyle =
  | 'sanfang'
  | 'long-inner'
  | 'long-outer'
  | 'short-outer'
  | 'short-inner'
  | 'feigong';

/** One line of the overlay with its text, both in one colour. */
export interface OverlayShape {
  key: string;
  style: OverlayStyle;
  color: string;
  points: Point[];
  /** Lengths of dash and gap, for a line that shares its track with others. */
  dash?: [number, number];
  /** Id of the arrowhead at the last point. */
  arrow?: string;
  label?: { text: string; at: Point; anchor: 'start' | 'middle' | 'end' };
}

export interface OverlayInput {
  lines: readonly FeiGongLine[];
  zihuaLines: readonly ZihuaLine[];
  palacePositions: ReadonlyMap<string, PalaceRect>;
  starPositions: ReadonlyMap<string, StarChipRect>;
  /** The rectangles of the texts on the board, which the labels of flying lines must not cover. */
  texts?: readonly Rect[];
  fromDizhi: string | null;
  sanFang?: SanFang | null;
  shortMode: boolean;
  zihuaLineColor?: OverlayArgs['zihuaLineColor'];
  zihuaMark?: OverlayArgs['zihuaMark'];
  zihuaSpread?: boolean;
  compact?: boolean;
}

/** Length of a piece of a line that shares its track, as a fraction of a palace. */
const PIECE = 0.1;
/** How far the arrows of long outer lines reach beyond the board. */
const OUTER_REACH = 24;

export interface OverlayLayers {
  /** Over the palaces and under their texts. */
  main: OverlayShape[];
  /**
   * Like `main`, but with the labels above everything, because the texts of the board would hide
   * them.
   */
  flying: OverlayShape[];
  /** Over everything: the short marks that reach into the centre panel. */
  top: OverlayShape[];
}

export function overlayLayout(input: OverlayInput): OverlayLayers {
  const inner = input.zihuaLines.filter((line) => line.type === 'inner');
  const outer = input.zihuaLines.filter((line) => line.type === 'outer');
  const long = input.shortMode
    ? shortMarks(input, outer, 'short-outer')
    : [...longInner(input, inner), ...longOuter(input, outer)];
  const main = [...sanFangShapes(input, inner), ...long];
  const top = input.shortMode ? shortMarks(input, inner, 'short-inner') : [];
  return { main, flying: feiGong(input, [...main, ...top]), top };
}

function sanFangShapes(input: OverlayInput, inner: readonly ZihuaLine[]): OverlayShape[] {
  const { sanFang, palacePositions } = input;
  if (!sanFang) return [];
  const palaces = [sanFang.from, ...sanFang.targets].flatMap(
    (dizhi) => palacePositions.get(dizhi) ?? [],
  );
  const [own, trine1, trine2, opposite] = palaces.map((rect) => sanFangPoint(rect, rect.dizhi));
  const [from, , , to] = palaces;
  if (!own || !trine1 || !trine2 || !opposite || !from || !to) return [];
  let across = { start: own, end: opposite };
  // Runs beside the 自化 lines of the same two palaces, because it would dim their colours.
  const beside = inner.filter((line) => line.from === from.dizhi || line.from === to.dizhi).length;
  if (beside > 0 && !input.shortMode) {
    const count = 2 + (input.zihuaSpread && beside > 1 ? beside : 0);
    across = spreadLine(across, from, to, { rank: 0, count, reversed: false });
  }
  const look = { style: 'sanfang', color: 'var(--rel-po)' } as const;
  return [
    { key: 'sanfang-triangle', points: [own, trine1, trine2, own], ...look },
    { key: 'sanfang-opposite', points: [across.start, across.end], ...look },
  ];
}

function longInner(input: OverlayInput, lines: readonly ZihuaLine[]): OverlayShape[] {
  const slots = zihuaSpreadSlots(lines);
  const turns = turnsOf(lines);
  const groups = groupByPalace(lines);
  const hanzi = input.zihuaMark === 'hanzi';
  return lines.flatMap((line, i) => {
    const from = input.palacePositions.get(line.from);
    const to = input.palacePositions.get(line.to);
    if (!from || !to) return [];
    const base = lineEndpoints(from, to, line.to);
    const cell = Math.min(from.right - from.left, from.bottom - from.top);
    const [slot, turn] = [slots[i], turns[i]];
    let drawn = base;
    let dash: OverlayShape['dash'];
    if (slot && turn && slot.count > 1) {
      if (input.zihuaSpread) drawn = spreadLine(base, from, to, slot);
      else {
        const { piece, gap, ...own } = inTurns(base, turn, cell * PIECE);
        [drawn, dash] = [own, [piece, gap]];
      }
    }
    // The text keeps its place beside the line's own end when the lines are spread.
    const at = innerTextPos(
      line.to,
      base.end,
      placeInGroup(groups, line),
      from.cy < to.cy,
      zihuaMarkStep(cell, hanzi),
      zihuaMarkStepV(cell, hanzi),
    );
    return {
      ...zihuaLook(line, input, `inner-${i}`, 'long-inner'),
      points: [drawn.start, drawn.end],
      dash,
      label: { text: zihuaText(line, input), at, anchor: 'middle' },
    };
  });
}

function longOuter(input: OverlayInput, lines: readonly ZihuaLine[]): OverlayShape[] {
  const groups = groupByPalace(lines);
  return lines.flatMap((line, i) => {
    const palace = input.palacePositions.get(line.from);
    const chip = input.starPositions.get(starKey(line.from, line.star ?? ''));
    if (!palace || !chip) return [];
    const group = groups.get(line.from) ?? [];
    const index = group.findIndex((other) => other.star === line.star);
    const path = outerPath(palace, chip, index, group.length);
    if (!path) return [];
    return {
      ...zihuaLook(line, input, `outer-${i}`, 'long-outer'),
      points: path.points,
      label: { text: zihuaText(line, input), at: path.text, anchor: path.anchor },
    };
  });
}

interface OuterPath {
  points: Point[];
  text: Point;
  anchor: 'start' | 'end';
}

/** From a star out over the edge of the board; in the side columns round an elbow. */
function outerPath(
  palace: PalaceRect,
  chip: StarChipRect,
  index: number,
  total: number,
): OuterPath | null {
  if ('子丑寅亥'.includes(palace.dizhi)) {
    const tip = palace.bottom + OUTER_REACH;
    return {
      points: [
        { x: chip.x, y: chip.bottom },
        { x: chip.x, y: tip },
      ],
      text: { x: chip.x + 6, y: tip - 6 },
      anchor: 'start',
    };
  }
  if ('巳午未申'.includes(palace.dizhi)) {
    const tip = palace.top - OUTER_REACH;
    return {
      points: [
        { x: chip.x, y: chip.top },
        { x: chip.x, y: tip },
      ],
      text: { x: chip.x + 6, y: tip + 17 },
      anchor: 'start',
    };
  }
  const left = '卯辰'.includes(palace.dizhi);
  if (!left && !'酉戌'.includes(palace.dizhi)) return null;
  const width = chip.width || 20;
  const start = palace.top + (chip.height || 16) / 2;
  // Each star of a palace turns at its own height, so that the elbows nest without crossing.
  const elbow = start + 2 * width + width * (left ? index : total - index);
  const tip = left ? palace.left - OUTER_REACH : palace.right + OUTER_REACH;
  return {
    points: [
      { x: chip.x, y: chip.bottom },
      { x: chip.x, y: elbow },
      { x: tip, y: elbow },
    ],
    // On a small board there is less room before the next star's line.
    text: { x: left ? tip + 11 : tip - 13, y: elbow + Math.min(16, width - 1) },
    anchor: left ? 'start' : 'end',
  };
}

function shortMarks(
  input: OverlayInput,
  lines: readonly ZihuaLine[],
  style: 'short-inner' | 'short-outer',
): OverlayShape[] {
  const geo = input.compact ? SHORT_GEO_COMPACT : SHORT_GEO;
  const groups = groupByPalace(lines);
  const place = style === 'short-inner' ? shortInner : shortOuter;
  return lines.flatMap((line, i) => {
    const rect = input.palacePositions.get(line.from);
    if (!rect) return [];
    const count = groups.get(line.from)?.length ?? 1;
    const { start, end } = place(rect, line.from, count, placeInGroup(groups, line), geo);
    const shape: OverlayShape = {
      ...zihuaLook(line, input, `${style}-${i}`, style),
      points: [start, end],
    };
    if ((input.zihuaMark ?? 'none') !== 'none')
      shape.label = {
        text: zihuaText(line, input),
        at: markPos(start, end, geo),
        anchor: 'middle',
      };
    return shape;
  });
}

function feiGong(input: OverlayInput, others: readonly OverlayShape[]): OverlayShape[] {
  const { palacePositions, starPositions, fromDizhi } = input;
  const from = fromDizhi ? palacePositions.get(fromDizhi) : undefined;
  if (!from || input.lines.length === 0) return [];
  const start = { x: from.cx, y: from.cy };
  const font = Math.max(LABEL_FONT * boardHeight(palacePositions), LEAST_LABEL_FONT);
  const written = [...(input.texts ?? [])];
  for (const { label } of others)
    if (label) written.push(labelBox(label.at, { width: font, height: font }));
  return input.lines.flatMap((line, i) => {
    const to = palacePositions.get(line.to);
    if (!to) return [];
    const chip = starPositions.get(starKey(line.to, line.star));
    let end = line.to === line.from ? { x: from.cx, y: from.cy - 20 } : { x: to.cx, y: to.cy };
    if (chip) end = { x: chip.x, y: chip.top + 4 };
    const text = `${line.star}·${HUA_TEXT[line.hua]}`;
    const size = { width: font * text.length, height: font };
    const at = labelSpot({ start, end }, size, written);
    written.push(labelBox(at, size));
    return {
      key: `feigong-${i}`,
      style: 'feigong',
      color: HUA_COLOR[line.hua],
      points: [start, end],
      arrow: `arrow-${line.hua}`,
      label: { text, at, anchor: 'middle' },
    };
  });
}

/** Font size of a flying line's label as a fraction of the board's height, rounded up. */
const LABEL_FONT = 0.019;
/** In pixels; a smaller text would be unreadable. */
const LEAST_LABEL_FONT = 10;

function boardHeight(palaces: OverlayInput['palacePositions']): number {
  const rects = [...palaces.values()];
  return Math.max(...rects.map((r) => r.bottom)) - Math.min(...rects.map((r) => r.top));
}

type Groups = ReadonlyMap<string, readonly ZihuaLine[]>;

function groupByPalace(lines: readonly ZihuaLine[]): Groups {
  const groups = new Map<string, ZihuaLine[]>();
  for (const line of lines) {
    const group = groups.get(line.from);
    if (group) group.push(line);
    else groups.set(line.from, [line]);
  }
  return groups;
}

function placeInGroup(groups: Groups, line: ZihuaLine): number {
  const group = groups.get(line.from) ?? [];
  return Math.max(
    0,
    group.findIndex((other) => other.star === line.star && other.hua === line.hua),
  );
}

function zihuaLook(
  line: ZihuaLine,
  input: OverlayInput,
  key: string,
  style: OverlayStyle,
): Pick<OverlayShape, 'key' | 'style' | 'color' | 'arrow'> {
  const red = input.zihuaLineColor === 'red';
  const prefix = style === 'short-inner' ? 't-' : 'z-';
  return {
    key,
    style,
    color: red ? RED : ZIHUA_LINE_COLOR[line.hua],
    arrow: `${prefix}arrow-${red ? 'red' : line.hua}`,
  };
}

function zihuaText(line: ZihuaLine, input: OverlayInput): string {
  return input.zihuaMark === 'hanzi' ? HUA_TEXT[line.hua] : HUA_LETTER[line.hua];
}
