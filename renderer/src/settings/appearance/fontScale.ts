import { readLocal, writeLocal } from '../../lib/localCopy';

export const FONT_SCALE_LEVELS = [
  { value: '100', label: '标准', description: '当前观感' },
  { value: '115', label: '大', description: '略大' },
  { value: '130', label: '特大', description: '明显变大' },
  { value: '150', label: '超大', description: '最大' },
] as const;
const DEFAULT_FONT_SCALE = '100';
const SCALE_COPY = 'vdl.fontScale';

export function normalizeFontScale(raw: string | null | undefined): string {
  return FONT_SCALE_LEVELS.find(({ value }) => value === raw)?.value ?? DEFAULT_FONT_SCALE;
}

function fontScaleRatio(value: string): number {
  return Number(value) / 100;
}

export function applyFontScale(raw: string | undefined): string {
  const value = normalizeFontScale(raw);
  showFontScale(value);
  writeLocal(SCALE_COPY, value === DEFAULT_FONT_SCALE ? null : value);
  return value;
}

export function applyMirroredFontScale(): void {
  showFontScale(normalizeFontScale(readLocal(SCALE_COPY)));
}

function showFontScale(value: string): void {
  document.documentElement.style.setProperty('--fs-ui', String(fontScaleRatio(value)));
}

/** The height of the main window at its first start, and the part of it that a board gets. */
export const DEFAULT_WINDOW_H = 905;
export const BASE_CANVAS_H = 753;

/** Text grows with a window taller than the base, by a quarter at most; it never shrinks. */
export function windowFontScaleOf(innerHeight: number): number {
  const ratio = (innerHeight - (DEFAULT_WINDOW_H - BASE_CANVAS_H)) / BASE_CANVAS_H;
  if (!Number.isFinite(ratio)) return 1;
  return Math.min(1.25, Math.max(1, Math.round(ratio * 1000) / 1000));
}

export function installWindowFontScale(): () => void {
  const apply = () =>
    document.documentElement.style.setProperty(
      '--fs-win',
      String(windowFontScaleOf(window.innerHeight)),
    );
  apply();
  window.addEventListener('resize', apply);
  return () => window.removeEventListener('resize', apply);
}
