import type { CharType } from '@vondrel/engine';
import type { ChartData } from '../../charts/ziwei/types';
import type { PersonInput } from '../../birth/types';

/** Whose board it is. */
export interface ScreenPlate {
  /** Absent while the person is not saved. */
  uid?: string;
  name?: string;
  /** `bazi`; anything else is a Zi Wei board. */
  system?: string;
  bornDate?: string;
}

export interface ChartShotTarget extends ScreenPlate {
  /** What is known already; the rest is read from the archive. */
  chart?: ChartData | null;
  /** The style in which a Zi Wei board is drawn, whatever that of `chart`. */
  panType?: CharType;
  person?: PersonInput;
  /** Stands below the picture. */
  caption?: string;
}

export function sameTarget(a?: ScreenPlate | null, b?: ScreenPlate | null): boolean {
  if (!a || !b || (a.system || 'ziwei') !== (b.system || 'ziwei')) return false;
  if (a.uid || b.uid) return a.uid === b.uid;
  return a.name === b.name && a.bornDate === b.bornDate;
}
