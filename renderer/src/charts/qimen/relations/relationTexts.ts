import type { PalaceEdge, QimenChart, QimenPalace, RelationDirection } from '@vondrel/qimen';
import { jiTipOf } from '../lodging';
import type { ChartMonth, LayoutEdge, LayoutNode, PalaceLayout } from './layout';

/** The texts of the cards, and the tooltips of cards and lines. */

export const joinParts = (parts: readonly (string | null | undefined | false)[]): string =>
  parts.filter(Boolean).join(' · ');
const lines = (parts: readonly (string | null | undefined | false)[]): string =>
  parts.filter(Boolean).join('\n');

const RATED = { star: '星', door: '门', tianGan: '天盘干' } as const;

/** 旺衰 of star, door and heaven stem in the month. */
export function monthWangShuaiText({ nodes }: Pick<PalaceLayout, 'nodes'>): string {
  return joinParts(
    Object.entries(RATED).map(([key, name]) => {
      const word = nodes.find((node) => node.key === key)?.wangShuai;
      return word && `${name} ${word}`;
    }),
  );
}

export function monthSubOf(month: ChartMonth | undefined, words: string): string {
  return joinParts([month?.jieQi && `节气：${month.jieQi}`, words]);
}

export function monthTitleOf(label: string, words: string): string {
  return lines([label, `旺衰：${words || '—'}`, '天环（月令）：只作用于星/门/干的旺衰，不画线']);
}

/** The second line of a card. */
export const subOf = ({ element, wangShuai }: LayoutNode): string =>
  joinParts([element, wangShuai && `月令：${wangShuai}`]);

/** The third line of the star and the door that are on duty. */
export const dutyOf = ({ key }: LayoutNode, { isZhiFu, isZhiShi }: QimenPalace): string =>
  (key === 'star' && isZhiFu && '值符') || (key === 'door' && isZhiShi && '值使') || '';

/** The third line of a stem's card: its growth stages, which can be long. */
export function stageOf({ key }: LayoutNode, { changSheng }: QimenPalace): string {
  const stage = key === 'tianGan' ? changSheng?.tian : key === 'diGan' && changSheng?.di;
  return stage ? `长生：${stage}` : '';
}

export function nodeTitleOf(node: LayoutNode, palace: QimenPalace): string {
  return lines([
    node.label,
    node.element && `五行：${node.element}`,
    node.wangShuai && `月令旺衰：${node.wangShuai}（只作标签，不画线）`,
    node.key === 'star' && palace.isZhiFu && '本宫九星为值符星',
    node.key === 'door' && palace.isZhiShi && '本宫八门为值使门',
  ]);
}

export function palaceSubOf({ element, zhi, direction }: QimenPalace): string {
  return joinParts([element, zhi?.join(''), direction]);
}

/** 符 使 空 马, without dots between them: the card is narrow. */
export function palaceChipsOf({ isZhiFu, isZhiShi, kongWang, maXing }: QimenPalace): string {
  const mark = (name: string, holds: boolean) => name + (holds ? '✓' : '×');
  return [
    mark('符', isZhiFu),
    mark('使', isZhiShi),
    mark('空', kongWang),
    mark('马', maXing.length > 0) + maXing.join(''),
  ].join('  ');
}

export function palaceTitleOf(label: string, palace: QimenPalace): string {
  const sub = palaceSubOf(palace);
  const is = (holds: boolean) => (holds ? '是' : '否');
  const { isZhiFu, isZhiShi, kongWang, maXing } = palace;
  return lines([
    label + (sub && `（${sub}）`),
    `值符 ${is(isZhiFu)}｜值使 ${is(isZhiShi)}｜空亡 ${is(kongWang)}｜马星 ${maXing.join('、') || '无'}`,
  ]);
}

function directionText(direction: RelationDirection | undefined): string {
  if (direction === 'in') return '对方作用于主语';
  return direction === 'out' ? '主语作用于对方' : '双向';
}

export function edgeTitleOf(line: LayoutEdge, edge: PalaceEdge | undefined): string {
  const items = edge?.items.map(({ type, direction, note, keYing }) => {
    const grade = keYing?.gradeText ? `（${keYing.gradeText}）` : '';
    const response = keYing ? `｜克应：${keYing.name || '（无表）'}${grade}` : '';
    return `· ${type}（${directionText(direction)}）：${note}${response}`;
  });
  return lines([
    `${line.sourceLabel} → ${line.targetLabel}`,
    ...(items ?? []),
    ...(edge?.notes ?? []),
  ]);
}

/** The text under the drawing of the centre. */
export function centerHintOf(chart: QimenChart, gong: number): string | undefined {
  if (gong !== 5) return undefined;
  // The centre of a flying plate has a star, a door and a god like any palace.
  if (chart.dish === 'FEIPAN') return jiTipOf(chart, undefined);
  switch (chart.applied?.centerGong) {
    case 'gen8':
      return '中宫寄艮 8，门星神不入中宫（八神也不进图）';
    case 'yin_yang':
      return '阳遁中宫寄坤 2、阴遁寄艮 8，门星神不入中宫';
    case 'none':
      return '本盘中宫不寄；门星神不入中宫，值符/值使落中 5 时仍退回寄坤 2';
    default:
      return '中宫寄坤 2，门星神不入中宫';
  }
}
