/*
 * Looks up whether a stem in a palace suffers 击刑 or 入墓. Both lookups compare stem and palace with
 * fixed tables and return undefined if no row fits. For 入墓 the mode first narrows the rows, and
 * the result lists the bases that matched, which ruMuBasisText puts into words.
 */
import type { JiXingRow, Maybe, RuMuBasis, RuMuMode, RuMuRow } from './types';

/** 六仪击刑: a stem in the palace where the branch of its 旬 is punished. */
export const JI_XING_TABLE: readonly JiXingRow[] = [
  { yi: '戊', xingGong: 3, note: '戊（甲子）落震 3：子刑卯' },
  { yi: '己', xingGong: 2, note: '己（甲戌）落坤 2：戌刑未' },
  { yi: '庚', xingGong: 8, note: '庚（甲申）落艮 8：申刑寅' },
  { yi: '辛', xingGong: 9, note: '辛（甲午）落离 9：午午自刑' },
  { yi: '壬', xingGong: 4, note: '壬（甲辰）落巽 4：辰辰自刑' },
  { yi: '癸', xingGong: 4, note: '癸（甲寅）落巽 4：寅刑巳' },
];

/** 三奇入墓: by the growth stages of the stem (地支墓), or by its element (五行墓). */
const RU_MU_TABLE: readonly (Omit<RuMuRow, 'bases'> & { basis: RuMuBasis })[] = [
  { qi: '乙', muGong: 6, zhi: '戌', basis: 'zhi' },
  { qi: '丙', muGong: 6, zhi: '戌', basis: 'zhi' },
  { qi: '丁', muGong: 8, zhi: '丑', basis: 'zhi' },
  { qi: '乙', muGong: 2, zhi: '未', basis: 'wuxing' },
  { qi: '丙', muGong: 6, zhi: '戌', basis: 'wuxing' },
  { qi: '丁', muGong: 6, zhi: '戌', basis: 'wuxing' },
];

const BASES: Record<RuMuMode, readonly RuMuBasis[]> = {
  both: ['zhi', 'wuxing'],
  zhi: ['zhi'],
  wuxing: ['wuxing'],
};

export function jiXingRowOf(tianGan: Maybe<string>, gong: number): JiXingRow | undefined {
  return JI_XING_TABLE.find(({ yi, xingGong }) => yi === tianGan && xingGong === gong);
}

export function ruMuRowOf(
  tianGan: Maybe<string>,
  gong: number,
  mode: RuMuMode = 'both',
): RuMuRow | undefined {
  // A mode that is not in the table, possible with saved data, counts as both.
  const wanted = BASES[mode] ?? BASES.both;
  const rows = RU_MU_TABLE.filter(
    ({ qi, muGong, basis }) => qi === tianGan && muGong === gong && wanted.includes(basis),
  );
  const first = rows[0];
  if (!first) return undefined;
  const { qi, muGong, zhi } = first;
  // Rows that match together differ only in basis: 丙 in palace 6 gives zhi and wuxing in one
  // result, 乙 there only zhi.
  return { qi, muGong, zhi, bases: rows.map(({ basis }) => basis) };
}

export function ruMuBasisText(bases: readonly RuMuBasis[]): string {
  // Keeps the order given, so both bases read 地支墓+五行墓.
  return bases.map((basis) => (basis === 'zhi' ? '地支墓' : '五行墓')).join('+');
}
