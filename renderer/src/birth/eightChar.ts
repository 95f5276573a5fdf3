import { type EightChar, present } from '@vondrel/engine';
import { readSetting } from '../settings/table';
import type { PlateSettings } from '../settings/types';
import { clockInput } from './birthInput';
import type { PersonInput } from './types';

/**
 * A person's eight characters: by the clock, without true solar time, and by the BaZi rule for 晚子时.
 * All pages must get them from here. Throws for a birth that the calendar does not know.
 */
export function eightCharOf(person: PersonInput, settings: PlateSettings): EightChar {
  const movesDay = readSetting(settings, 'mingpan.bazi.splitzi') === 'true';
  return present(clockInput(person).lunar).getEightChar(movesDay ? 1 : 2);
}
