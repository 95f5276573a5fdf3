/*
 * Turns a table cell that the user points at into the facts for studying it: a title, lines of
 * text, keywords and a cache key. `buildBaziCellFacts` finds the column, packs it with the whole
 * chart into a `Cell`, and hands that to the `ROWS` entry for the row. The entry returns a `Told`,
 * which may still hold empty lines; the builder drops these and adds what depends on the text
 * alone. The helpers at the end search all columns for other places of the same ten god, growth
 * stage or 纳音.
 */
import { LunarUtil } from '@vondrel/engine';
import { chips, type StudyFacts } from '../studyFacts';
import { wuxingOf } from '../wuxing';
import { type BaziCase, type PillarFacts, pillarFactsOf } from './baziCase';
import { GROUP_OF_ROW, thinBrief } from './glossary';
import type { BaziCellTarget, BaziRow } from './targets';

const HIDDEN_POS = ['本气', '中气', '余气'];

/** The hidden stems from 本气 to 余气. 巳 is written 丙戊庚, but 庚 has its 长生 there and outweighs 戊. */
function byStrength({ zhi, hiddenGans }: PillarFacts): readonly string[] {
  return zhi === '巳' ? ['丙', '庚', '戊'] : hiddenGans;
}

/**
 * Looks the stem up in order of strength, not in written order: 庚 in 巳 is third in 丙戊庚 but second
 * in 丙庚戊, so it is 中气. A stem that the branch does not hide gives index −1 and thus undefined.
 */
const positionOf = (col: PillarFacts, hiddenGan: string): string | undefined =>
  HIDDEN_POS[byStrength(col).indexOf(hiddenGan)];

interface Cell {
  text: string;
  /** The title of the column. */
  label: string;
  /** Position among the hidden stems; −1 for another row. */
  at: number;
  col: PillarFacts;
  /** All seven, the luck columns as the panel shows them. */
  columns: readonly PillarFacts[];
  rizhu: string;
  /**
   * The column's name for the cache key. A luck pillar other than today's adds its stem and branch.
   */
  keyName: string;
}

/**
 * What a row's function supplies. Its lists may have gaps, so that a function can write a
 * condition inline instead of building the list step by step.
 */
type Told = Omit<StudyFacts, 'title' | 'brief' | 'vocabKey' | 'factLines' | 'keywords'> & {
  factLines: (string | false | undefined)[];
  keywords: (string | undefined)[];
};

/** Null when there is no such column. `uid` names the chart. */
export function buildBaziCellFacts(
  target: BaziCellTarget,
  baziCase: BaziCase,
  uid: string,
): StudyFacts | null {
  // A `subIdx` of −1 matches no list entry, so lookups by `at` give undefined rather than the
  // first hidden stem.
  const { row, colIdx, colLabel, text, subIdx = -1 } = target;
  const columns = target.shown?.map(pillarFactsOf) ?? baziCase.columns;
  const col = columns[colIdx];
  if (!col) return null;
  // Compares the pillar shown with that of today at the same index. If 流年 shows 甲午 while today's
  // is 乙巳, the key name becomes 流年甲午; for 乙巳 it stays 流年. Without the addition, two picked years
  // with the same stem would share a key.
  const isPresent = col.ganzhi === baziCase.columns[colIdx]?.ganzhi;
  const told = ROWS[row]({
    text,
    label: colLabel,
    at: subIdx,
    col,
    columns,
    rizhu: baziCase.facts.bazi.rizhu,
    keyName: isPresent ? col.name : col.name + col.ganzhi,
  });
  // The filter removes empty strings as well as false and undefined, which lets `dayMaster` and
  // the 空亡 line vanish when they have no value.
  return {
    title: text,
    subtitle: told.subtitle,
    factLines: told.factLines.filter((line) => !!line) as string[],
    brief: thinBrief(GROUP_OF_ROW[row], text),
    keywords: chips(told.keywords),
    cacheKey: `${uid}_bazi_${told.cacheKey}`,
    vocabKey: text,
  };
}

