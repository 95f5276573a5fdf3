import { Solar } from '@vondrel/engine';
import { solarToMinuteString } from './time';
import type { QimenPlateConfig, QimenTab } from './types';
import { warn } from './warn';

/** Characters of a question that a tab's title shows. */
export const QUESTION_MAX = 4;

export function pad2(n: number): string {
  return String(n).padStart(2, '0');
}

/**
 * Undefined for a text in another form and for a moment that does not exist. It is no `Date`, which
 * lacks the hours that summer time has skipped here.
 */
export function parseAskTime(s: unknown): Solar | undefined {
  if (typeof s !== 'string') return undefined;
  const parts = /^(\d{4})-(\d\d)-(\d\d)[ T](\d\d):(\d\d)(?::(\d\d))?$/.exec(s.trim());
  if (!parts) return undefined;
  const [year = 0, month = 0, day = 0, hour, minute, second] = parts
    .slice(1)
    .map((part) => Number(part ?? 0));
  // The calendar takes any day up to 31.
  if (day > new Date(year, month, 0).getDate()) return undefined;
  try {
    return new Solar(year, month, day, hour, minute, second);
  } catch {
    return undefined;
  }
}

/** YYYY-MM-DD HH:mm. */
export const formatAskTime = (moment: Date | Solar): string =>
  solarToMinuteString(moment instanceof Date ? Solar.fromDate(new Date(moment)) : moment);

/** MM-DD HH:mm. */
export function askTimeStamp(askTime: string): string {
  const moment = parseAskTime(askTime);
  return moment ? formatAskTime(moment).slice('2024-'.length) : askTime;
}

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');

export function clipQuestion(question: unknown): string {
  const text = textOf(question).trim();
  const letters = Array.from(text);
  return letters.length > QUESTION_MAX ? `${letters.slice(0, QUESTION_MAX).join('')}…` : text;
}

/** Shortens 阳遁一局 上元 to 阳遁一局. */
export function shortJuLabel(juLabel: unknown): string {
  return textOf(juLabel).trim().split(/\s+/)[0] || '未知局';
}

export function qimenTabName(input: {
  juLabel: unknown;
  question: unknown;
  askTime: string;
}): string {
  const ju = shortJuLabel(input.juLabel);
  const question = clipQuestion(input.question);
  return question ? `奇门 · ${question} · ${ju}` : `奇门 · ${ju} · ${askTimeStamp(input.askTime)}`;
}

export function qimenTabTooltip(tab: Pick<QimenTab, 'question' | 'askTime'>): string {
  const question = tab.question ? `所问之事：${tab.question}` : '（未填所问之事）';
  return `${question}\u3000起局：${tab.askTime}`;
}

export function newQimenTabId(): string {
  const random = Array.from({ length: 5 }, () => Math.floor(Math.random() * 36).toString(36));
  return `q-${Date.now().toString(36)}-${random.join('')}`;
}

const isRecord = (value: unknown): value is Readonly<Record<string, unknown>> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Whether a stored value can be a tab. `normalizeQimenTab` fills in what else is missing. */
export function isValidQimenTab(v: unknown): v is QimenTab {
  return (
    isRecord(v) &&
    textOf(v['id']) !== '' &&
    textOf(v['name']) !== '' &&
    parseAskTime(v['askTime']) !== undefined &&
    isRecord(v['config'])
  );
}

/** Before 1.0.0 there were two more fields, which would make the tab look changed. */
export function stripLegacyFeiPanKeys<T>(feiPan: T): T {
  if (!isRecord(feiPan)) return feiPan;
  const { centerGong, hideCenterMen, ...kept } = feiPan;
  return centerGong === undefined && hideCenterMen === undefined ? feiPan : (kept as T);
}

export function normalizeQimenTab(tab: QimenTab): QimenTab {
  const { savedAskTime, savedConfig, noteConfig, noteConfigs, ...t } = tab;
  const config: QimenPlateConfig = {
    ...t.config,
    ziShi: t.config.ziShi === 'currentDay' ? 'currentDay' : 'nextDay',
  };
  if (isRecord(config.feiPan)) config.feiPan = stripLegacyFeiPanKeys(config.feiPan);
  return {
    ...t,
    question: textOf(t.question),
    category: textOf(t.category),
    plateKind: 'zhuanpan',
    baseAskTime: parseAskTime(t.baseAskTime) ? t.baseAskTime.trim() : t.askTime,
    ...(parseAskTime(savedAskTime) && { savedAskTime }),
    ...(isRecord(savedConfig) && { savedConfig }),
    ...(isRecord(noteConfig) && { noteConfig }),
    ...(isRecord(noteConfigs) && { noteConfigs }),
    config,
  };
}

/** The valid tabs of a stored or received list. Invalid ones are dropped, each with a warning. */
export function sanitizeQimenTabs(raw: unknown): QimenTab[] {
  if (!Array.isArray(raw)) return [];
  return raw.flatMap((tab: unknown) => {
    if (isValidQimenTab(tab)) return [normalizeQimenTab(tab)];
    const id = isRecord(tab) ? tab['id'] : undefined;
    warn('[qimen] 丢弃一个非法奇门页签（id=%s）：askTime/name/config 缺失或不合法', id);
    return [];
  });
}

export function resolveActiveQimenTabId(tabs: readonly QimenTab[], id: unknown): string {
  return (tabs.find((tab) => tab.id === id) ?? tabs[0])?.id ?? '';
}
