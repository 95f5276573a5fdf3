import type { Unsubscribe } from './api';

/** A list of callbacks for one kind of event. One that throws does not keep the others from running. */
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
