/*
 * Turns a chosen font family into the CSS variable --font-cn on the root element, with the default
 * fonts behind it as fallbacks. The bare name, without quotes, is what gets mirrored locally, and
 * the stack is built anew each time it is shown.
 */
import { readLocal, writeLocal } from '../../lib/localCopy';

export const DEFAULT_FONT_STACK = '"PingFang SC", "Noto Sans SC", "Microsoft YaHei", sans-serif';
const FONT_COPY = 'vdl.uiFontFamily';

export function normalizeFontFamily(raw: string | null | undefined): string {
  let family = (raw ?? '').trim();
  // Strips nested pairs too: "'Arial'" becomes Arial. A lone quote is kept, as the length check
  // fails.
  while (family.length >= 2 && /^["']$/.test(family[0]!) && family.at(-1) === family[0]) {
    family = family.slice(1, -1).trim();
  }
  return family;
}

function splitFontStack(stack: string): string[] {
  return stack
    .split(',')
    .map((entry) => entry.trim())
    .filter(Boolean);
}

export function buildFontStack(family: string, fallbackStack = DEFAULT_FONT_STACK): string {
  const chosen = normalizeFontFamily(family);
  if (!chosen) return fallbackStack;
  const entries = splitFontStack(fallbackStack);
  // A family already in the stack moves to the front in the stack's own spelling: 'noto sans sc'
  // gives "Noto Sans SC", "PingFang SC", "Microsoft YaHei", sans-serif. This also keeps sans-serif
  // unquoted; in quotes it would name a font instead of the generic family.
  const known = entries.find(
    (entry) => normalizeFontFamily(entry).toLowerCase() === chosen.toLowerCase(),
  );
  const others = entries.filter((entry) => entry !== known);
  return [known ?? quoteFontFamily(chosen), ...others].join(', ');
}

/** One entry of a CSS font list; control characters would end the quoted text. */
function quoteFontFamily(family: string): string {
  return `"${family.replace(/\p{Cc}/gu, ' ').replace(/["\\]/g, '\\$&')}"`;
}

export function applyUiFont(raw: string | undefined): string {
  const family = normalizeFontFamily(raw);
  showUiFont(family);
  writeLocal(FONT_COPY, family || null);
  return family;
}

export function readMirroredUiFont(): string {
  return normalizeFontFamily(readLocal(FONT_COPY));
}

export function applyMirroredUiFont(): void {
  showUiFont(readMirroredUiFont());
}

/**
 * An empty family removes the inline variable, so that a value from the style sheets applies
 * again.
 */
function showUiFont(family: string): void {
  const { style } = document.documentElement;
  if (family) style.setProperty('--font-cn', buildFontStack(family));
  else style.removeProperty('--font-cn');
}
