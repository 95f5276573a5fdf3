import type { Unsubscribe } from './api';

/** The callbacks for one kind of event. If one throws, the others still run. */
export class Listeners<T> {
  readonly #all = new Set<{ call: (value: T) => void }>();

  add(call: (value: T) => void): Unsubscribe {
    const entry = { call };
    this.#all.add(entry);
    return () => this.#all.delete(entry);
  }

  emit(value: T): void {
    for (const { call } of this.#all) {
      try {
        call(value);
      } catch (error) {
        console.error('[shell]', error);
      }
    }
  }
}
