import type { ChartShotTarget } from '../../export/picture/shotTarget';
import { type CaseCtx, isSameCase, studyCaseSystem } from '../cases/caseCtx';
import type { Reading } from './reading';

/** The persons of 合盘. */
export const partyLabel = (place: number): string => (place === 0 ? '甲方' : '乙方');

/**
 * 隐藏中宫 hides the person of every board that the window shows, so a document then names nobody.
 * `isHidden` is undefined if there is no such board beside the report.
 */
export const hiddenAs = (isHidden: boolean | undefined, parties: readonly CaseCtx[]): CaseCtx[] =>
  parties.map((party) => ({ ...party, isHidden: isHidden ?? party.isHidden }));

/** The case on the board, if that shows the same chart as the report, in the same style and time. */
export function shownAs(
  party: CaseCtx | undefined,
  currentCase: CaseCtx | null | undefined,
): CaseCtx | null {
  const isShown =
    isSameCase(party, currentCase) &&
    party?.chart?.panType === currentCase?.chart?.panType &&
    (party?.pickedTime ?? '') === (currentCase?.pickedTime ?? '');
  return (isShown && currentCase) || null;
}

/**
 * The charts at the top of an exported report. For 合盘, both are in the style of 甲方. Charts that
 * can no longer be drawn are left out.
 */
export function exportPlatesOf({ mode, parties }: Reading): ChartShotTarget[] {
  const panType = parties[0]?.chart?.panType;
  return parties.flatMap((party, place) => {
    const { uid, name, bornDate, chart, person, pickedTime, luck, isStepped, isHidden } = party;
    const system = studyCaseSystem(party);
    if (!(system === 'bazi' ? person : system === 'ziwei' && chart)) return [];
    const label = mode === 'synastry' ? partyLabel(place) : undefined;
    const shown = { pickedTime, luck, isStepped, isHidden };
    return [{ system, uid, name, bornDate, person, chart, panType, label, ...shown }];
  });
}
