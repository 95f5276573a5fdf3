import { CHART_SETTINGS } from '@vondrel/engine';
import type { PlateSettings, Settings } from '../settings/types';

interface Option {
  key: string;
  changes: string;
  older?: string;
}
const OPTIONS: readonly Option[] = Object.values(CHART_SETTINGS);

const keysOf = (options: readonly Option[]): string[] => [
  ...new Set(options.flatMap(({ key, older }) => (older ? [key, older] : [key]))),
];
export const PLATE_SETTING_KEYS = keysOf(OPTIONS);
/** The rules by which a chart is arranged. */
const RULE_KEYS = keysOf(OPTIONS.filter(({ changes }) => changes !== 'view'));

const sigOf = (settings: PlateSettings, keys: readonly string[]): string =>
  keys.map((key) => `${key}=${(settings as Settings)[key] ?? ''}`).join('&');

/**
 * A signature of all plate settings. Maps with the same one configure the engine in the same way.
 */
export const plateSettingsSig = (settings: PlateSettings): string =>
  sigOf(settings, PLATE_SETTING_KEYS);

/**
 * A signature without the settings that only change what is shown. Maps with the same one arrange
 * every chart alike.
 */
export const arrangementSig = (settings: PlateSettings): string => sigOf(settings, RULE_KEYS);

/** The settings without those that only change what is shown. */
export const arrangementRules = (settings: PlateSettings): PlateSettings =>
  Object.fromEntries(RULE_KEYS.map((key) => [key, (settings as Settings)[key]]));

let kept = { sig: '', settings: {} as PlateSettings };

/** Returns the same object until a plate setting changes. */
export function keptPlateSettings(settings: Settings): PlateSettings {
  const sig = plateSettingsSig(settings);
  if (sig !== kept.sig) {
    const known = PLATE_SETTING_KEYS.filter((key) => settings[key] !== undefined);
    kept = { sig, settings: Object.fromEntries(known.map((key) => [key, settings[key]])) };
  }
  return kept.settings;
}
