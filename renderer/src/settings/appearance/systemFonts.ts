import { normalizeFontFamily } from './uiFont';

interface FontFace {
  family: string;
}

export interface FontSummary {
  families: string[];
  totalFaces: number;
  elapsedMs: number;
}

type FontQuery = { queryLocalFonts?: () => Promise<FontFace[]> };

const isCjk = (text: string) => /[\u3400-\u9fff\uf900-\ufaff]/.test(text);

/** Each name once, the Chinese ones first. */
export function dedupeFontFamilies(fonts: readonly FontFace[]): string[] {
  const seen = new Map<string, string>();
  for (const font of fonts) {
    const family = normalizeFontFamily(font.family);
    const key = family.toLowerCase();
    if (family && !seen.has(key)) seen.set(key, family);
  }
  // Created only here, because the first collator of a page takes long and would delay the first
  // frame.
  const { compare } = new Intl.Collator('zh-CN', { numeric: true, sensitivity: 'base' });
  return [...seen.values()].sort((a, b) => Number(isCjk(b)) - Number(isCjk(a)) || compare(a, b));
}

function hasLocalFontAccess(): boolean {
  return typeof (globalThis as FontQuery).queryLocalFonts === 'function';
}

/** Listing the fonts is slow, so it runs once and all callers share the result. */
let summary: Promise<FontSummary> | undefined;

export function querySystemFontFamilies(): Promise<FontSummary> {
  summary ??= listFonts().catch((error: unknown) => {
    summary = undefined;
    throw error;
  });
  return summary;
}

async function listFonts(): Promise<FontSummary> {
  const start = performance.now();
  const answer: unknown = await (globalThis as FontQuery).queryLocalFonts?.();
  if (answer === undefined && !hasLocalFontAccess()) throw new Error('当前环境不支持读取系统字体');
  const faces = Array.isArray(answer) ? (answer as FontFace[]) : [];
  return {
    families: dedupeFontFamilies(faces),
    totalFaces: faces.length,
    elapsedMs: Math.round(performance.now() - start),
  };
}

export function warmUpSystemFonts(): void {
  if (hasLocalFontAccess()) querySystemFontFamilies().catch(() => {});
}
