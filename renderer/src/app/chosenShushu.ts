import { paipanAllowsShushu } from '../settings/paipanList';
import { readSetting } from '../settings/table';
import type { Settings } from '../settings/types';
import type { Shushu } from './types';

/** The systems that the user has chosen for charts of persons; may be empty. */
export function chosenShushu(settings: Settings): Shushu[] {
  const charts = readSetting(settings, 'mingpan.charList');
  const chosen: Shushu[] = [];
  if (charts.includes('ziwei')) chosen.push('ziwei');
  if (charts.includes('eightChar')) chosen.push('char8');
  return chosen.filter((shushu) => paipanAllowsShushu(settings['nav.paipanList'], shushu));
}

/** The system in which a person's chart opens. */
export const defaultShushu = (settings: Settings): Shushu => chosenShushu(settings)[0] ?? 'ziwei';
