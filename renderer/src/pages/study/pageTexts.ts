/*
 * Chooses the page's hints by the state of the main case: none, one without a chart, or one with a
 * chart. Each function tests for a missing case first, because the later steps read it.
 */
import { type CaseCtx, caseHasChart } from '../../study/cases/caseCtx';

/** Beside the title: says what questions are about. */
export function headTextOf(main: CaseCtx | undefined): string {
  if (!main) {
    return '可直接提问概念 / 古籍 / 术语；想结合命盘解读，请先在「研习案例」从档案库选择绑定（绑定后默认自动引用）';
  }
  const bound = `绑定「${main.name}」`;
  if (!caseHasChart(main)) return bound;
  return `${bound}，默认自动引用案例（结合其命盘解读）；可点下方「引用案例」取消`;
}

/** Shown while there are no messages. */
export function emptyTextOf(main: CaseCtx | undefined): string {
  if (!main) {
    return '可直接提问概念 / 古籍 / 术语；想结合命盘解读，请在上方「研习案例」从档案库选择绑定（绑定后默认自动引用）';
  }
  const bound = `已绑定主案例「${main.name}」`;
  if (!caseHasChart(main)) return bound;
  return `${bound}：默认自动结合其命盘解读 —— 点下方「引用案例」可随时取消`;
}

/**
 * `isReferenced` matters only once the main case has a chart; before that, both values give the
 * same text.
 */
export function placeholderOf(main: CaseCtx | undefined, isReferenced: boolean): string {
  if (!main) return '输入问题…（可直接问概念；绑定案例后默认自动结合命盘解读）';
  if (!caseHasChart(main)) return '输入问题…（可直接问概念）';
  return isReferenced
    ? '结合命盘提问…（默认自动引用案例）'
    : '提问不带命盘（引用已关闭，可点开「引用案例」）…';
}
