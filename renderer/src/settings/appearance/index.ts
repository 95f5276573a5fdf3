import type { FloatSettingChange } from '@vondrel/bridge';
import type { Settings } from '../types';
import { applyFontScale, applyMirroredFontScale, installWindowFontScale } from './fontScale';
import { applyMirroredSkin, applySkin } from './skin';
import { applyMirroredSoftMode, applySoftMode } from './softMode';
import { applyMirroredUiFont, applyUiFont } from './uiFont';

/** The settings that every window follows, and how a page shows each of them. */
const SHOWN_BY: Readonly<Record<string, (value: string | undefined) => void>> = {
  'app.fontFamily': applyUiFont,
  'app.fontScale': applyFontScale,
  'app.skin': applySkin,
  'app.softMode': applySoftMode,
};

const FLOAT_SYNC_SETTING_KEYS: readonly string[] = Object.keys(SHOWN_BY);

const isFloatSyncSettingKey = (key: string): boolean => FLOAT_SYNC_SETTING_KEYS.includes(key);

/** Shows one setting on this page; answers whether the key is one of appearance. */
export function applySettingToDocument({ key, value }: FloatSettingChange): boolean {
  if (!isFloatSyncSettingKey(key)) return false;
  SHOWN_BY[key]?.(value);
  return true;
}

export function applyAppearance(settings: Settings): void {
  for (const key of FLOAT_SYNC_SETTING_KEYS) SHOWN_BY[key]?.(settings[key]);
}

/** Before the first frame, from the copies of the last start: no flash of another look. */
export function applyMirroredAppearance(): void {
  applyMirroredSkin();
  applyMirroredSoftMode();
  applyMirroredUiFont();
  applyMirroredFontScale();
  installWindowFontScale();
}

/** A change of appearance, when what came from another window is one. */
export function asFloatSettingChange(raw: unknown): FloatSettingChange | null {
  const { key, value } = (raw ?? {}) as Partial<Record<keyof FloatSettingChange, unknown>>;
  if (typeof key !== 'string' || typeof value !== 'string') return null;
  return isFloatSyncSettingKey(key) ? { key, value } : null;
}

/** Takes over the changes of appearance that other windows make. */
export function installFloatSettingSync(
  take: (change: FloatSettingChange) => unknown = applySettingToDocument,
): () => void {
  return desk.window.onSettingChanged((raw) => {
    const change = asFloatSettingChange(raw);
    if (change) take(change);
  });
}
