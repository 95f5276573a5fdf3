import type { StudyIntent } from '../../app';
import { type CaseCtx, isSameCase } from './caseCtx';

/** A chart handed over by another part of the application, usually the one on the board beside. */
export function handedCase(
  intent: StudyIntent | null,
  beside: CaseCtx | null = null,
): CaseCtx | undefined {
  const { chartCtx } = intent ?? {};
  if (!chartCtx) return undefined;
  const handed: CaseCtx = { ...chartCtx, system: 'ziwei', person: chartCtx.chart.person };
  return isSameCase(handed, beside) ? { ...handed, isStepped: beside?.isStepped } : handed;
}
