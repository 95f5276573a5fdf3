import type { FloatSettingChange } from '@vondrel/bridge';
import type { SettingKey } from '../table';
import type { Settings } from '../types';
import { applyFontScale, applyMirroredFontScale, installWindowFontScale } from './fontScale';
import { applyMirroredSkin, applySkin } from './skin';
import { applyMirroredSoftMode, applySoftMode } from './softMode';
import { applyMirroredUiFont, applyUiFont } from './uiFont';

/** The appearance settings, each with the function that applies it to the page. */
const SHOWN_BY: Readonly<Record<string, (value: string | undefined) => void>> = {
  'app.fontFamily': applyUiFont,
  'app.fontScale': applyFontScale,
  'app.skin': applySkin,
  'app.softMode': applySoftMode,
};

const APPEARANCE_KEYS: readonly string[] = Object.keys(SHOWN_BY);

/** Settings that each window has for itself. */
const OWN_KEYS: readonly SettingKey[] = [
  'mingpan.type',
  'mingpan.rightDock',
  'mingpan.dock.panelWidth',
  'qimen.dock',
  'qimen.palace.tab',
  'liuyao.dock',
];

export const isOwnChoice = (key: string): boolean => OWN_KEYS.some((own) => own === key);

/**
 * Boards look alike and follow the same rules in every window. Settings of the AI are shared too.
 */
const isFloatSyncSettingKey = (key: string): boolean =>
  APPEARANCE_KEYS.includes(key) ||
  key === 'app.complex' ||
  key === 'study.hover.enabled' ||
  (/^(ai|mingpan|qimen)\./.test(key) && !isOwnChoice(key));

/** Applies one setting to this page. Returns false if windows do not share this setting. */
export function applySettingToDocument({ key, value }: FloatSettingChange): boolean {
  if (!isFloatSyncSettingKey(key)) return false;
  SHOWN_BY[key]?.(value);
  return true;
}

export function applyAppearance(settings: Settings): void {
  for (const key of APPEARANCE_KEYS) SHOWN_BY[key]?.(settings[key]);
}

/**
 * Applies the copies from the last start before the first frame, so that no other look flashes up.
 */
export function applyMirroredAppearance(): void {
  applyMirroredSkin();
  applyMirroredSoftMode();
  applyMirroredUiFont();
  applyMirroredFontScale();
  installWindowFontScale();
}

/** Reads a message from another window. Null unless it changes a setting that windows share. */
export function asFloatSettingChange(raw: unknown): FloatSettingChange | null {
  const { key, value } = (raw ?? {}) as Partial<Record<keyof FloatSettingChange, unknown>>;
  if (typeof key !== 'string' || typeof value !== 'string') return null;
  return isFloatSyncSettingKey(key) ? { key, value } : null;
}

/** Follows the changes that other windows make. */
export function installFloatSettingSync(
  take: (change: FloatSettingChange) => unknown = applySettingToDocument,
): () => void {
  return desk.window.onSettingChanged((raw) => {
    const change = asFloatSettingChange(raw);
    if (change) take(change);
  });
}
