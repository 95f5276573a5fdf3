import type { Hua } from '../types';

export const HUA_KEYS: readonly Hua[] = ['lu', 'quan', 'ke', 'ji'];

export const HUA_TEXT: Readonly<Record<Hua, string>> = { lu: '禄', quan: '权', ke: '科', ji: '忌' };
export const HUA_LETTER: Readonly<Record<Hua, string>> = { lu: 'A', quan: 'B', ke: 'C', ji: 'D' };

/** Transformation cells and flying-palace lines. */
export const HUA_COLOR: Readonly<Record<Hua, string>> = {
  lu: 'var(--sihua-cell-lu)',
  quan: 'var(--sihua-cell-quan)',
  ke: 'var(--sihua-cell-ke)',
  ji: 'var(--sihua-cell-ji)',
};

/** Self-transformation lines, brighter than the cells on dark skins. */
export const ZIHUA_LINE_COLOR: Readonly<Record<Hua, string>> = {
  lu: 'var(--zihua-line-lu)',
  quan: 'var(--zihua-line-quan)',
  ke: 'var(--zihua-line-ke)',
  ji: 'var(--zihua-line-ji)',
};

/** The colour of all self-transformations if the user has chosen one colour for them. */
export const RED = '#e53935';
