/*
 * Picks the entries of one book that fit a question, within a limit of characters. Entries are
 * scored by known terms, by their own names and by the character pairs they share with the
 * question. The best are taken until the room is used up, then put back in book order. If nothing
 * scores, the caller gets a table of contents with the first entries, marked `fallback`, and can
 * try another question.
 */
import type { RawPackEntry } from '@vondrel/bridge';
import { pairFinder } from './characterPairs';
import { clip, renderEntry, titleOf } from './entryText';
import { ALL_TERMS } from './terms';

const RETRIEVAL_MIN_CHARS = 2000;
const RETRIEVAL_MAX_CHARS = 12_000;
const RETRIEVAL_FALLBACK_CHARS = 4000;
const RETRIEVAL_TOC_CHARS = 4000;
const LONG_NAME = 3;
const NAME_IN_QUESTION = 10;
const LEAST_PAIR_WEIGHT = 0.05;
const MATCHED_MAX = 12;
/** Two entries are separated by an empty line. */
const GAP = 2;

export interface RetrievalResult {
  text: string;
  /** How many entries `text` contains; `total` counts those of the whole book. */
  hitCount: number;
  total: number;
  /** Words of the question that led to these entries. */
  matched: string[];
  /** Nothing matched: the text is a table of contents with the first entries. */
  fallback?: true;
}

/**
 * Keeps the limit between 2000 and 12,000: 1000 becomes 2000, and 20,000 becomes 12,000.
 */
export const retrievalBudget = (maxChars: number): number =>
  Math.max(RETRIEVAL_MIN_CHARS, Math.min(RETRIEVAL_MAX_CHARS, maxChars));

interface Scored {
  place: number;
  text: string;
  score: number;
  matched: string[];
}

/** The entries that match the question best, in the order of the book. */
export function selectRelevantEntries(
  entries: readonly RawPackEntry[],
  question: string,
  maxChars: number,
): RetrievalResult {
  const texts = entries.map(renderEntry);
  const total = entries.length;
  const budget = retrievalBudget(maxChars);
  const hits = scoreEntries(entries, texts, question ?? '')
    .filter(({ score }) => score > 0)
    .sort((a, b) => b.score - a.score);
  if (hits.length === 0) return { ...tableOfContents(entries, texts, budget), total };

  let room = budget;
  // Finds the first hit that no longer fits. With a budget of 2000 and texts of 1500 and 600, room
  // falls to 498 and then to -104, so one is taken. The best hit is kept even if it alone is too
  // long.
  const end = hits.findIndex(({ text }, rank) => {
    room -= text.length + GAP;
    return rank > 0 && room < 0;
  });
  const taken = (end < 0 ? hits : hits.slice(0, end)).sort((a, b) => a.place - b.place);
  return {
    text: taken.map(({ text }) => text).join('\n\n'),
    hitCount: taken.length,
    total,
    matched: [...new Set(hits.flatMap(({ matched }) => matched))].slice(0, MATCHED_MAX),
  };
}

function scoreEntries(
  entries: readonly RawPackEntry[],
  texts: readonly string[],
  question: string,
): Scored[] {
  const terms = ALL_TERMS.filter(([term]) => question.includes(term));
  const pairs = pairFinder(question);
  // Each list holds a pair once, so `pairWeights` counts entries, not occurrences.
  const pairsOf = texts.map(pairs.find);
  const weights = pairWeights(pairsOf, pairs.count);

  return entries.map((entry, place) => {
    const text = texts[place]!;
    const title = titleOf(entry);
    const names = namesOf(entry);
    const matched: string[] = [];
    let score = 0;
    for (const [term, weight] of terms) {
      let factor = 0;
      // Only the strongest place counts: a term in the names isn't counted again for title or
      // text.
      if (names.some((name) => name.includes(term))) factor = 3;
      else if (title.includes(term)) factor = 2;
      else if (text.includes(term)) factor = 1;
      score += factor * weight;
      if (factor > 0) matched.push(term);
    }
    for (const name of names) {
      if (name.length < LONG_NAME || !question.includes(name)) continue;
      score += NAME_IN_QUESTION;
      matched.push(name);
    }
    const inTitle = new Set(pairs.find(title));
    // The text includes the title, so a title pair is already in this list and is doubled here.
    // Pairs add no words to `matched`, which may stay empty for a hit.
    for (const pair of pairsOf[place]!) score += weights[pair]! * (inTitle.has(pair) ? 2 : 1);
    return { place, text, score, matched };
  });
}

/** A pair weighs more if fewer entries contain it. */
function pairWeights(pairsOf: readonly number[][], count: number): number[] {
  const frequencies = Array.from({ length: count }, () => 0);
  for (const pairs of pairsOf) for (const pair of pairs) frequencies[pair]!++;
  // Of two entries, a pair in one weighs ln 2 ≈ 0.69. A pair in both would weigh 0, so the minimum
  // lets it still make a hit.
  return frequencies.map((frequency) =>
    frequency === 0 ? 0 : Math.max(LEAST_PAIR_WEIGHT, Math.log(pairsOf.length / frequency)),
  );
}

function namesOf(entry: RawPackEntry): string[] {
  const { palaceNames, starNames, patternNames, sihua, tags } = entry;
  // Fields that aren't arrays are passed over.
  return [palaceNames, starNames, patternNames, sihua, tags]
    .flatMap((names) => (Array.isArray(names) ? names : []))
    .map(String);
}

function tableOfContents(
  entries: readonly RawPackEntry[],
  texts: readonly string[],
  budget: number,
): Omit<RetrievalResult, 'total'> {
  const titles = [...new Set(entries.map(titleOf))].filter(Boolean);
  const contents = clip(`【目录】\n${titles.join(' / ')}`, RETRIEVAL_TOC_CHARS);
  // The table of contents has its own limit and doesn't reduce this room.
  let room = Math.min(budget, RETRIEVAL_FALLBACK_CHARS);
  const end = texts.findIndex((text) => (room -= text.length + GAP) < 0);
  // Unlike a search hit, a first entry that is too long is left out, and `hitCount` is then 0.
  const taken = end < 0 ? texts : texts.slice(0, end);
  return {
    text: `${contents}\n\n【开头条目】\n${taken.join('\n\n')}`,
    hitCount: taken.length,
    matched: [],
    fallback: true,
  };
}
