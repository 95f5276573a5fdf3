import { useEffect, useState } from 'react';
import { createStore, type Store } from '../../app/store';
import {
  draftOf,
  endDraft,
  findDraft,
  findLastDraft,
  keepDraft,
  onDraftsTyped,
  prependDraft,
} from '../../lib/drafts';
import type { Conversation } from '../conversation/conversation';
import type { StoredChat } from '../conversation/openChat';
import { useStoreValue } from './useStoreValue';

/**
 * The question that is being typed. It is a store and not React state, so that typing renders only
 * the text field. Each chat has its own question, which stays there when another chat is shown.
 */
export interface Draft extends Store<{ text: string }> {
  /** The key under which the question is kept. */
  key: () => string;
  /** Shows the question of another chat. */
  turnTo: (key: string) => void;
  /** Takes the question along when its chat gets another key. */
  moveTo: (key: string) => void;
  /**
   * Empties the field for a question that is being sent. Until the returned function is called, the
   * question stays a draft, in case the page is reloaded before.
   */
  take: () => () => void;
}

export function keptQuestion(key: string): string {
  const text = draftOf(key);
  return typeof text === 'string' ? text : '';
}

export const questionIn = ({ id, createTime }: StoredChat) => `question in ${id} ${createTime}`;

/**
 * Builds before 1.0.0 kept one question beside each board, and the chat to which it belonged next to it.
 * Call this before another chat is kept there, or the drafts of several tabs are joined.
 */
export function takeOverQuestions(): void {
  const isOlder = (key: string) => /^question:(?!new$)[^:]+$/.test(key) && keptQuestion(key) !== '';
  for (let key; (key = findDraft(isOlder));) {
    const chat = draftOf(`${key}:chat`) as StoredChat | undefined;
    prependDraft(chat ? questionIn(chat) : `${key}:older`, keptQuestion(key));
    keepDraft(key, null);
  }
}

/** The key for the question in a new chat of this place. */
export const newQuestion = (place: string) => `${place}:${Date.now()}`;

export const isNewQuestion = (place: string, key: string) =>
  key === place || key.startsWith(`${place}:`);

/** The key of the last question that was half-written in a new chat of this place. */
export const lastQuestion = (place: string, except?: string) =>
  findLastDraft((key) => key !== except && isNewQuestion(place, key) && keptQuestion(key) !== '');

/** A question from another page is only kept once the user has changed it. */
export function createDraft(
  first: string,
  handedOver?: string,
): Draft & { follow: () => () => void } {
  // An object, because a question that is being sent may move with its chat.
  let home = { key: first };
  const store = createStore({ text: handedOver ?? keptQuestion(first) }, (next) => next);
  return {
    get: store.get,
    subscribe: store.subscribe,
    set({ text = '' }) {
      store.set({ text });
      keepDraft(home.key, text);
    },
    key: () => home.key,
    turnTo(key) {
      home = { key };
      store.set({ text: keptQuestion(key) });
    },
    moveTo(key) {
      if (key === home.key) return;
      const moved = keptQuestion(home.key);
      const isThere = keptQuestion(key) !== '';
      keepDraft(home.key, null);
      home.key = key;
      if (moved) prependDraft(key, moved);
      if (isThere) store.set({ text: keptQuestion(key) });
    },
    take() {
      const { text } = store.get();
      const asked = home;
      store.set({ text: '' });
      keepDraft(asked.key, text);
      return () => {
        if (keptQuestion(asked.key) === text) endDraft(asked.key);
      };
    },
    /** Shows what other windows type into the same chat. Returns a function to stop. */
    follow: () =>
      onDraftsTyped((key) => {
        if (key === home.key) store.set({ text: keptQuestion(key) });
      }),
  };
}

/** The question of the open chat. It begins with the one under the key `first`. */
export function useKeptDraft(
  conversation: Conversation,
  first: () => string,
  handedOver?: string,
): Draft {
  const [draft] = useState(() => createDraft(first(), handedOver));
  useEffect(() => draft.follow(), [draft]);
  const chat = useStoreValue(conversation, (state) => state.chat);
  useEffect(() => {
    if (chat) draft.moveTo(questionIn(chat));
  }, [draft, chat]);
  return draft;
}
