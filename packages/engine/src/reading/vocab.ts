/*
 * Looks up vocabulary entries by exact name and supplies fallback texts where a display line is
 * needed.
 */
import {
  mainStarInMingGong as starVocab,
  palaceBase as palaceVocab,
  type PalaceVocabEntry,
  type StarVocabEntry,
} from './tables';

export { palaceVocab, starVocab };

/**
 * Maps hold just the tables' own keys, so a name such as `toString` finds nothing.
 */
const starEntries = new Map(Object.entries(starVocab));
const palaceEntries = new Map(Object.entries(palaceVocab));

export function starVocabOf(name: string): StarVocabEntry | undefined {
  return starEntries.get(name);
}

/** By natal palace name, which is written without 宫 except for 命宫. */
export function palaceVocabOf(name: string): PalaceVocabEntry | undefined {
  return palaceEntries.get(name);
}

export function palaceSummary(name: string): string {
  return palaceVocabOf(name)?.summary ?? `${name}：暂无宫位词条。`;
}

/** Such as 阴土（己土） · 帝王星. */
export function starNatureLine(name: string): string {
  const entry = starVocabOf(name);
  // An empty part is filtered out first, so no separator is left dangling.
  return entry ? [entry.elementDetail, entry.nature].filter(Boolean).join(' · ') : '';
}
