/*
 * Tells which four stars each heavenly stem transforms, and into what. Two constant sets of rows
 * hold the default and the alternative choices, and a single shared table starts from the defaults
 * and takes over rows as the options ask. A change of options therefore reaches every later lookup
 * in that table, while marks already written into a chart stay as they are. Lookups run both ways:
 * from a stem to its row, and from stars and their marks back to a stem.
 */
import type { StarDecorateConfig } from '../core/charConfig';
import {
  G_BING,
  G_DING,
  G_GENG,
  G_GUI,
  G_JI,
  G_JIA,
  G_REN,
  G_WU,
  G_XIN,
  G_YI,
  type TianGanRecord,
} from '../core/tiangan';
import {
  S_JU_MEN,
  S_LIAN_ZHEN,
  S_PO_JUN,
  S_TAI_YANG,
  S_TAI_YIN,
  S_TAN_LANG,
  S_TIAN_FU,
  S_TIAN_JI,
  S_TIAN_LIANG,
  S_TIAN_TONG,
  S_WEN_CHANG,
  S_WEN_QU,
  S_WU_QU,
  S_YOU_BI,
  S_ZI_WEI,
  S_ZUO_FU,
  type StarRecord,
} from './stars';

/** One of the four transformations (四化). */
export interface StarDecorateRecord {
  readonly name: string;
  readonly code: string;
  desc(): string;
}

const decorate = (code: string, name: string): StarDecorateRecord => ({
  name,
  code,
  desc: () => name,
});

/**
 * These four objects are shared by all rows. `fetchStarDecorateTable` filters by identity, so
 * callers must pass these very records and not copies.
 */
export const A = decorate('A', '禄');
export const B = decorate('B', '权');
export const C = decorate('C', '科');
export const D = decorate('D', '忌');

const StarDecorateList: readonly StarDecorateRecord[] = [A, B, C, D];

const NORMAL_COLOR_MAP: ReadonlyMap<string, string> = new Map([
  ['A', 'rgb(5, 173, 5)'],
  ['B', 'purple'],
  ['C', 'rgb(9, 146, 236)'],
  ['D', 'red'],
]);

export const StarDecorateCollection = {
  StarDecorateList,
  NORMAL_COLOR_MAP,

  /** The display colour of a transformation. */
  getStarDecorateByCode(code: string): string | undefined {
    return NORMAL_COLOR_MAP.get(code);
  },
};

/** The stars that a stem transforms, in the order 禄 权 科 忌. */
export type StarDecorateRow = ReadonlyMap<StarRecord, StarDecorateRecord>;

/**
 * The four stars must differ: a map holds one value for a key, so a repeated star would lose its
 * earlier mark.
 */
const row = (lu: StarRecord, quan: StarRecord, ke: StarRecord, ji: StarRecord): StarDecorateRow =>
  new Map([
    [lu, A],
    [quan, B],
    [ke, C],
    [ji, D],
  ]);

const DEFAULT_ROWS: ReadonlyMap<TianGanRecord, StarDecorateRow> = new Map([
  [G_JIA, row(S_LIAN_ZHEN, S_PO_JUN, S_WU_QU, S_TAI_YANG)],
  [G_YI, row(S_TIAN_JI, S_TIAN_LIANG, S_ZI_WEI, S_TAI_YIN)],
  [G_BING, row(S_TIAN_TONG, S_TIAN_JI, S_WEN_CHANG, S_LIAN_ZHEN)],
  [G_DING, row(S_TAI_YIN, S_TIAN_TONG, S_TIAN_JI, S_JU_MEN)],
  [G_WU, row(S_TAN_LANG, S_TAI_YIN, S_YOU_BI, S_TIAN_JI)],
  [G_JI, row(S_WU_QU, S_TAN_LANG, S_TIAN_LIANG, S_WEN_QU)],
  [G_GENG, row(S_TAI_YANG, S_WU_QU, S_TAI_YIN, S_TIAN_TONG)],
  [G_XIN, row(S_JU_MEN, S_TAI_YANG, S_WEN_QU, S_WEN_CHANG)],
  [G_REN, row(S_TIAN_LIANG, S_ZI_WEI, S_ZUO_FU, S_WU_QU)],
  [G_GUI, row(S_PO_JUN, S_JU_MEN, S_TAI_YIN, S_TAN_LANG)],
]);

/**
 * Each of these rows differs from its default only in the star of 科. For 甲 that is 文曲 in place of
 * 武曲.
 */
