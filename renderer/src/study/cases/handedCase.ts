import type { StudyIntent } from '../../app';
import type { CaseCtx } from './caseCtx';

/** Makes a case from a chart that another component has passed, usually that of the board. */
export function handedCase(intent: StudyIntent | null): CaseCtx | undefined {
  const handed = intent?.chartCtx;
  return handed && { ...handed, system: 'ziwei', person: handed.chart.person };
}
