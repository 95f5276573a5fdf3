import { ArrangeCharContext, present } from '@vondrel/engine';
import { formatBornDate } from '../birth/birthTime';
import { buildInput, clockInput } from '../birth/birthInput';
import { genderText } from '../birth/personInput';
import type { PersonInput } from '../birth/types';
import { ensureEngineInit } from './engineConfig';
import type { PlateSettings } from '../settings/types';

interface BirthTexts {
  /** The date in the calendar in which the user entered it. */
  entered: string;
  /** The date in the other calendar; null if that has no such date. */
  other: string | null;
}

/**
 * The birth in both calendars. On a Zi Wei board, whose settings are given, true solar time and
 * 晚子时 can lead to another lunar hour or day. The lunar date is then that of the board, or says
 * that it is the one by the clock, as the user has entered it.
 */
export function birthTexts(person: PersonInput, ofBoard?: PlateSettings): BirthTexts {
  const { entered, other } = withHour(person, ofBoard);
  const known = (text: string) => (person.isHourUnknown ? text.replace(HOUR, '') : text);
  return { entered: known(entered), other: other && known(other) };
}

/** In digits or as 辰时, perhaps with a remark behind it. */
const HOUR = /( \d\d:\d\d|.时)(?=$|（)/;

function withHour(person: PersonInput, ofBoard?: PlateSettings): BirthTexts {
  const isLunar = person.dateType === 'lunar';
  const digits = formatBornDate(person);
  try {
    const { solar, lunar } = clockInput(person);
    const byClock = present(lunar).toString();
    const shown = ofBoard ? lunarOnBoard(person, ofBoard) : byClock;
    return isLunar
      ? {
          entered: `农历 ${byClock}${shown === byClock ? '' : '（钟表时间）'}`,
          other: `公历 ${formatBornDate(present(solar))}`,
        }
      : { entered: digits, other: `农历 ${shown}` };
  } catch {
    return { entered: isLunar ? `农历 ${digits}` : digits, other: null };
  }
}

/** Sex and birth, as the head of the page shows them: 女 · 1990-05-20 08:30 · 农历 … */
export function birthDetails(person: PersonInput, ofBoard?: PlateSettings): string {
  const { entered, other } = birthTexts(person, ofBoard);
  const unknown = person.isHourUnknown && `时辰不详，暂按 ${formatBornDate(person).slice(-5)} 排盘`;
  return [genderText(person), entered, other, unknown].filter(Boolean).join(' · ');
}

function lunarOnBoard(person: PersonInput, settings: PlateSettings): string {
  ensureEngineInit(settings);
  return new ArrangeCharContext(buildInput(person)).solar.getLunar().toString();
}
