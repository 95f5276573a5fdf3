/*
 * Describes how a selected line stands to its surroundings in a finished chart. relationsOf yields
 * edges to the month, the day and the other lines, while bianRelationsOf yields plain items for a
 * moving line and its changed line. Both write their cases as rule rows: firstOf keeps one
 * relation between the elements, and allOf adds those between the branches. The results are then
 * ordered by DOMINANT_ORDER, which also decides the dominant relation. The chart is only read, so
 * the calls may come in any order.
 */
import {
  CHANG_SHENG_START,
  isPair,
  LIU_CHONG,
  LIU_HAI,
  LIU_HE,
  ZhangShengUtil,
} from '@vondrel/engine';
import { DI_ZHI, DIZHI_WUXING, WO_KE, WO_SHENG } from './tables';
import type { LiuYaoChart, YaoRecord } from './types';

/** Strongest first. */
export const DOMINANT_ORDER = [
  '冲',
  '化墓',
  '化绝',
  '化死',
  '克',
  '刑',
  '害',
  '退神',
  '进神',
  '化生',
  '化旺',
  '生',
  '合',
  '比和',
] as const;

/**
 * Derived from the array, so a new relation must be entered there, and its place in the array sets
 * its rank.
 */
export type RelationType = (typeof DOMINANT_ORDER)[number];
export type RelationDirection = 'in' | 'out' | 'both';

/**
 * The direction is seen from the selected line: 'in' acts on it, 'out' starts from it.
 */
export interface RelationItem {
  type: RelationType;
  direction: RelationDirection;
  note: string;
}

/**
 * `relations` runs parallel to `items`, strongest first, and `dominant` is '' when there are none.
 * The edge's own direction may differ from that of its items: month and day edges are 'in' even if
 * they contain a 冲 marked 'both'. Only targets of kind 'yao' have a `pos`.
 */
export interface YaoEdge {
  target: { kind: 'month' | 'day' | 'yao'; dizhi: string; label: string; pos?: number };
  items: RelationItem[];
  relations: RelationType[];
  dominant: RelationType | '';
  direction: RelationDirection;
  notes: string[];
}

/**
 * Bottom line first, so the label of a line is at `pos - 1`.
 */
export const YAO_LABEL = ['初爻', '二爻', '三爻', '四爻', '五爻', '六爻'];

/** 刑, ordered: the first branch punishes the second. */
const XING_PAIRS = new Set(
  '寅巳 巳申 申寅 丑戌 戌未 未丑 子卯 卯子 辰辰 午午 酉酉 亥亥'.split(' '),
);
/**
 * The moving branch comes first and the changed branch second. TUI_SHEN has the same pairs turned
 * round, so swapping the two branches turns an advance into a retreat.
 */
const JIN_SHEN = new Set('寅卯 巳午 申酉 亥子 丑辰 辰未 未戌 戌丑'.split(' '));
const TUI_SHEN = new Set('卯寅 午巳 酉申 子亥 辰丑 未辰 戌未 丑戌'.split(' '));

export function isChong(a: string, b: string): boolean {
  return isPair(LIU_CHONG, a, b);
}

export function isHe(a: string, b: string): boolean {
  return isPair(LIU_HE, a, b);
}

/**
 * The order of the arguments counts, because they are joined into one key: 寅 and 巳 match as 寅巳,
 * but 巳 and 寅 do not match.
 */
export function isXing(a: string, b: string): boolean {
  return XING_PAIRS.has(a + b);
}

export function isHai(a: string, b: string): boolean {
  return isPair(LIU_HAI, a, b);
}

/**
 * changShengOf uses the distance from the start branch as index, so the order of this list
 * matters.
 */
const CHANG_SHENG_NAMES = ZhangShengUtil.ZHANG_SHENG_LIST.map(({ name }) => name);

/** Growth stages of the six lines run forward for every element; earth follows water. */
export function changShengOf(element: string, branch: string): string {
  // An unknown element becomes '', which is not a branch, so the index is -1 and the result ''.
  const start = DI_ZHI.indexOf(CHANG_SHENG_START.get(element === '土' ? '水' : element) ?? '');
  const at = DI_ZHI.indexOf(branch);
  if (start < 0 || at < 0) return '';
  // Adding 12 keeps the remainder from being negative. With a start at 申 (index 8), the branch 辰
  // (index 4) gives (4 - 8 + 12) % 12 = 8, the ninth stage.
  return CHANG_SHENG_NAMES[(at - start + 12) % 12] ?? '';
}

/**
 * Searches in the order of DOMINANT_ORDER, so the order of `types` is irrelevant and unknown names
 * are ignored.
 */
export function pickDominant(types: readonly string[]): RelationType | '' {
  return DOMINANT_ORDER.find((type) => types.includes(type)) ?? '';
}

