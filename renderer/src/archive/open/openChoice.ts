import type { Shushu } from '../../app';
import type { Settings } from '../../settings/types';
import { paipanAllowsShushu } from '../../settings/paipanList';

/** The charts that open for a person: one of them, or both. */
export type ChartOpenChoice = Shushu | 'both';

export const OPEN_CHOICE_ORDER: readonly ChartOpenChoice[] = ['ziwei', 'char8', 'both'];
export const OPEN_CHOICE_LABELS: Readonly<Record<ChartOpenChoice, string>> = {
  ziwei: '紫微盘',
  char8: '八字盘',
  both: '紫微+八字',
};

export const OPEN_DEFAULT_SETTING_KEY = 'mingpan.openArchive.default';
/** Keys from before 1.0.0. They are read, but not written. */
const OPEN_LEGACY_SETTING_KEYS = ['mingpan.openArchive.ziwei', 'mingpan.openArchive.char8'];
const OPEN_DEFAULT_FALLBACK: ChartOpenChoice = 'ziwei';

const isChartOpenChoice = (value: unknown): value is ChartOpenChoice =>
  OPEN_CHOICE_ORDER.includes(value as ChartOpenChoice);

export const shushuListOf = (choice: ChartOpenChoice): readonly Shushu[] =>
  choice === 'both' ? ['ziwei', 'char8'] : [choice];

/** The choices that the navigation setting allows; at least one. */
export function choiceOptions(settings: Settings): ChartOpenChoice[] {
  const allows = (shushu: Shushu) => paipanAllowsShushu(settings['nav.paipanList'], shushu);
  return OPEN_CHOICE_ORDER.filter((choice) => shushuListOf(choice).every(allows));
}

export const normalizeChoice = (
  raw: unknown,
  options: readonly ChartOpenChoice[],
): ChartOpenChoice =>
  options.find((choice) => choice === raw) ?? options[0] ?? OPEN_DEFAULT_FALLBACK;

export function defaultOpenChoice(settings: Settings): ChartOpenChoice {
  const options = choiceOptions(settings);
  const stored = [OPEN_DEFAULT_SETTING_KEY, ...OPEN_LEGACY_SETTING_KEYS]
    .map((key) => settings[key])
    .find((value) => isChartOpenChoice(value) && options.includes(value));
  return normalizeChoice(stored ?? OPEN_DEFAULT_FALLBACK, options);
}

/** `forced` is the choice of the caller, which wins if it is allowed. */
export function effectiveOpenChoice(settings: Settings, forced?: ChartOpenChoice): ChartOpenChoice {
  return forced && choiceOptions(settings).includes(forced) ? forced : defaultOpenChoice(settings);
}
