/*
 * Computes edited copies of a 旺衰 configuration for the settings card. The functions neither store
 * nor normalize, which is left to the caller, and they do not write to the config they are given.
 */
import {
  isCustomWangShuai,
  monthWuxingMap,
  presetMapOf,
  REL_KEYS,
  type WangShuaiConfig,
  type WangShuaiPreset,
  type WangShuaiRelation,
} from '@vondrel/qimen';

export type Subject = 'star' | 'door' | 'gan';

/** 联动: doors follow the stars, heaven stems follow the doors. */
export interface Links {
  door: boolean;
  gan: boolean;
}

export const NO_LINKS: Links = { door: false, gan: false };

/** The words that the user can choose in a cell. */
export function wordsOf({ stateOrder, bySubject }: WangShuaiConfig): string[] {
  const { star, door, gan } = bySubject;
  // Words found only in cells come after the ordered ones, since a Set keeps the first place of
  // each: the order 旺, 相 with cells 相, 死 gives 旺, 相, 死.
  const used = [star, door, gan].flatMap((map) => REL_KEYS.map((key) => map[key]));
  return [...new Set([...stateOrder, ...used])];
}

/**
 * Only the stars have a map that depends on the preset; doors and stems get the month map under
 * each of them.
 */
const presetOf = (preset: WangShuaiPreset, subject: Subject) =>
  subject === 'star' ? presetMapOf(preset) : monthWuxingMap();

/**
 * 'custom' changes just the name and keeps the present words as a starting point. Another preset
 * replaces all three rows but leaves the word order and the palace option alone.
 */
export function withPreset(config: WangShuaiConfig, preset: WangShuaiPreset): WangShuaiConfig {
  if (preset === 'custom') return { ...config, preset };
  const star = presetOf(preset, 'star');
  return { ...config, preset, bySubject: { star, door: monthWuxingMap(), gan: monthWuxingMap() } };
}

/** Changes one cell, and the cells that are linked to it. */
export function withWord(
  config: WangShuaiConfig,
  subject: Subject,
  relation: WangShuaiRelation,
  word: string,
  links: Links,
): WangShuaiConfig {
  const toDoor = subject === 'door' || (subject === 'star' && links.door);
  const toGan = subject === 'gan' || (toDoor && links.gan);
  const reached = { star: subject === 'star', door: toDoor, gan: toGan };
  // This copy is shallow, so the loop replaces a reached row with a new object. Writing into the
  // row would change the caller's config too.
  const bySubject = { ...config.bySubject };
  for (const key of ['star', 'door', 'gan'] as const)
    if (reached[key]) bySubject[key] = { ...bySubject[key], [relation]: word };
  return { ...config, preset: 'custom', bySubject };
}

/**
 * Expects a config with a named preset; the card disables the button under 'custom'. The preset's
 * name stays as it was.
 */
export function withPresetRow(config: WangShuaiConfig, subject: Subject): WangShuaiConfig {
  const row = presetOf(config.preset, subject);
  return { ...config, bySubject: { ...config.bySubject, [subject]: row } };
}

/** Copies the row that `subject` is linked to. */
export function withLinkedRow(config: WangShuaiConfig, subject: keyof Links): WangShuaiConfig {
  // Doors copy the stars, stems copy the doors.
  const source = config.bySubject[subject === 'door' ? 'star' : 'door'];
  const linked = { ...config, bySubject: { ...config.bySubject, [subject]: { ...source } } };
  // A copy may change nothing, as when the stems already equal the doors, and then the preset
  // keeps its name.
  return isCustomWangShuai(linked) ? { ...linked, preset: 'custom' } : linked;
}

/** Moves a word one place in the order. */
export function withMovedWord(config: WangShuaiConfig, from: number, to: number): WangShuaiConfig {
  const word = config.stateOrder[from];
  // A position outside the list gives back the same config.
  if (word === undefined || to < 0 || to >= config.stateOrder.length) return config;
  // `to` counts in the list after the removal: moving 0 to 1 in a, b, c leaves b, c and then gives
  // b, a, c.
  return { ...config, stateOrder: config.stateOrder.toSpliced(from, 1).toSpliced(to, 0, word) };
}
