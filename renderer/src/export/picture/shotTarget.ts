import type { CharType } from '@vondrel/engine';
import type { ChartData } from '../../charts/ziwei/types';
import type { PersonInput } from '../../birth/types';

/** Identifies the person of a board. */
export interface ScreenPlate {
  /** Missing if the person is not saved. */
  uid?: string;
  name?: string;
  /** `bazi`; any other value means a Zi Wei board. */
  system?: string;
  bornDate?: string;
}

export interface ChartShotTarget extends ScreenPlate {
  /** The chart, if the caller has it. Otherwise it is made from the archive. */
  chart?: ChartData | null;
  /** The style of a Zi Wei board. Wins over that of `chart`. */
  panType?: CharType;
  person?: PersonInput;
  /** Shown below the picture. */
  caption?: string;
}

export function sameTarget(a?: ScreenPlate | null, b?: ScreenPlate | null): boolean {
  if (!a || !b || (a.system || 'ziwei') !== (b.system || 'ziwei')) return false;
  if (a.uid || b.uid) return a.uid === b.uid;
  return a.name === b.name && a.bornDate === b.bornDate;
}
