import { useSyncExternalStore } from 'react';
import type { Store } from '../../app/store';

/**
 * Reads a field of a store. `select` must not build new objects: `useStoreValue(conversation, ({
 * chat }) => chat)`.
 */
export const useStoreValue = <State, Value>(
  store: Pick<Store<State>, 'get' | 'subscribe'>,
  select: (state: State) => Value,
): Value => useSyncExternalStore(store.subscribe, () => select(store.get()));
