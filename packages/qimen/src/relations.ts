/*
 * Works out how the stems, door, star and palace of one cell act on each other, as a list of
 * edges. The parts become nodes with an element, pairs of nodes are compared by element, and
 * special patterns of stems and doors join the same edge. The items of an edge are then ranked,
 * and the strongest gives its dominant type. A part without a known element is left out, so the
 * centre of a rotating board yields only edges between its stems and the palace.
 */
import { type QimenMonth, starWuXingOf } from './board';
import { GAN_WUXING, isGanChong, isGanHe, wuXingRelOf } from './ganZhi';
import { jiXingRowOf, ruMuBasisText, ruMuRowOf } from './jiXingRuMu';
import { MEN_WUXING } from './keYing';
import { GONG_INFO, gongTagOf } from './palaces';
import type {
  KeYingItem,
  KeYingSlots,
  Maybe,
  PalaceEdge,
  QimenChart,
  QimenPalace,
  RelationItem,
  RelationNode,
  RuMuMode,
  WangShuaiConfig,
} from './types';
import { type WangShuaiSubject, wangShuaiWord } from './wangShuai';

/** Strongest first. */
export const QIMEN_DOMINANT_ORDER: readonly string[] =
  '击刑 迫 入墓 冲 制 克 刑 害 伏吟 反吟 生 和 合 比和'.split(' ');

/** A type outside the order comes last. */
export function sortByDominant<T extends { type: string }>(items: readonly T[]): T[] {
  const rank = ({ type }: T): number => {
    const position = QIMEN_DOMINANT_ORDER.indexOf(type);
    return position < 0 ? QIMEN_DOMINANT_ORDER.length : position;
  };
  // This sorts a copy, and stably, so items of equal rank keep the order in which they were given.
  return items.toSorted((a, b) => rank(a) - rank(b));
}

/** The relation of an edge's subject to its target by their elements. */
function wuXingItemOf(
  subject: RelationNode,
  target: RelationNode,
  keYing?: KeYingItem,
): RelationItem | undefined {
  const { label: s } = subject;
  const { label: t } = target;
  const S = `${s}（${subject.element}）`;
  const T = `${t}（${target.element}）`;
  // Directions are told from the subject: out where it acts, in where it is acted on. Without a
  // response the keYing key is left out, not set to undefined.
  const item = (
    type: string,
    direction: RelationItem['direction'],
    note: string,
  ): RelationItem => ({ type, direction, note, ...(keYing && { keYing }) });
  switch (wuXingRelOf(subject.element, target.element)) {
    case 'sheng':
      return item('生', 'out', `${S}生${T}：主语之力流向对方`);
    case 'ke':
      return item('克', 'out', `${S}克${T}：主语压制对方`);
    case 'beiSheng':
      return item('生', 'in', `${T}生${S}：主语得对方之生`);
    case 'beiKe':
      return item('克', 'in', `${T}克${S}：主语被对方所制`);
    case 'same':
      return item('比和', 'both', `${s}与${t}同属${subject.element}：比和，同气相求`);
    default:
      return undefined;
  }
}

/** 门宫四象: 迫 制 和 比和. Undefined when the palace generates its door, because 生 says that. */
export function menGongSiXiangOf(men: Maybe<string>, gong: number): RelationItem | undefined {
  const doorElement = MEN_WUXING.get(men ?? '');
  const element = GONG_INFO[gong]?.element;
  const D = `${men}（${doorElement}）`;
  const p = `${gongTagOf(gong)}宫`;
  const P = `${p}（${element}）`;
  // For example 伤门 (木) is 和 in 离9 (火), which it generates, 迫 in 坤2 (土), which it overcomes, and 制
  // in 乾6 (金), which overcomes it.
  switch (wuXingRelOf(doorElement, element)) {
    case 'ke':
      return {
        type: '迫',
        direction: 'out',
        note: `门克宫为迫：${D}克${P}，八门压制宫位，事多阻逆，用神受迫`,
      };
    case 'beiKe':
      return {
        type: '制',
        direction: 'in',
        note: `宫克门为制：${P}克${D}，门被宫制，力不能施，事倍功半`,
      };
    case 'sheng':
      return {
        type: '和',
        direction: 'out',
        note: `门生宫为和：${D}生${P}，门力泄于宫，主和顺、事缓而成`,
      };
    case 'same':
      return {
        type: '比和',
        direction: 'both',
        note: `门宫比和：${men}与${p}同属${element}，同气相求，平稳无碍`,
      };
    default:
      return undefined;
  }
}

function jiXingItemOf(tianGan: Maybe<string>, gong: number): RelationItem | undefined {
  const row = jiXingRowOf(tianGan, gong);
  return (
    row && {
      type: '击刑',
      direction: 'both',
      note: `六仪击刑：${row.note}——天盘${row.yi}落${gong}宫即击刑，奇门专有硬凶象`,
    }
  );
}

function ruMuItemOf(
  tianGan: Maybe<string>,
  gong: number,
  mode: RuMuMode | undefined,
): RelationItem | undefined {
  const row = ruMuRowOf(tianGan, gong, mode);
  return (
    row && {
      type: '入墓',
      direction: 'both',
      note: `三奇入墓（${ruMuBasisText(row.bases)}）：${row.qi}奇落${gong}宫（墓支${row.zhi}）——奇入墓则才力被掩，奇门专有硬凶象`,
    }
  );
}

