/** How long the pointer may take from a palace to the pop-up. */
const CLOSE_MS = 300;

/**
 * Stores which element the study pop-up explains, and closes it. It lives outside the board, so
 * that its changes don't render the palaces again.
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

  /** Call this when the pointer rests on an element, and with null when it has left. */
  follow = (hover: Hover | null): void => {
    if (!hover) return this.#closeSoon();
    this.keep();
    this.#show(hover);
  };

  /** Call this while the pointer moves on the board, so that the pop-up stays open. */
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
