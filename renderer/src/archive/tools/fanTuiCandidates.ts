/*
 * Finds the lunar births that fit the stars and the 命宫 a user has entered. `inferBirths` refuses
 * incomplete conditions, feeds the others to a processor of the engine and converts what it lists.
 * A failure of the engine becomes an error text in the result, so callers check `ok` instead of
 * catching. The candidates can then be described or turned into a person.
 */
import { CAL_YEAR_ERROR, FanTuiProcessor, type InputInfo } from '@vondrel/engine';
import { errMsg } from '@vondrel/bridge';
import { shichenOf } from '../../birth/birthLabels';
import type { PersonInput } from '../../birth/types';
import { ensureEngineInit } from '../../charts/engineConfig';
import type { Settings } from '../../settings/types';
import type { FanTuiConditions } from './fanTuiConditions';

/** A matching birth in the lunar calendar; never in a leap month. */
export type FanTuiCandidate = Pick<InputInfo, 'year' | 'month' | 'day' | 'hour' | 'minute'>;

export type FanTuiResult =
  | { ok: true; candidates: FanTuiCandidate[] }
  | { ok: false; error: string };

/**
 * The order here is the order of the labels in the message. 红鸾 and 年支 are missing because either
 * of them suffices, and `santai` because it may stay empty.
 */
const REQUIRED = [
  ['lu', '化禄'],
  ['quan', '化权'],
  ['ke', '化科'],
  ['ji', '化忌'],
  ['ziwei', '紫微'],
  ['zuofu', '左辅'],
  ['wenqu', '文曲'],
  ['mingGan', '命宫天干'],
  ['mingZhi', '命宫地支'],
] as const;

/** `settings` are those of the 四化 from which the user has chosen. */
export function inferBirths(conditions: FanTuiConditions, settings: Settings): FanTuiResult {
  const { lu, quan, ke, ji, ziwei, zuofu, wenqu, hongluan, santai, nianzhi } = conditions;
  if (!hongluan && !nianzhi) return { ok: false, error: '红鸾与年支至少填写一个' };
  const missing = REQUIRED.filter(([field]) => !conditions[field]).map(([, label]) => label);
  if (missing.length > 0) return { ok: false, error: `还需填写：${missing.join('、')}` };
  try {
    // This comes before the processor, so that the search uses the 四化 table of these settings and
    // not one from an earlier call.
    ensureEngineInit(settings);
    const processor = new FanTuiProcessor();
    processor.initShengNian(lu, quan, ke, ji);
    processor.initXing(ziwei, zuofu, wenqu, hongluan, santai, nianzhi);
    processor.initMing(conditions.mingGan, conditions.mingZhi, conditions.gender);
    processor.initTimeRange(conditions.timeRange);
    return { ok: true, candidates: processor.genInputInfoList().map(candidateOf) };
  } catch (failure) {
    // Only the error about the year stem is reworded for the user; other messages pass through as
    // they are.
    const error = errMsg(failure);
    return {
      ok: false,
      error: error === CAL_YEAR_ERROR ? '没有哪个年干同时有这四化，请核对生年四化' : error,
    };
  }
}

/**
 * Uses 0 o'clock for the 子 hour. At 23 o'clock, most charts count the next day, and would not have
 * the stars that the user entered.
 */
const candidateOf = ({ year, month, day, hour, minute }: InputInfo): FanTuiCandidate => ({
  year,
  month,
  day,
  hour: hour === 23 ? 0 : hour,
  minute,
});

export function describeCandidate({ year, month, day, hour }: FanTuiCandidate): string {
  // A negative year means that no year matched, while month, day and hour still hold.
  const yearText = year < 0 ? '（未匹配到年份）' : `${year}年`;
  return `农历 ${yearText}${month}月${day}日 ${shichenOf(hour)}时（${hour} 时）`;
}

export const fanTuiCandidateToPerson = (
  { year, month, day, hour, minute }: FanTuiCandidate,
  gender: PersonInput['gender'],
  name: string,
): PersonInput => ({
  name,
  gender,
  year,
  month,
  day,
  hour,
  minute,
  dateType: 'lunar',
  isLeap: false,
});
