import type { RawPackEntry } from '@vondrel/bridge';
import { headOf } from '../../lib/cutText';

const MOST = 60_000;

/** Joins the entries of a pack to one text that is sent with a question. */
export function packText(entries: readonly RawPackEntry[]): string {
  const blocks = entries.map(({ section, title, originalText, vernacularText }) =>
    [`【${section || title || '词条'}】`, originalText, vernacularText].filter(Boolean).join('\n'),
  );
  return headOf(blocks.join('\n\n'), MOST);
}
