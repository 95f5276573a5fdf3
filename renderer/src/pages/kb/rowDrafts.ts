import type { KbEntryInput, KbEntryRow } from '@vondrel/bridge';
import { useState } from 'react';
import { draftOf, keepDraft } from '../../lib/drafts';

/** What the user can write in a stored row. */
export interface RowTexts {
  title: string;
  tags: string;
  body: string;
  /** The remark on an entry. */
  note: string;
}

const keyOf = (id: string) => `kb:${id}`;
/** Typed and not saved. */
const typedTexts = (id: string) => draftOf(keyOf(id)) as Partial<RowTexts> | undefined;

const storedTexts = ({ title, tags, body, note }: KbEntryRow): RowTexts => ({
  title: title ?? '',
  tags: tags ?? '',
  body: body ?? '',
  note: note ?? '',
});

export const hasDraft = ({ id }: KbEntryRow): boolean => typedTexts(id) !== undefined;

/** The row is gone. */
export const forgetDraft = (id: string): void => keepDraft(keyOf(id), null);

/** Stores texts of a row. What is typed meanwhile stays a draft. */
export async function storeTexts(row: KbEntryInput): Promise<void> {
  const typed = typedTexts(row.id);
  await desk.kb.saveEntry(row);
  keepOpen(row.id, (name, text) => !(name in row) || text !== typed?.[name]);
}

function keepOpen(
  id: string,
  isOpen: (name: keyof RowTexts, text: string) => boolean,
  draft = typedTexts(id) ?? {},
): void {
  const left = Object.entries(draft).filter(([name, text]) => isOpen(name as keyof RowTexts, text));
  keepDraft(keyOf(id), left.length > 0 ? Object.fromEntries(left) : null);
}

/** The row's texts as they are being written, and how to change them. */
export function useRowTexts(row: KbEntryRow): [RowTexts, (part: Partial<RowTexts>) => void] {
  const [, redraw] = useState({});
  const stored = storedTexts(row);
  const change = (part: Partial<RowTexts>) => {
    const typed = { ...typedTexts(row.id), ...part };
    keepOpen(row.id, (name, text) => text !== stored[name], typed);
    redraw({});
  };
  return [{ ...stored, ...typedTexts(row.id) }, change];
}
