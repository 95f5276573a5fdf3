/** How long the pointer may take from a palace to the pop-up. */
const CLOSE_MS = 300;

/**
 * Which element of a board the study pop-up speaks of, and when it closes. It lives beside the
 * board: what it does draws no palace again.
 */
export class StudyPopup<Hover> {
  #hover: Hover | null = null;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #isPointerOver = false;
  readonly #listeners = new Set<() => void>();

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  };

  /** The element; null while there is no pop-up. */
  get = (): Hover | null => this.#hover;

  /** The pointer rests on an element, or has left it. */
  follow = (hover: Hover | null): void => {
    if (!hover) return this.#closeSoon();
    this.keep();
    this.#show(hover);
  };

  /** The pointer moves on the board. */
  keep = (): void => clearTimeout(this.#timer);

  enter = (): void => {
    this.#isPointerOver = true;
    this.keep();
  };

  leave = (): void => {
    this.#isPointerOver = false;
    this.#closeSoon();
  };

  close = (): void => {
    this.#isPointerOver = false;
    this.keep();
    this.#show(null);
  };

  #closeSoon(): void {
    this.keep();
    if (!this.#isPointerOver) this.#timer = setTimeout(this.close, CLOSE_MS);
  }

  #show(hover: Hover | null): void {
    if (this.#hover === hover) return;
    this.#hover = hover;
    for (const listener of this.#listeners) listener();
  }
}
