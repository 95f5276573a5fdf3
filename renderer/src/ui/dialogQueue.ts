import type { ReactNode } from 'react';

export interface Message {
  kind: 'alert' | 'confirm' | 'prompt';
  message: string;
  title?: string | undefined;
  /** The initial text of a prompt. */
  defaultValue?: string | undefined;
  /** Set if 确定 loses nothing, so that the Enter key may mean it. */
  isHarmless?: true;
}

interface Box {
  kind: 'box';
  draw: (answer: (given?: unknown) => void) => ReactNode;
}

/** The id gives each request its own dialog, even if the next one has the same text. */
export type DialogRequest = (Message | Box) & { id: number };

export interface DialogService {
  /**
   * Resolves when the user has closed the message. A message that is already waiting is not shown
   * twice.
   */
  alert: (message: string, title?: string) => Promise<void>;
  /** The focus is on 取消, because what follows may not be undone. */
  confirm: (message: string, title?: string) => Promise<boolean>;
  /** For questions after which nothing is lost, paid or sent. The focus is on 确定. */
  confirmHarmless: (message: string, title?: string) => Promise<boolean>;
  /** Resolves to the text, which may be empty, or to null if the user cancels. */
  prompt: (message: string, defaultValue?: string, title?: string) => Promise<string | null>;
  /**
   * For other questions: shows what `draw` returns. Resolves to undefined if the user only closes
   * it.
   */
  ask: <Given>(draw: (answer: (given?: Given) => void) => ReactNode) => Promise<Given | undefined>;
}

export interface DialogQueue extends DialogService {
  /** The request that is shown. */
  head: () => DialogRequest | undefined;
  /** Answers the request that is shown and moves on to the next one. */
  settle: (answer?: unknown) => void;
  subscribe: (listener: () => void) => () => void;
}

/**
 * The questions of one window, shown one at a time in the order in which they were asked. `whenFree`
 * may show the next one later, so that it doesn't disturb the user.
 */
export function createDialogQueue(whenFree = (show: () => void) => show()): DialogQueue {
  let waiting: readonly { request: DialogRequest; resolve: (answer: unknown) => void }[] = [];
  let shown: DialogRequest | undefined;
  const listeners = new Set<() => void>();
  const show = (request?: DialogRequest) => {
    shown = request;
    for (const listener of listeners) listener();
  };
  const showNext = () => whenFree(() => show(waiting[0]?.request));
  let asked = 0;
  const ask = <Given>(question: Message | Box) =>
    new Promise<Given>((resolve) => {
      const request = { id: asked++, ...question };
      waiting = [...waiting, { request, resolve: resolve as (answer: unknown) => void }];
      if (waiting.length === 1) showNext();
    });

  return {
    async alert(message, title) {
      const known = waiting.some(
        ({ request }) => request.kind === 'alert' && request.message === message,
      );
      if (!known) await ask<undefined>({ kind: 'alert', message, title });
    },
    confirm: (message, title) => ask<boolean>({ kind: 'confirm', message, title }),
    confirmHarmless: (message, title) =>
      ask<boolean>({ kind: 'confirm', message, title, isHarmless: true }),
    prompt: (message, defaultValue, title) =>
      ask<string | null>({ kind: 'prompt', message, defaultValue, title }),
    ask: (draw) => ask({ kind: 'box', draw: draw as Box['draw'] }),
    head: () => shown,
    settle(answer) {
      const [first, ...rest] = waiting;
      if (!first || first.request !== shown) return;
      waiting = rest;
      first.resolve(answer);
      show();
      if (rest.length > 0) showNext();
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
}
