import { useMemo, useState } from 'react';
import type { CaseCtx } from '../../study/cases/caseCtx';
import { loadLater } from '../../ui/loadLater';

const AiChartPanel = loadLater(async () => (await import('./AiChartPanel')).AiChartPanel);

/** What opens it from the rail of a dock. */
export const AI_CHART_ITEM = {
  key: 'aichart',
  icon: 'icons/jiexi.svg',
  label: 'AI 解析',
  short: '解析',
} as const;

interface AiChartDockProps {
  isOpen: boolean;
  /** The tab beside it. */
  plateId: string;
  /** Makes the case on its board as it is displayed; another function when that has changed. */
  caseOf: () => CaseCtx | null;
  onClose: () => void;
}

/**
 * The reading panel of a dock. It comes with its first opening and then stays, folded or not; folded
 * it costs a board nothing.
 */
export function AiChartDock({ caseOf, ...panel }: AiChartDockProps) {
  const { isOpen } = panel;
  const [isNeeded, setNeeded] = useState(isOpen);
  if (isOpen && !isNeeded) setNeeded(true);
  const currentCase = useMemo(() => (isOpen ? caseOf() : null), [isOpen, caseOf]);
  return isNeeded && <AiChartPanel {...panel} currentCase={currentCase} />;
}
