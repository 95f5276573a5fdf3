import { useSyncExternalStore } from 'react';
import type { Store } from '../../app/store';

/** A field of a store, as stored: `useStoreValue(conversation, ({ chat }) => chat)`. */
export const useStoreValue = <State, Value>(
  store: Pick<Store<State>, 'get' | 'subscribe'>,
  select: (state: State) => Value,
): Value => useSyncExternalStore(store.subscribe, () => select(store.get()));
