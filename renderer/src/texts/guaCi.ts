/**
 * The classic's texts of the sixty-four hexagrams, in its own order. Loaded only when a reader
 * asks for them: `await import('…/texts/guaCi')`.
 */
import records from './guaCi.json';

export interface GuaCiRecord {
  /** 1 to 64. */
  index: number;
  /** As the six-line chart names the hexagram. */
  name: string;
  title: string;
  /** The judgement with 彖曰 and 象曰, then each line's statement with its 象曰, bottom first. */
  lines: string[];
  /** The text had gaps and was completed from another edition. */
  patched?: boolean;
}

export const GUA_CI: readonly GuaCiRecord[] = records;

export const ZHOUYI_ORDER: readonly string[] = GUA_CI.map((record) => record.name);

export function guaCiByName(name: string): GuaCiRecord | undefined {
  return GUA_CI.find((record) => record.name === name);
}
