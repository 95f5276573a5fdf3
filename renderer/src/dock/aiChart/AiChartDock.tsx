import { useMemo, useState } from 'react';
import type { CaseCtx } from '../../study/cases/caseCtx';
import { loadLater } from '../../ui/loadLater';

const AiChartPanel = loadLater(async () => (await import('./AiChartPanel')).AiChartPanel);

/** The panel's button in the dock. */
export const AI_CHART_ITEM = {
  key: 'aichart',
  icon: 'icons/jiexi.svg',
  short: '解析',
} as const;

interface AiChartDockProps {
  isOpen: boolean;
  /** The id of the tab beside the panel. */
  plateId: string;
  /**
   * Builds the case from the board as it is displayed. A new function means that the display has
   * changed.
   */
  caseOf: () => CaseCtx | null;
  onClose: () => void;
}

/**
 * The panel AI 解析. It is created when it is first opened and then stays, even while it is closed.
 * A closed panel does no work when the board changes.
 */
export function AiChartDock({ caseOf, ...panel }: AiChartDockProps) {
  const { isOpen } = panel;
  const [isNeeded, setNeeded] = useState(isOpen);
  if (isOpen && !isNeeded) setNeeded(true);
  const currentCase = useMemo(() => (isOpen ? caseOf() : null), [isOpen, caseOf]);
  return isNeeded && <AiChartPanel {...panel} currentCase={currentCase} />;
}
