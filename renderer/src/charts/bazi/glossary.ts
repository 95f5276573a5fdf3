import tables from './glossary.json';
import type { BaziRow } from './targets';

type Group = keyof typeof tables;

const TABLES = new Map(
  Object.entries(tables).map(([group, texts]) => [group, new Map(Object.entries(texts))]),
);

/** Where to read about each group in the classics. */
const GROUP_HINT: Readonly<Record<Group, string>> = {
  gan: '可查《子平真诠评注·论十干十二支》《渊海子平·干支体象》',
  zhi: '可查《子平真诠评注·论十干十二支》《三命通会·论支干》',
  tenGod: '可查《渊海子平》十神诸论（论正官/论偏财/论伤官…）',
  zhangSheng: '可查《三命通会》十二长生诸论《子平真诠评注·论阴阳生死》',
  naYin: '可查《三命通会》纳音诸论',
  relation: '可查《子平真诠评注·论刑冲会合解法》《论十干合而不合》',
};

export const GROUP_OF_ROW: Readonly<Record<BaziRow, Group>> = {
  gan: 'gan',
  hidden: 'gan',
  zhi: 'zhi',
  tenGod: 'tenGod',
  subTenGod: 'tenGod',
  xingYun: 'zhangSheng',
  ziZuo: 'zhangSheng',
  naYin: 'naYin',
};

/** The glossary's text on a word, and below it where to read on. */
export function thinBrief(group: Group, key: string): string {
  const text = TABLES.get(group)?.get(key);
  return text
    ? `${text}\n（出处：${GROUP_HINT[group]}）`
    : `「${key}」暂无词条。可点「AI 解读」结合本盘细问。`;
}
