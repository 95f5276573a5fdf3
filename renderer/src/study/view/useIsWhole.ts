import { useDeferredValue } from 'react';
import type { Conversation } from '../conversation/conversation';
import { useStoreValue } from './useStoreValue';

/** When a conversation opens, this many messages are drawn before all others. */
export const LATEST = 20;

/**
 * Returns false while only the latest messages are drawn. Drawing thousands takes a while, but the
 * first look is at the latest ones.
 */
export function useIsWhole(conversation: Conversation): boolean {
  const first = useStoreValue(conversation, ({ bubbles }) => bubbles[0]?.id);
  const isShort = useStoreValue(conversation, ({ bubbles }) => bubbles.length <= LATEST);
  const isBusy = useStoreValue(conversation, ({ busySince }) => busySince !== null);
  const isDrawn = useDeferredValue(first) === first;
  // A growing answer would interrupt the drawing of the others until its end.
  return isDrawn || isShort || isBusy;
}