/**
 * All conditions of a table are evaluated before one is chosen, so each must be computable even
 * when an earlier row holds.
 */
type Rule = [holds: boolean, type: RelationType, direction: RelationDirection, note: string];

/**
 * The order of the rows is the priority. The result is an array of one item or none, so callers
 * can spread it.
 */
function firstOf(rules: Rule[]): RelationItem[] {
  return allOf(rules).slice(0, 1);
}

function allOf(rules: Rule[]): RelationItem[] {
  return rules
    .filter(([holds]) => holds)
    .map(([, type, direction, note]) => ({ type, direction, note }));
}

/**
 * `toSorted` returns a new array; relationsOf still reads the unsorted one after this.
 */
function sorted(items: RelationItem[]): RelationItem[] {
  return items.toSorted((a, b) => DOMINANT_ORDER.indexOf(a.type) - DOMINANT_ORDER.indexOf(b.type));
}

/**
 * Given notes replace those of the items, even if the given array is empty; the items themselves
 * keep their own notes.
 */
function edgeOf(
  target: YaoEdge['target'],
  items: RelationItem[],
  rest: { direction: RelationDirection; notes?: string[] },
): YaoEdge {
  const ordered = sorted(items);
  const relations = ordered.map((item) => item.type);
  return {
    target,
    items: ordered,
    relations,
    dominant: pickDominant(relations),
    direction: rest.direction,
    notes: rest.notes ?? ordered.map((item) => item.note),
  };
}

/** How the selected line stands to the month, to the day and to each other line. */
export function relationsOf(chart: LiuYaoChart, position: number): YaoEdge[] {
  // Looks for the `pos` of a line, not its index, so the order of yaoList does not matter here.
  const line = chart.yaoList.find((yao) => yao.pos === position);
  if (!line) return [];
  const { monthJian, dayChen } = chart.timeInfo;
  const edges: YaoEdge[] = [];
  // Without a month branch there is no edge. With one, the edge is added even if no relation
  // holds, and its dominant is then ''.
  if (monthJian) {
    edges.push(
      edgeOf({ kind: 'month', dizhi: monthJian, label: '月建' }, monthItems(monthJian, line), {
        direction: 'in',
        notes: line.wangShuai ? [`月令${line.wangShuai}`] : [],
      }),
    );
  }
  if (dayChen) {
    // The stage of the line's element at the day branch; '' if either is unknown, and then the
    // edge has no note.
    const stage = changShengOf(line.wuxing, dayChen);
    edges.push(
      edgeOf({ kind: 'day', dizhi: dayChen, label: '日辰' }, dayItems(dayChen, line), {
        direction: 'in',
        notes: stage ? [`日辰状态：${stage}`] : [],
      }),
    );
  }
  for (const other of chart.yaoList) {
    if (other.pos === position) continue;
    const items = lineItems(other, line);
    const first = items[0];
    // Unlike month and day, a line without relations gets no edge.
    if (!first) continue;
    // A single direction is kept only if all items share it. An 'in' 生 beside a 合, which is
    // 'both', makes the edge 'both'.
    const shared = items.every((item) => item.direction === first.direction);
    edges.push(
      edgeOf(
        { kind: 'yao', dizhi: other.dizhi, label: YAO_LABEL[other.pos - 1] ?? '', pos: other.pos },
        items,
        { direction: shared ? first.direction : 'both' },
      ),
    );
  }
  return edges;
}

/**
 * The element rows cover only what the month does to the line; if the line generates or controls
 * the month, none holds. Month 子 (水) and a line 午 (火) give 克 and 冲, and edgeOf then puts 冲 first.
 */
function monthItems(month: string, line: YaoRecord): RelationItem[] {
  const element = DIZHI_WUXING[month] ?? '';
  return [
    ...firstOf([
      [element === line.wuxing, '比和', 'in', '月建比和：得月令扶持'],
      [WO_SHENG[element] === line.wuxing, '生', 'in', '月建生爻：得月令之生，气盛'],
      [WO_KE[element] === line.wuxing, '克', 'in', '月建克爻：受月令之克，力减'],
    ]),
    ...allOf([
      [isChong(month, line.dizhi), '冲', 'both', '月建冲爻：月破，根基受损'],
      [isHe(month, line.dizhi), '合', 'both', '月建合爻：得月令牵合，事缓而成'],
    ]),
  ];
}

/**
 * The same rows as for the month, with other notes. Day 亥 (水) and a line 寅 (木) give 生 and 合, of
 * which 生 is dominant.
 */
