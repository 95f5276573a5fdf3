import type { FloatSettingChange } from '@vondrel/bridge';
import type { SettingKey } from '../table';
import type { Settings } from '../types';
import { applyFontScale, applyMirroredFontScale, installWindowFontScale } from './fontScale';
import { applyMirroredSkin, applySkin } from './skin';
import { applyMirroredSoftMode, applySoftMode } from './softMode';
import { applyMirroredUiFont, applyUiFont } from './uiFont';

/** The settings of appearance, and how a page shows each of them. */
const SHOWN_BY: Readonly<Record<string, (value: string | undefined) => void>> = {
  'app.fontFamily': applyUiFont,
  'app.fontScale': applyFontScale,
  'app.skin': applySkin,
  'app.softMode': applySoftMode,
};

const APPEARANCE_KEYS: readonly string[] = Object.keys(SHOWN_BY);

/** What each window chooses for itself. */
const OWN_KEYS: readonly SettingKey[] = [
  'mingpan.type',
  'mingpan.rightDock',
  'mingpan.dock.panelWidth',
  'qimen.dock',
  'qimen.palace.tab',
  'liuyao.dock',
];

export const isOwnChoice = (key: string): boolean => OWN_KEYS.some((own) => own === key);

/** Boards look alike in every window, and follow the same rules; so do questions to the AI. */
const isFloatSyncSettingKey = (key: string): boolean =>
  APPEARANCE_KEYS.includes(key) ||
  key === 'app.complex' ||
  key === 'study.hover.enabled' ||
  (/^(ai|mingpan|qimen)\./.test(key) && !isOwnChoice(key));

/** Shows one setting on this page; answers whether other windows follow it. */
export function applySettingToDocument({ key, value }: FloatSettingChange): boolean {
  if (!isFloatSyncSettingKey(key)) return false;
  SHOWN_BY[key]?.(value);
  return true;
}

export function applyAppearance(settings: Settings): void {
  for (const key of APPEARANCE_KEYS) SHOWN_BY[key]?.(settings[key]);
}

/** Before the first frame, from the copies of the last start: no flash of another look. */
export function applyMirroredAppearance(): void {
  applyMirroredSkin();
  applyMirroredSoftMode();
  applyMirroredUiFont();
  applyMirroredFontScale();
  installWindowFontScale();
}

/** A change that this window follows, when what came from another one is such. */
export function asFloatSettingChange(raw: unknown): FloatSettingChange | null {
  const { key, value } = (raw ?? {}) as Partial<Record<keyof FloatSettingChange, unknown>>;
  if (typeof key !== 'string' || typeof value !== 'string') return null;
  return isFloatSyncSettingKey(key) ? { key, value } : null;
}

/** Takes over the changes that other windows make. */
export function installFloatSettingSync(
  take: (change: FloatSettingChange) => unknown = applySettingToDocument,
): () => void {
  return desk.window.onSettingChanged((raw) => {
    const change = asFloatSettingChange(raw);
    if (change) take(change);
  });
}
