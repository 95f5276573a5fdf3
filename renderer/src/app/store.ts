/**
 * Keeps one state object that is replaced, not mutated, so holders of an earlier one can compare
 * fields by identity; listeners run synchronously inside `set`.
 */
export interface Store<State> {
  get: () => State;
  set: (patch: Partial<State>) => void;
  subscribe: (listener: () => void) => () => void;
}

/** `settle` updates the computed fields before listeners get a new state. */
export function createStore<State extends object>(
  initial: State,
  settle: (next: State, before?: State) => State,
): Store<State> {
  let state = settle(initial);
  const listeners = new Set<() => void>();
  return {
    get: () => state,
    set(patch) {
      const fields = Object.keys(patch) as (keyof State)[];
      // Without a changed field nobody is notified, so a listener that sets the same value again
      // doesn't loop.
      if (fields.every((field) => Object.is(state[field], patch[field]))) return;
      state = settle({ ...state, ...patch }, state);
      for (const listener of listeners) listener();
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
}
