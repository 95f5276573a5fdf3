import type { StudyIntent } from '../../app';
import type { CaseCtx } from './caseCtx';

/** A chart handed over by another part of the application, usually the one on the board beside. */
export function handedCase(intent: StudyIntent | null): CaseCtx | undefined {
  const handed = intent?.chartCtx;
  return handed && { ...handed, system: 'ziwei', person: handed.chart.person };
}
