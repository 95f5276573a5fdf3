import {
  GAN_HE,
  KE_BY_NAME,
  LIU_CHONG,
  LIU_HAI,
  LIU_HE,
  SHENG_BY_NAME,
  ZHI_SAN_HE,
} from '@vondrel/engine';
import { wuxingOf } from '../wuxing';

/** 合 生 克 冲 刑 害 破 三合 */
export type BaziRelType = 'he' | 'sheng' | 'ke' | 'chong' | 'xing' | 'hai' | 'po' | 'sanhe';

/** A stem (g0 … g3) or branch (z0 … z3) of the pillars of year, month, day and hour. */
export type BaziNode = `${'g' | 'z'}${number}`;

/** A relation between two of the four pillars, or between the stem and the branch of one. */
export interface BaziRelLine {
  type: BaziRelType;
  i: number;
  /** Greater than `i`; −1 for a relation inside pillar `i`. */
  j: number;
  nodes: [BaziNode, BaziNode];
  /** A generation or control of stems that runs from `j` to `i`. */
  rev?: true;
  /** Inside a pillar: whether the stem acts (down) or the branch (up). */
  dir?: 'down' | 'up';
  title: string;
}

/** A relation under the pointer. */
export type BaziRelTarget = Omit<BaziRelLine, 'rev'>;

type Groups = readonly string[];

const SAN_HE: Groups = ZHI_SAN_HE.map(({ zhis }) => zhis);
const SAN_XING: Groups = ['子卯', '寅巳申', '丑未戌'];
const ZI_XING = '辰午酉亥';
const LIU_PO: Groups = ['子酉', '丑辰', '寅亥', '卯午', '巳申', '未戌'];

/** The possible relations of two different branches, in the order in which they are listed. */
const BRANCH_RULES: readonly [BaziRelType, Groups, string][] = [
  ['chong', LIU_CHONG, '六冲'],
  ['he', LIU_HE, '六合'],
  ['xing', SAN_XING, '相刑'],
  ['hai', LIU_HAI, '相害'],
  ['po', LIU_PO, '相破'],
  ['sanhe', SAN_HE, '三合'],
];

const PAIRS = [
  [0, 1],
  [0, 2],
  [0, 3],
  [1, 2],
  [1, 3],
  [2, 3],
] as const;

const inGroup = (a: string, b: string, groups: Groups): boolean =>
  groups.some((group) => group.includes(a) && group.includes(b));

/** The relations among the stems and branches of the four pillars, given as names. */
export function buildBaziRelLines(gans: readonly string[], zhis: readonly string[]): BaziRelLine[] {
  return [
    ...PAIRS.flatMap(([i, j]) => [
      ...stemLines(i, j, gans[i] ?? '', gans[j] ?? ''),
      ...branchLines(i, j, zhis[i] ?? '', zhis[j] ?? ''),
    ]),
    ...gans.flatMap((gan, i) => pillarLine(i, gan, zhis[i] ?? '') ?? []),
  ];
}

function stemLines(i: number, j: number, a: string, b: string): BaziRelLine[] {
  const [wxA, wxB] = [wuxingOf(a), wuxingOf(b)];
  if (!wxA || !wxB) return [];
  const nodes: [BaziNode, BaziNode] = [`g${i}`, `g${j}`];
  const lines: BaziRelLine[] = [];
  if (a !== b && inGroup(a, b, GAN_HE)) {
    lines.push({ type: 'he', i, j, nodes, title: `${a}${b}天干五合` });
  }
  for (const [type, acts, verb] of [
    ['sheng', SHENG_BY_NAME, '生'],
    ['ke', KE_BY_NAME, '克'],
  ] as const) {
    if (acts.get(wxA) === wxB) {
      lines.push({ type, i, j, nodes, title: `${wxA}${verb}${wxB}（${a}${verb}${b}）` });
    } else if (acts.get(wxB) === wxA) {
      const title = `${wxB}${verb}${wxA}（${b}${verb}${a}）`;
      lines.push({ type, i, j, nodes, rev: true, title });
    }
  }
  return lines;
}

function branchLines(i: number, j: number, a: string, b: string): BaziRelLine[] {
  if (!wuxingOf(a) || !wuxingOf(b)) return [];
  const nodes: [BaziNode, BaziNode] = [`z${i}`, `z${j}`];
  if (a === b) {
    return ZI_XING.includes(a) ? [{ type: 'xing', i, j, nodes, title: `${a}${b}自刑` }] : [];
  }
  return BRANCH_RULES.filter(([, groups]) => inGroup(a, b, groups)).map(([type, , suffix]) => ({
    type,
    i,
    j,
    nodes,
    title: a + b + suffix,
  }));
}

function pillarLine(i: number, gan: string, zhi: string): BaziRelLine | undefined {
  const [stem, branch] = [wuxingOf(gan), wuxingOf(zhi)];
  if (!stem || !branch) return undefined;
  const line = (type: 'sheng' | 'ke', dir: 'down' | 'up', rule: string): BaziRelLine => ({
    type,
    i,
    j: -1,
    nodes: [`g${i}`, `z${i}`],
    dir,
    title: `${gan}${zhi}：${rule}`,
  });
  if (SHENG_BY_NAME.get(stem) === branch)
    return line('sheng', 'down', `干生支（${stem}生${branch}）`);
  if (SHENG_BY_NAME.get(branch) === stem)
    return line('sheng', 'up', `支生干（${branch}生${stem}）`);
  if (KE_BY_NAME.get(stem) === branch) return line('ke', 'down', `干克支（${stem}克${branch}）`);
  if (KE_BY_NAME.get(branch) === stem) return line('ke', 'up', `支克干（${branch}克${stem}）`);
  return undefined;
}
