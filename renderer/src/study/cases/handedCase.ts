import type { StudyIntent } from '../../app';
import type { CaseCtx } from './caseCtx';

/** A chart that another part of the application hands over. */
export function handedCase(intent: StudyIntent | null): CaseCtx | undefined {
  const handed = intent?.chartCtx;
  return handed && { ...handed, system: 'ziwei', person: handed.chart.person };
}
