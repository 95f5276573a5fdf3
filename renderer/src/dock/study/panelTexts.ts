/*
 * Chooses the panel's wording from the bound case and the board: the name of the part that is
 * sent, the hint in the question field and the heading of an export.
 */
import {
  type ExportHeading,
  liuyaoHeadingFromFacts,
  qimenHeadingFromFacts,
} from '../../export/plates/headings';
import { type CaseCtx, caseHasChart, studyCaseSystem } from '../../study/cases/caseCtx';

const SYSTEM_TEXT = { qimen: '奇门盘面', liuyao: '六爻卦象', bazi: '八字四柱', ziwei: '紫微命盘' };

/** Names the part of a case that is sent with a question. */
export const caseSystemText = (studied: CaseCtx): string => SYSTEM_TEXT[studyCaseSystem(studied)];

export function placeholderOf(
  bound: CaseCtx | undefined,
  currentCase: CaseCtx | null,
  isReferenced: boolean,
): string {
  // Must come first: a case without a chart sends none, even while `isReferenced` is true.
  if (bound && !caseHasChart(bound)) return '输入问题…（该案例未随会话保存盘面，本轮不带盘）';
  if (bound && isReferenced) return `结合${caseSystemText(bound)}提问…（默认自动引用案例）`;
  if (bound) {
    return '提问不带整盘（引用已关闭，可点开「引用案例」恢复；浮窗宫/星实况仍作参考）…';
  }
  return currentCase
    ? '输入问题…（可直接问概念；点「绑定当前盘面」后自动结合命盘解读）'
    : '输入问题…（可直接问概念；打开紫微盘 / 八字盘后自动结合命盘解读）';
}

/**
 * A 六爻 heading wins over a 奇门 one.
 */
export const headingOf = (studied: CaseCtx | undefined): ExportHeading | undefined =>
  liuyaoHeadingFromFacts(studied?.liuyaoText) ??
  qimenHeadingFromFacts(studied?.qimenText, { name: studied?.name });