/**
 * The `Record` type demands an entry for each `BaziRow`, so a new kind of row does not compile
 * until it is described here. The keys of 天干, 地支 and 藏干 include `keyName`, as these facts belong
 * to one pillar; the other rows have keys for the concept, whatever the column.
 */
const ROWS: Readonly<Record<BaziRow, (cell: Cell) => Told>> = {
  gan({ text, label, col, rizhu, keyName }) {
    const [polarity, element] = [yinYang(text), wuxingOf(text)];
    return {
      subtitle: `${label} · ${polarity}${element}`,
      factLines: [
        `${text}（${polarity}${element}）· ${label}`,
        `十神：${col.tenGod}`,
        `同柱：${col.ganzhi}`,
        `藏干：${listed(col.hiddenGans)}`,
        `纳音：${col.nayin}`,
        dayMaster(rizhu),
      ],
      cacheKey: `${keyName}_gan_${text}`,
      keywords: [text, element, polarity, col.tenGod, col.zhi],
    };
  },

  zhi({ text, label, col, keyName }) {
    const element = wuxingOf(text);
    return {
      subtitle: `${label} · ${element}`,
      factLines: [
        `${text}（${element}）· ${label}`,
        `藏干：${listed(col.hiddenGans)}`,
        `副星（藏干十神）：${listed(col.hiddenTenGods)}`,
        `纳音：${col.nayin}`,
        col.xunkong && `空亡：${col.xunkong}`,
        `同柱天干：${col.gan}（${col.tenGod}）`,
      ],
      cacheKey: `${keyName}_zhi_${text}`,
      keywords: [text, element, ...col.hiddenGans, ...col.hiddenTenGods.slice(0, 2)],
    };
  },

  hidden({ text, label, at, col, rizhu, keyName }) {
    const [element, position] = [wuxingOf(text), positionOf(col, text)];
    // `at` counts in written order, as `hiddenTenGods` does. An index from `byStrength` would pick
    // the wrong god for 巳.
    const god = col.hiddenTenGods[at];
    return {
      subtitle: `${label} · ${col.zhi}之藏干${position ? `（${position}）` : ''}`,
      factLines: [
        `${text}（${element}）· ${col.zhi}中藏${position ?? '干'}`,
        god && `副星（该藏干对日主的十神）：${god}`,
        `地支藏干：${listed(byStrength(col))}（本气→余气）`,
        `本柱：${col.ganzhi} · 主星${col.tenGod}`,
        dayMaster(rizhu),
      ],
      cacheKey: `${keyName}_hidden_${text}`,
      keywords: [text, element, col.zhi, god, position],
    };
  },

  // The key is the same as in `subTenGod`, so 偏印 has one key per chart whether it is met on a stem
  // or on a hidden stem.
  tenGod({ text, label, col, columns, rizhu }) {
    const places = tenGodPlaces(columns, text);
    return {
      subtitle: `${label} · ${col.gan}`,
      factLines: [
        `${text} · ${label}（${col.gan}）`,
        `本柱：${col.ganzhi}`,
        `同盘所见：${listed(places)}`,
        dayMaster(rizhu),
      ],
      cacheKey: `tenGod_${text}`,
      keywords: [text, ...places.slice(0, 4), col.gan],
    };
  },

  subTenGod({ text, label, at, col, columns, rizhu }) {
    const places = tenGodPlaces(columns, text);
    // Without a matching hidden stem this is empty, and the lines below fall back to the column's
    // own stem and pillar.
    const hidden = col.hiddenGans[at] ?? '';
    const position = positionOf(col, hidden);
    return {
      subtitle: `${label} · 藏干${hidden}${position ? `（${position}）` : ''}`,
      factLines: [
        `${text} · ${label}（${hidden ? `${col.zhi}中藏${hidden}` : col.gan}）`,
        hidden ? `该藏干五行：${wuxingOf(hidden)}` : `本柱：${col.ganzhi}`,
        `同盘所见：${listed(places)}`,
        dayMaster(rizhu),
      ],
      cacheKey: `tenGod_${text}`,
      keywords: [text, ...places.slice(0, 4), hidden],
    };
  },

  // Shares its `zhangsheng_` key with `ziZuo`: the stage is the same concept, and just the stem it
  // is counted from differs, here the day stem.
  xingYun({ text, label, col, columns, rizhu }) {
    return {
      subtitle: `日干${rizhu} → ${col.zhi}（${label}）`,
      factLines: [
        `星运：${text}（以日干${rizhu}对${label}地支${col.zhi}）`,
        `本柱：${col.ganzhi} · 十神${col.tenGod}`,
        `同盘所见：${listed(zhangShengPlaces(columns, text))}`,
      ],
      cacheKey: `zhangsheng_${text}`,
      keywords: [text, rizhu, col.zhi, col.tenGod],
    };
  },

  ziZuo({ text, label, col, columns }) {
    return {
      subtitle: `${label} ${col.ganzhi}（本柱）`,
      factLines: [
        `自坐：${text}（以本柱天干${col.gan}对本柱地支${col.zhi}）`,
        `本柱：${col.ganzhi} · 十神${col.tenGod}`,
        `同盘所见：${listed(zhangShengPlaces(columns, text))}`,
      ],
      cacheKey: `zhangsheng_${text}`,
      keywords: [text, col.gan, col.zhi, col.tenGod],
    };
  },

  naYin({ text, label, col, columns }) {
    // The name of a 纳音 ends in its element: 覆灯火 gives 火.
    const element = text.slice(-1);
    const places = columns.filter(({ nayin }) => nayin === text);
    return {
      subtitle: `${label} ${col.ganzhi} · 纳音`,
      factLines: [
        `纳音：${text}（${label} ${col.ganzhi}）`,
        `纳音五行：${element}`,
        `同柱：${col.gan}（${col.tenGod}）${col.zhi} · 藏干${listed(col.hiddenGans)}`,
        `同盘所见：${listed(places.map(({ name, ganzhi }) => `${name}（${ganzhi}）`))}`,
      ],
      cacheKey: `nayin_${text}`,
      keywords: [text, element, col.ganzhi],
    };
  },
};