const ALTERNATIVE_ROWS: ReadonlyMap<TianGanRecord, StarDecorateRow> = new Map([
  [G_JIA, row(S_LIAN_ZHEN, S_PO_JUN, S_WEN_QU, S_TAI_YANG)],
  [G_WU, row(S_TAN_LANG, S_TAI_YIN, S_TAI_YANG, S_TIAN_JI)],
  [G_GENG, row(S_TAI_YANG, S_WU_QU, S_TIAN_FU, S_TIAN_TONG)],
  [G_XIN, row(S_JU_MEN, S_TAI_YANG, S_WU_QU, S_WEN_CHANG)],
  [G_REN, row(S_TIAN_LIANG, S_ZI_WEI, S_TIAN_FU, S_WU_QU)],
  [G_GUI, row(S_PO_JUN, S_JU_MEN, S_TAI_YANG, S_TAN_LANG)],
]);

/** 十干四化: one table per process, with the rows that the user's options chose. */
export class StarDecorateTable {
  /**
   * Created while the class is being evaluated, so `DEFAULT_ROWS` has to be defined above it.
   */
  private static readonly table = new StarDecorateTable();

  /**
   * A copy of the outer map, so that replacing a row here leaves `DEFAULT_ROWS` unchanged.
   */
  readonly starDecorateTable = new Map(DEFAULT_ROWS);

  static getInstance(): StarDecorateTable {
    return StarDecorateTable.table;
  }

  /** Brings the rows of the six disputed stems in line with the options. */
  putNewStarDecorateTable(config: StarDecorateConfig): void {
    // True picks the default row and false the alternative one.
    const choices: [TianGanRecord, boolean][] = [
      [G_JIA, config.ifJiaLPWY()],
      [G_WU, config.ifWuTYYJ()],
      [G_GENG, config.ifGengYWYT()],
      [G_XIN, config.ifXinJYQC()],
      [G_REN, config.ifRenLZZW()],
      [G_GUI, config.ifGuiPJYT()],
    ];
    // All six rows are written on every call, so an option that is switched back restores its
    // default row.
    for (const [tianGan, isDefault] of choices) {
      // Every stem in `choices` needs a row in both sets. A missing one would raise no error,
      // since `new Map(undefined)` is simply an empty row.
      const chosen = (isDefault ? DEFAULT_ROWS : ALTERNATIVE_ROWS).get(tianGan);
      // Setting an existing key keeps its place in the map, so the stems stay in the order that
      // `findStem` searches.
      this.starDecorateTable.set(tianGan, new Map(chosen));
    }
  }

  /** The table, or only its entries of the given transformations. */
  fetchStarDecorateTable(
    supportStarDecorateList: readonly StarDecorateRecord[] = [],
  ): ReadonlyMap<TianGanRecord, StarDecorateRow> {
    // An empty list means no filter and returns the live table, in which later option changes
    // show. The filtered result below is a separate copy.
    if (supportStarDecorateList.length === 0) return this.starDecorateTable;
    return new Map(
      [...this.starDecorateTable].map(([tianGan, entries]) => [
        tianGan,
        new Map([...entries].filter(([, mark]) => supportStarDecorateList.includes(mark))),
      ]),
    );
  }

  /** The first stem whose whole row the map reproduces. */
  findTianGan(inputMap: StarDecorateRow): TianGanRecord | undefined {
    // Extra stars in the input do no harm, but a star of the row that is absent or marked
    // differently rules the stem out.
    return this.findStem((entries) =>
      [...entries].every(([star, mark]) => inputMap.get(star)?.code === mark.code),
    );
  }

  findTianGanByStarAndDecorate(star: StarRecord, code: string): TianGanRecord | undefined {
    // The pair need not be unique. In the default rows 太阴 has 科 under both 庚 and 癸, and 庚 is
    // returned because it comes first.
    return this.findStem((entries) => entries.get(star)?.code === code);
  }

  starDecorateOf(code: string): StarDecorateRecord | undefined {
    return StarDecorateList.find((mark) => mark.code === code);
  }

  /**
   * Searches from 甲 to 癸 in the current rows, so the answer can change with the options.
   */
  private findStem(matches: (entries: StarDecorateRow) => boolean): TianGanRecord | undefined {
    for (const [tianGan, entries] of this.starDecorateTable) {
      if (matches(entries)) return tianGan;
    }
    return undefined;
  }
}