/** 天干五合 and 相冲. */
function ganPairItemsOf(tianGan: string, diGan: string): RelationItem[] {
  const pair = tianGan + diGan;
  // The list stays empty when neither holds; the pair still gets its element relation from
  // wuXingItemOf.
  const items: RelationItem[] = [];
  if (isGanHe(tianGan, diGan)) {
    items.push({
      type: '合',
      direction: 'both',
      note: `${pair}天干五合：两干相合，主牵绊、成事（甲不现，故无甲己合）`,
    });
  }
  if (isGanChong(tianGan, diGan)) {
    items.push({
      type: '冲',
      direction: 'both',
      note: `${pair}天干相冲：两干相冲，主动荡、破散（戊己居中不冲）`,
    });
  }
  return items;
}

function makeEdge(
  subject: RelationNode,
  target: RelationNode,
  given: readonly (RelationItem | undefined)[],
  note?: string,
): PalaceEdge {
  // Missing items are dropped here, so callers can pass on the result of each rule unchecked. For
  // 辛 in 离9, 克 and 击刑 go in and 击刑, 克 come out.
  const items = sortByDominant(given.filter((item) => item !== undefined));
  // A Set keeps the sorted order, so the first type is the strongest. Types can repeat: 生门 in 坤2,
  // both 土, gets 比和 by element and again as door and palace. Both items stay, but relations names
  // the type once.
  const relations = [...new Set(items.map(({ type }) => type))];
  return {
    target,
    items,
    relations,
    dominant: relations[0] ?? '',
    notes: [`边：${subject.label} → ${target.label}`, ...(note ? [note] : [])],
  };
}

/** How the parts of a palace act on each other. Each 克应 is attached to the edge of its pair. */
export function buildEdges(
  chart: Maybe<QimenChart>,
  palace: QimenPalace,
  config: WangShuaiConfig,
  month: QimenMonth | undefined,
  slots: KeYingSlots = {},
): PalaceEdge[] {
  const { gong, tianGan, diGan, men, xing } = palace;
  const node = (
    kind: RelationNode['kind'],
    label: string,
    element: string,
    subject: WangShuaiSubject,
  ): RelationNode => {
    // The word is left off the node when there is none, and toPalace relies on that to skip its
    // note.
    const wangShuai = wangShuaiWord(subject, element, month?.wuXing, config);
    return { kind, label, element, ...(wangShuai && { wangShuai }) };
  };
  // Without an element there is no node, which also discards a label built from a missing stem.
  const partOf = (
    kind: RelationNode['kind'],
    label: string,
    element: string | undefined,
    subject: WangShuaiSubject,
  ): RelationNode | undefined => (element ? node(kind, label, element, subject) : undefined);

  const place = node('palace', `${palace.gua}${gong}宫`, palace.element, 'gong');
  const tian = partOf('tiangan', `天盘${tianGan}`, GAN_WUXING.get(tianGan ?? ''), 'gan');
  const di = partOf('digan', `地盘${diGan}`, GAN_WUXING.get(diGan ?? ''), 'diGan');
  const door = partOf('door', men ?? '', MEN_WUXING.get(men ?? ''), 'door');
  const star = partOf('star', xing ?? '', starWuXingOf(xing), 'star');

  const toPalace = (
    subject: RelationNode,
    name: string,
    ...more: (RelationItem | undefined)[]
  ): PalaceEdge => {
    const note =
      month && subject.wangShuai
        ? `旺衰：${name}（${subject.element}）在月令${month.zhi}（${month.wuXing}）下为「${subject.wangShuai}」——只作状态标签，不画线`
        : undefined;
    return makeEdge(subject, place, [wuXingItemOf(subject, place), ...more], note);
  };
  // An edge needs both ends. The response goes to the element item alone, so the 合 and 冲 items in
  // `more` carry none.
  const between = (
    subject: RelationNode | undefined,
    target: RelationNode | undefined,
    keYing?: KeYingItem,
    more: RelationItem[] = [],
  ): PalaceEdge | undefined =>
    subject &&
    target &&
    makeEdge(subject, target, [wuXingItemOf(subject, target, keYing), ...more]);

  // This is also the order of the result: first the parts against the palace, then the pairs. 击刑
  // and 入墓 are looked up for the heaven stem only. Door and star are the subjects towards the
  // stems, so 克 with direction in means that the stem overcomes them.
  const edges = [
    tian &&
      toPalace(
        tian,
        '天盘干',
        jiXingItemOf(tianGan, gong),
        ruMuItemOf(tianGan, gong, chart?.applied.ruMuMode),
      ),
    di && toPalace(di, '地盘干'),
    door && toPalace(door, '八门', menGongSiXiangOf(men, gong)),
    star && toPalace(star, '九星'),
    between(tian, di, slots.ganGan, ganPairItemsOf(tianGan ?? '', diGan ?? '')),
    between(door, tian, slots.ganDoor),
    between(star, tian, slots.ganStar),
    between(door, di),
    between(star, di),
    between(door, star, slots.starDoor),
  ];
  // Missing parts leave undefined entries, and an edge without items has nothing to tell, so both
  // are dropped.
  return edges.flatMap((edge) => (edge && edge.items.length > 0 ? [edge] : []));
}