function dayItems(day: string, line: YaoRecord): RelationItem[] {
  const element = DIZHI_WUXING[day] ?? '';
  return [
    ...firstOf([
      [element === line.wuxing, '比和', 'in', '日辰比和：得日辰帮扶，有根'],
      [WO_SHENG[element] === line.wuxing, '生', 'in', '日辰生爻：原神来扶，为吉'],
      [WO_KE[element] === line.wuxing, '克', 'in', '日辰克爻：受日辰之制，力减'],
    ]),
    ...allOf([
      [isChong(day, line.dizhi), '冲', 'both', '日辰冲爻：静爻被冲为暗动，动爻被冲则散'],
      [isHe(day, line.dizhi), '合', 'both', '日辰合爻：合起可成事，亦主绊住'],
    ]),
  ];
}

/**
 * The other line comes first in each call, which matters for 刑. With the other line 寅 (木) and this
 * line 巳 (火), 生 holds as 'in' and 寅巳 is a 刑, so the edge has 刑 before 生 and the direction 'both'.
 */
function lineItems(other: YaoRecord, line: YaoRecord): RelationItem[] {
  return [
    ...firstOf([
      [other.wuxing === line.wuxing, '比和', 'both', '同气比和：可帮扶'],
      [WO_SHENG[other.wuxing] === line.wuxing, '生', 'in', '它生我：原神，为吉'],
      [WO_SHENG[line.wuxing] === other.wuxing, '生', 'out', '我生它：泄气'],
      [WO_KE[other.wuxing] === line.wuxing, '克', 'in', '它克我：忌神，需留意'],
      [WO_KE[line.wuxing] === other.wuxing, '克', 'out', '我克它：能制之'],
    ]),
    ...allOf([
      [isChong(other.dizhi, line.dizhi), '冲', 'both', '相冲：动荡、破散'],
      [isHe(other.dizhi, line.dizhi), '合', 'both', '相合：牵绊、成事'],
      [isXing(other.dizhi, line.dizhi), '刑', 'both', '相刑：摩擦、纠缠、暗损'],
      [isHai(other.dizhi, line.dizhi), '害', 'both', '相害：暗损、口舌、阻滞'],
    ]),
  ];
}

/** How a moving line stands to the line it turns into. */
export function bianRelationsOf(chart: LiuYaoChart, position: number): RelationItem[] {
  const line = chart.yaoList.find((yao) => yao.pos === position);
  const changed = line?.bianYao;
  // Both conditions are needed: a changed line counts only if the line itself moves. An unknown
  // position also ends here.
  if (!line?.moving || !changed) return [];
  // Moving branch first, as the keys of JIN_SHEN and TUI_SHEN require.
  const change = line.dizhi + changed.dizhi;
  // 化墓 and the like: how the moving line stands at the branch into which it turns.
  const stage = changShengOf(line.wuxing, changed.dizhi);
  // Equal elements always give one item, since the last row of that table holds unconditionally: 辰
  // turning into 戌 is in neither set, so it is 比和, with 冲 added and sorted before it. The growth
  // stages are tested independently of the elements, so 化墓 can stand beside 克.
  return sorted([
    ...firstOf(
      changed.wuxing === line.wuxing
        ? [
            [JIN_SHEN.has(change), '进神', 'out', '化进神：其力渐增，事渐进'],
            [TUI_SHEN.has(change), '退神', 'out', '化退神：其力渐减，事渐退'],
            [true, '比和', 'both', '化同气：五行相同'],
          ]
        : [
            [
              WO_SHENG[changed.wuxing] === line.wuxing,
              '生',
              'in',
              '回头生：变爻生动爻，得原神之助，吉',
            ],
            [WO_KE[changed.wuxing] === line.wuxing, '克', 'in', '回头克：变爻克动爻，忌神回头，凶'],
            [WO_SHENG[line.wuxing] === changed.wuxing, '生', 'out', '动爻生变爻：泄气'],
            [WO_KE[line.wuxing] === changed.wuxing, '克', 'out', '动爻克变爻：能制其变'],
          ],
    ),
    ...allOf([
      [isChong(changed.dizhi, line.dizhi), '冲', 'both', '化冲：变动剧烈、事有反复'],
      [isHe(changed.dizhi, line.dizhi), '合', 'both', '化合：事可成，但易被牵绊'],
      [isXing(changed.dizhi, line.dizhi), '刑', 'both', '化刑：纠缠摩擦、暗损'],
      [isHai(changed.dizhi, line.dizhi), '害', 'both', '化害：暗损、口舌、阻滞'],
      [stage === '墓', '化墓', 'out', '化墓：事入墓，被掩被绊，难有作为'],
      [stage === '绝', '化绝', 'out', '化绝：气绝，主断绝、无助'],
      [stage === '死', '化死', 'out', '化死：气尽无力，事难成'],
      [stage === '长生', '化生', 'out', '化生（长生）：气始生，事初起而有生机'],
      [stage === '帝旺', '化旺', 'out', '化旺（帝旺）：气最盛，事可为'],
    ]),
  ]);
}
