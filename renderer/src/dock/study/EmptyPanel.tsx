/*
 * Shows an introduction that tells the user whether the next questions will include a chart, and
 * how to change that, followed by a hint about materials.
 */
import { type CaseCtx, caseHasChart } from '../../study/cases/caseCtx';
import type { StudyCatalogue } from '../../study/materials/useStudyCatalogue';
import { MaterialsHint } from '../../study/view/MaterialsHint';
import { WithNames } from '../../ui/WithNames';
import { caseSystemText } from './panelTexts';

interface EmptyPanelProps {
  bound: CaseCtx | undefined;
  currentCase: CaseCtx | null;
  isReferenced: boolean;
  catalogue: StudyCatalogue;
}

/** Shown before the first question. */
export function EmptyPanel({ bound, currentCase, isReferenced, catalogue }: EmptyPanelProps) {
  // The name is passed on separately only if the case has a `person`; otherwise the list holds
  // just a falsy entry.
  return (
    <div className="study-empty">
      <h2>AI 解读 · 向我提问</h2>
      <p>
        <WithNames
          text={introOf(bound, currentCase, isReferenced)}
          names={[bound?.person && bound.name]}
        />
      </p>
      <MaterialsHint catalogue={catalogue} isNarrow />
    </div>
  );
}

/**
 * Goes from the most basic obstacle to the normal state: no case, a case without a chart,
 * referencing switched off, and at last a chart that goes along.
 */
function introOf(bound: CaseCtx | undefined, currentCase: CaseCtx | null, isReferenced: boolean) {
  if (!bound) {
    return currentCase
      ? '当前盘面可一键绑定后自动结合命盘解读；不绑定也可直接提问（概念 / 古籍 / 术语问答）'
      : '可直接提问概念 / 古籍 / 术语；想结合命盘解读请先在盘面页打开一个紫微盘或八字盘（自动绑定）';
  }
  const told = `已绑定主案例「${bound.name}」`;
  if (!caseHasChart(bound)) {
    return `${told}（该案例未随会话保存盘面，本轮不带盘；可先点案例行右侧的 × 解除绑定，再点「＋ 绑定当前盘面」重新结合）`;
  }
  return isReferenced
    ? `${told}：默认自动结合其${caseSystemText(bound)}解读`
    : `${told}（引用已关闭：提问不带整盘；若从浮窗进入，所带宫/星实况仍作参考，可点下方「引用案例」恢复）`;
}
