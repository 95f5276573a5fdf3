import { composeTitle } from './composeTitle';
import { birthDetails, birthTexts } from '../../charts/birthTexts';
import { genderText } from '../../birth/personInput';
import type { PersonInput } from '../../birth/types';

/** The same lines below a picture in a document: who it is, then the time. */
export const captionInDocument = ([name, birth, ...others]: readonly string[]): string =>
  [composeTitle([name, birth]), ...others].join('\n');

/** The person of a board, and what the user has chosen there. */
export interface ShownPerson {
  name: string;
  person: PersonInput;
  /** The birth, if the board shows another hour or day. */
  born?: PersonInput;
  /** 大限, 流年 …; empty for the natal chart. */
  pickedTime?: string;
  /** The middle of the board is hidden, where name and birth stand. */
  isHidden?: boolean;
}

/** Says below a picture whose board it is, born when, and which time it shows. */
export function personCaption(shown: ShownPerson): string[] {
  const { name, person, born, pickedTime, isHidden } = shown;
  const who = isHidden ? [genderText(person)] : [name, birthDetails(person)];
  const stepped = born && !isHidden && `盘上时间已调，生于 ${birthTexts(born).entered}`;
  return [...who, stepped, pickedTime].filter((line): line is string => !!line);
}