export const listed = (items: readonly string[]): string => items.join('、') || '—';

const dayMaster = (rizhu: string): string => rizhu && `日主：${rizhu}`;

/**
 * The odd places are 阳, which fits a list that has 甲 at index 1 and 壬 at 9. A text that is not in
 * the list gives −1, and −1 % 2 is −1, so it counts as 阴.
 */
const yinYang = (gan: string): string => (LunarUtil.GAN.indexOf(gan) % 2 === 1 ? '阳' : '阴');

/**
 * Goes column by column, the stem before the hidden stems. The index `i` pairs each hidden stem
 * with its god, so both lists must keep the same order.
 */
function tenGodPlaces(columns: readonly PillarFacts[], god: string): string[] {
  return columns.flatMap(({ name, tenGod, hiddenGans, hiddenTenGods }) => [
    ...(tenGod === god ? [`${name}天干`] : []),
    ...hiddenGans.filter((_, i) => hiddenTenGods[i] === god).map((gan) => `${name}藏干${gan}`),
  ]);
}

/**
 * The day pillar is named twice or not at all, since its 星运 and 自坐 are both counted from the day
 * stem on the day branch.
 */
function zhangShengPlaces(columns: readonly PillarFacts[], stage: string): string[] {
  return columns.flatMap(({ name, dishi, zizuo }) => [
    ...(dishi === stage ? [`${name}星运`] : []),
    ...(zizuo === stage ? [`${name}自坐`] : []),
  ]);
}
