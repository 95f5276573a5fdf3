import type { KbEntryInput, KbEntryRow } from '@vondrel/bridge';
import { useState } from 'react';
import { draftOf, keepDraft, storeNewDraft } from '../../lib/drafts';
import { useStoredOnLeaving } from '../../ui/useStoredOnLeaving';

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

export const hasDraft = ({ id }: Pick<KbEntryRow, 'id'>): boolean =>
  Object.keys(typedTexts(id) ?? {}).length > 0;

/** The title that the user has typed and not saved yet. */
export const typedTitle = (id: string): string | undefined => typedTexts(id)?.title;

/** Without any text, the draft says that the row is removed if nothing is written into it. */
export const beginDraft = (id: string): void => keepDraft(keyOf(id), {});

/** Stores what the user has written into a new note. */
export const storeNewTexts = (id: string): Promise<void> => storeNewDraft(keyOf(id));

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
  isNew = false,
): void {
  const left = Object.entries(draft).filter(([name, text]) => isOpen(name as keyof RowTexts, text));
  keepDraft(keyOf(id), left.length > 0 || isNew ? Object.fromEntries(left) : null);
}

/**
 * The row's texts, including unsaved changes, and a function that changes them. A new text is stored
 * when the user leaves it. `onDraft` is called when the row gets unsaved changes or has none left.
 */
export function useRowTexts(
  row: KbEntryRow,
  onDraft: () => void,
): [RowTexts, (part: Partial<RowTexts>) => void] {
  const [, redraw] = useState({});
  useStoredOnLeaving(keyOf(row.id));
  const stored = storedTexts(row);
  const isNew = Object.values(stored).every((text) => !text);
  const change = (part: Partial<RowTexts>) => {
    const was = hasDraft(row);
    const typed = { ...typedTexts(row.id), ...part };
    keepOpen(row.id, (name, text) => text !== stored[name], typed, isNew);
    redraw({});
    if (hasDraft(row) !== was) onDraft();
  };
  return [{ ...stored, ...typedTexts(row.id) }, change];
}
