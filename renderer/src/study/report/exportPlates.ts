import type { ChartShotTarget } from '../../export/picture/shotTarget';
import { studyCaseSystem } from '../cases/caseCtx';
import type { Reading } from './reading';

/**
 * The charts at the top of an exported report. For 合盘, both are in the style of 甲方. Charts that
 * can no longer be drawn are left out.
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
