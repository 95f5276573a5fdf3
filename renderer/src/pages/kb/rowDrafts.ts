import type { KbEntryRow } from '@vondrel/bridge';
import { useState } from 'react';

/** What the user can write in a stored row. */
export interface RowTexts {
  title: string;
  tags: string;
  body: string;
  /** The remark on an entry. */
  note: string;
}

/** Typed and not saved; it waits for its row as long as the window is open. */
const drafts = new Map<string, Partial<RowTexts>>();

const storedTexts = ({ title, tags, body, note }: KbEntryRow): RowTexts => ({
  title: title ?? '',
  tags: tags ?? '',
  body: body ?? '',
  note: note ?? '',
});

export const hasDraft = ({ id }: KbEntryRow): boolean => drafts.has(id);

/** These texts are stored now; without names the row itself is gone. */
export function forgetDraft(id: string, names?: readonly string[]): void {
  const left = Object.entries(drafts.get(id) ?? {}).filter(
    ([name]) => !(names?.includes(name) ?? true),
  );
  if (left.length > 0) drafts.set(id, Object.fromEntries(left));
  else drafts.delete(id);
}

/** The row's texts as they are being written, and how to change them. */
export function useRowTexts(row: KbEntryRow): [RowTexts, (part: Partial<RowTexts>) => void] {
  const [, redraw] = useState({});
  const stored = storedTexts(row);
  const change = (part: Partial<RowTexts>) => {
    const typed = Object.entries({ ...drafts.get(row.id), ...part });
    const changed = typed.filter(([name, text]) => text !== stored[name as keyof RowTexts]);
    if (changed.length > 0) drafts.set(row.id, Object.fromEntries(changed));
    else drafts.delete(row.id);
    redraw({});
  };
  return [{ ...stored, ...drafts.get(row.id) }, change];
}
