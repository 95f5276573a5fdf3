/*
 * Formats the user's notes as a marked block that tells the model to treat them as background, not
 * as fact.
 */
import type { NoteRefPayload } from '@vondrel/bridge';

/** Notes of the user on the charts in question; null when there are none. */
export function buildLocalNoteRefBlock(
  noteRefs: readonly NoteRefPayload[] | undefined,
): string | null {
  // Blank notes go first, then records left without notes, so the numbering below has no gaps.
  const kept = (noteRefs ?? [])
    .map(({ name, notes }) => ({
      name: name?.trim(),
      notes: (notes ?? []).filter(({ text }) => text?.trim()),
    }))
    .filter(({ notes }) => notes.length > 0);
  if (kept.length === 0) return null;
  const lines = kept.flatMap(({ name, notes }, place) => [
    `[${name || `档案${place + 1}`}] 共 ${notes.length} 条`,
    ...notes.map(({ time, text }, at) => {
      // A note without a time gets no extra space.
      const when = time?.trim();
      return ` ${at + 1}. ${when ? `${when} ` : ''}${text.trim()}`;
    }),
  ]);
  return [
    '=== 用户盘面批注（自述材料，仅作背景参考，不得作为权威事实断言；表述为"你之前记录过"）===',
    '<personal_record>',
    ...lines,
    '</personal_record>',
    '=== 用户盘面批注结束 ===',
    '',
  ].join('\n');
}
