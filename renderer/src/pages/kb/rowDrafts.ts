import type { KbEntryInput, KbEntryRow } from '@vondrel/bridge';
import { useState } from 'react';
import { draftOf, keepDraft } from '../../lib/drafts';

/** The texts of a stored row that the user can edit. */
export interface RowTexts {
  title: string;
  tags: string;
  body: string;
  /** The remark on an entry. */
  note: string;
}

const keyOf = (id: string) => `kb:${id}`;
/** What the user has typed and not saved yet. */
const typedTexts = (id: string) => draftOf(keyOf(id)) as Partial<RowTexts> | undefined;

const storedTexts = ({ title, tags, body, note }: KbEntryRow): RowTexts => ({
  title: title ?? '',
  tags: tags ?? '',
  body: body ?? '',
  note: note ?? '',
});

export const hasDraft = ({ id }: KbEntryRow): boolean => typedTexts(id) !== undefined;

/** Call this after the row was deleted. */
export const forgetDraft = (id: string): void => keepDraft(keyOf(id), null);

/** Stores texts of a row. What the user types meanwhile stays a draft. */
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

/** The row's texts, including unsaved changes, and a function that changes them. */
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
