import { useEffect, useState } from 'react';

/** The pointer has rested on one target of a board; `x` and `y` are client coordinates. */
export interface StudyHoverEvent<Target> {
  x: number;
  y: number;
  target: Target;
}

export interface HoverPointer {
  clientX: number;
  clientY: number;
  target: EventTarget | null;
}

export interface StudyHoverOptions<Context, Target> {
  /** The target under the pointer. Null, between targets, changes nothing. */
  resolve: (event: HoverPointer, context: Context) => Target | null;
  keyOf: (target: Target) => string;
  /** Milliseconds of rest before a commit. */
  delay?: number;
}

export interface StudyHoverHandlers<Context> {
  handleMove: (event: HoverPointer, context: Context) => void;
  handleLeave: () => void;
}

const REST_MS = 500;

/**
 * Commits the target on which the pointer rests, once, and null when the pointer leaves. The
 * handlers stay the same for the life of the component.
 */
export function useStudyHover<Context, Target>(
  on: boolean,
  onCommit: ((event: StudyHoverEvent<Target> | null) => void) | undefined,
  onProbe: (() => void) | undefined,
  opts: StudyHoverOptions<Context, Target>,
): StudyHoverHandlers<Context> {
  const [hover] = useState(() => new Hover<Context, Target>());
  useEffect(() => {
    hover.follow({ on, onCommit, onProbe, opts });
  });
  useEffect(() => hover.stop, [hover]);
  return hover;
}

interface HoverInputs<Context, Target> {
  on: boolean;
  onCommit?: (event: StudyHoverEvent<Target> | null) => void;
  onProbe?: () => void;
  opts: StudyHoverOptions<Context, Target>;
}

/** The hook without React. */
export class Hover<Context, Target> implements StudyHoverHandlers<Context> {
  #inputs: HoverInputs<Context, Target> | null = null;
  #pending: (StudyHoverEvent<Target> & { key: string }) | null = null;
  #timer: ReturnType<typeof setTimeout> | undefined;

  /** Takes the values of the last render. */
  follow(inputs: HoverInputs<Context, Target>): void {
    this.#inputs = inputs;
  }

  handleMove = (event: HoverPointer, context: Context): void => {
    if (!this.#inputs?.on || !this.#inputs.onCommit) return;
    const { onProbe, opts } = this.#inputs;
    onProbe?.();
    const target = opts.resolve(event, context);
    if (target === null) return;
    const key = opts.keyOf(target);
    const at = { x: event.clientX, y: event.clientY };
    // After a commit the record stays, so that a further rest on the target commits nothing.
    if (this.#pending?.key === key) {
      Object.assign(this.#pending, at);
      return;
    }
    this.#pending = { ...at, target, key };
    clearTimeout(this.#timer);
    this.#timer = setTimeout(this.#commit, opts.delay ?? REST_MS);
  };

  handleLeave = (): void => {
    clearTimeout(this.#timer);
    this.#pending = null;
    if (this.#inputs?.on) this.#inputs.onCommit?.(null);
  };

  stop = (): void => clearTimeout(this.#timer);

  #commit = (): void => {
    if (!this.#pending) return;
    const { x, y, target } = this.#pending;
    this.#inputs?.onCommit?.({ x, y, target });
  };
}
