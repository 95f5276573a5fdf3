import type { QimenPlateConfig, QimenTab } from './types';
import { warn } from './warn';

/** Characters of a question that a tab's title shows. */
export const QUESTION_MAX = 4;

export function pad2(n: number): string {
  return String(n).padStart(2, '0');
}

/**
 * Reads a local time. Undefined for a text in another form and for a moment that does not exist.
 */
export function parseAskTime(s: unknown): Date | undefined {
  if (typeof s !== 'string') return undefined;
  const parts = /^(\d{4})-(\d\d)-(\d\d)[ T](\d\d):(\d\d)(?::(\d\d))?$/.exec(s.trim());
  if (!parts) return undefined;
  const [year = 0, month = 0, day, hour, minute, second] = parts
    .slice(1)
    .map((part) => Number(part ?? 0));
  const date = new Date(year, month - 1, day, hour, minute, second);
  // `Date` moves a part beyond its range, or an hour that summer time skips, to another moment.
  return formatAskTime(date) === parts[0].slice(0, 16).replace('T', ' ') ? date : undefined;
}

export function formatAskTime(d: Date): string {
  return `${String(d.getFullYear()).padStart(4, '0')}-${monthToMinute(d)}`;
}

function monthToMinute(d: Date): string {
  return `${pad2(d.getMonth() + 1)}-${pad2(d.getDate())} ${pad2(d.getHours())}:${pad2(d.getMinutes())}`;
}

/** MM-DD HH:mm. */
export function askTimeStamp(askTime: string): string {
  const date = parseAskTime(askTime);
  return date ? monthToMinute(date) : askTime;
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

/** Older versions kept two fields here that nothing reads; they would make the tab look changed. */
export function stripLegacyFeiPanKeys<T>(feiPan: T): T {
  if (!isRecord(feiPan)) return feiPan;
  const { centerGong, hideCenterMen, ...kept } = feiPan;
  return centerGong === undefined && hideCenterMen === undefined ? feiPan : (kept as T);
}

export function normalizeQimenTab({ savedAskTime, ...t }: QimenTab): QimenTab {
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
