import type { ChartShotTarget } from '../../export/picture/shotTarget';
import { studyCaseSystem } from '../cases/caseCtx';
import type { Reading } from './reading';

/**
 * The charts that stand before an exported report, both of a couple in the style of 甲方. What cannot
 * be drawn any more is left out.
 */
export function exportPlatesOf({ mode, parties }: Reading): ChartShotTarget[] {
  const panType = parties[0]?.chart?.panType;
  return parties.flatMap((party, place) => {
    const { uid, name, bornDate, chart, person } = party;
    const system = studyCaseSystem(party);
    if (!(system === 'bazi' ? person : system === 'ziwei' && chart)) return [];
    const caption = mode === 'synastry' ? `${place === 0 ? '甲方' : '乙方'} · ${name}` : name;
    return [{ system, uid, name, bornDate, person, chart, panType, caption }];
  });
}
