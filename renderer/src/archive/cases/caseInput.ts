import type { LiuYaoCaseInput, QimenCaseInput } from '@vondrel/bridge';
import type { LiuYaoChart } from '@vondrel/liuyao';
import type { QimenChart } from '@vondrel/qimen';
import type { LiuYaoTab, QimenTab } from '../../app';
import { headOf } from '../../lib/cutText';
import { caseCategoryForEngine } from './categoryNames';

/** What the user enters for a case. Missing fields are not changed in the store. */
export interface CaseDraft {
  title: string;
  category?: string;
  question?: string;
  description?: string;
}

export const LIUYAO_CASE_TITLE_MAX = 40;

/** Updates the case if the tab has been saved before. */
export function buildQimenCaseInput(
  tab: QimenTab,
  chart: QimenChart,
  { title, category, question, description }: CaseDraft,
): QimenCaseInput {
  const { timeInfo, ju } = chart;
  const { yearGanZhi, monthGanZhi, dayGanZhi, hourGanZhi } = timeInfo;
  return {
    ...(tab.savedUid && { uid: tab.savedUid }),
    title: title.trim(),
    askTime: timeInfo.solar,
    mode: chart.dish,
    juMethod: chart.applied.juMethod,
    dun: ju.dun,
    juNumber: ju.number,
    yuan: ju.yuan,
    jieQi: timeInfo.jieQi,
    siZhu: [yearGanZhi, monthGanZhi, dayGanZhi, hourGanZhi].join(' '),
    xunShou: chart.xunShou,
    // The board contains only some of the rules. With all of them, the case opens exactly as it was
    // cast.
    chartJson: JSON.stringify({ ...chart, configSnapshot: tab.config }),
    ...(question !== undefined && { question }),
    ...(description !== undefined && { description }),
    ...(category !== undefined && { category: caseCategoryForEngine(category) }),
  };
}

export function buildLiuYaoCaseInput(
  { savedUid, chart, feedback = '', storedFeedback = '' }: LiuYaoTab,
  draft: CaseDraft,
): LiuYaoCaseInput {
  const category = caseCategoryForEngine(draft.category);
  const { benGua, bianGua } = chart;
  return {
    ...(savedUid && { uid: savedUid }),
    title: headOf(draft.title.trim(), LIUYAO_CASE_TITLE_MAX),
    question: chart.question,
    category,
    askTime: chart.timeInfo.solar,
    method: chart.method,
    numberRaw: (chart.numbers ?? []).join(','),
    yaoRaw: chart.yaoList.map(yaoValue).join(','),
    // An existing case keeps its stored coins.
    ...(!savedUid && { yaoDetail: chart.method === 'ONLINE' ? yaoDetailOfChart(chart) : '' }),
    benGua: benGua.name,
    bianGua: bianGua?.name ?? '',
    gong: benGua.gong,
    chartJson: JSON.stringify({ ...chart, category }),
    ...(feedback !== storedFeedback && { feedback }),
  };
}

type Line = LiuYaoChart['yaoList'][number];

/** 老阴 6, 少阳 7, 少阴 8, 老阳 9. */
const yaoValue = ({ yin, moving }: Line): number => (yin ? (moving ? 6 : 8) : moving ? 9 : 7);

/** The three coins of each line, from the bottom up. */
function yaoDetailOfChart({ yaoList, backs = yaoList.map(formerBacks) }: LiuYaoChart): string {
  return backs.map((count) => `${count}背${3 - count}字`).join(',');
}

/** For charts that don't store their coins. At that time, two backs gave 少阳 and one gave 少阴. */
const formerBacks = ({ yin, moving }: Line): number => (yin ? (moving ? 0 : 1) : moving ? 3 : 2);
