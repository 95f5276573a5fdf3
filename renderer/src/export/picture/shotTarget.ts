import type { PlateFigure } from '@vondrel/bridge';
import type { CharType } from '@vondrel/engine';
import type { LuckMonth } from '../../charts/bazi/luck';
import type { ChartData } from '../../charts/ziwei/types';
import type { PersonInput } from '../../birth/types';

/** A picture for a document. */
export interface NamedFigure extends PlateFigure {
  /** Names of persons in the caption. They are not converted to traditional characters. */
  names?: readonly string[];
}

/** Identifies the person of a board. */
export interface ScreenPlate {
  /** Missing if the person is not saved. */
  uid?: string;
  name?: string;
  /** `bazi`; any other value means a Zi Wei board. */
  system?: string;
  bornDate?: string;
  /** These say what the board on screen shows, or should show, beside the birth. */
  pickedTime?: string;
  luck?: LuckMonth;
  isHidden?: boolean;
  isStepped?: boolean;
}

export interface ChartShotTarget extends ScreenPlate {
  /** The chart, if the caller has it. Otherwise it is made from the archive. */
  chart?: ChartData | null;
  /** The style of a Zi Wei board. Wins over that of `chart`. */
  panType?: CharType;
  person?: PersonInput;
  /** Stands before the name below the picture, such as 甲方. */
  label?: string;
}

export function sameTarget(a?: ScreenPlate | null, b?: ScreenPlate | null): boolean {
  if (!a || !b || (a.system || 'ziwei') !== (b.system || 'ziwei')) return false;
  if (a.uid || b.uid) return a.uid === b.uid;
  return a.name === b.name && a.bornDate === b.bornDate;
}
