import { useEffect, useState } from 'react';
import { createStore, type Store } from '../../app/store';
import { draftOf, keepDraft, onDraftTyped, prependDraft } from '../../lib/drafts';
import type { StoredChat } from '../conversation/openChat';

/**
 * The question that is being typed. It is a store and not React state, so that typing renders only
 * the text field.
 */
export type Draft = Store<{ text: string }>;

export const keptQuestion = (key: string): string => (draftOf(key) as string | undefined) ?? '';

/**
 * Empties the field for a question that is being sent. Until the returned function is called, the
 * question stays a draft, in case the page is reloaded before.
 */
export function takeQuestion(draft: Draft, key: string): () => void {
  const { text } = draft.get();
  draft.set({ text: '' });
  const next = draftOf(key);
  keepDraft(key, text);
  return () => {
    if (draftOf(key) === text) keepDraft(key, next);
  };
}

/** The key of a question that was half-written in this chat when another one was shown. */
export const asideKey = ({ id, createTime }: StoredChat) => `question in ${id} ${createTime}`;

/** Empties the field and keeps its text under this key. */
export function putAside(draft: Draft, key: string): void {
  const { text } = draft.get();
  draft.set({ text: '' });
  // Now it may hold an earlier question, which had made room for one from another page.
  for (const typed of [draft.get().text, text]) if (typed) prependDraft(key, typed);
  draft.set({ text: '' });
}

export function bringBack(draft: Draft, key: string): void {
  const text = keptQuestion(key);
  if (!text) return;
  draft.set({ text });
  keepDraft(key, null);
}

/**
 * Keeps an unsent question while the user visits other pages. A question from another page replaces
 * it only until that one is sent.
 */
export function useKeptDraft(key: string, handedOver?: string): Draft {
  const [draft] = useState(() =>
    createStore({ text: handedOver ?? keptQuestion(key) }, (next) => next),
  );
  useEffect(() => {
    let waiting = handedOver === undefined ? '' : keptQuestion(key);
    return draft.subscribe(() => {
      const { text } = draft.get();
      if (text === '' && waiting) return draft.set({ text: waiting });
      if (text === waiting) waiting = '';
      keepDraft(key, text);
    });
  }, [draft, key, handedOver]);
  useEffect(
    () => onDraftTyped(key, (typed) => draft.set({ text: (typed as string | undefined) ?? '' })),
    [draft, key],
  );
  return draft;
}
