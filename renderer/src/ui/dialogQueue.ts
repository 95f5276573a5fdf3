export interface DialogRequest {
  /** Each request has a dialog of its own, also when the next one reads the same. */
  id: number;
  kind: 'alert' | 'confirm' | 'prompt';
  message: string;
  title?: string | undefined;
  /** What the field of a prompt starts with. */
  defaultValue?: string | undefined;
}

export interface DialogService {
  /** Ends when the user has read it. The same message is never shown twice at a time. */
  alert: (message: string, title?: string) => Promise<void>;
  confirm: (message: string, title?: string) => Promise<boolean>;
  /** The text, perhaps empty, or null when the user cancels. */
  prompt: (message: string, defaultValue?: string, title?: string) => Promise<string | null>;
}

type Answer = boolean | string | null | undefined;

export interface DialogQueue extends DialogService {
  /** The request on show. */
  head: () => DialogRequest | undefined;
  /** Answers the request on show and moves on to the next one. */
  settle: (answer?: Answer) => void;
  subscribe: (listener: () => void) => () => void;
}

/** The questions of one window, shown one at a time in the order in which they were asked. */
export function createDialogQueue(): DialogQueue {
  let waiting: readonly { request: DialogRequest; resolve: (answer: Answer) => void }[] = [];
  const listeners = new Set<() => void>();
  const change = (next: typeof waiting) => {
    waiting = next;
    for (const listener of listeners) listener();
  };
  let asked = 0;
  const ask = <Given extends Answer>(question: Omit<DialogRequest, 'id'>) =>
    new Promise<Given>((resolve) => {
      const request = { id: asked++, ...question };
      change([...waiting, { request, resolve: resolve as (answer: Answer) => void }]);
    });

  return {
    async alert(message, title) {
      const known = waiting.some(
        ({ request }) => request.kind === 'alert' && request.message === message,
      );
      if (!known) await ask<undefined>({ kind: 'alert', message, title });
    },
    confirm: (message, title) => ask<boolean>({ kind: 'confirm', message, title }),
    prompt: (message, defaultValue, title) =>
      ask<string | null>({ kind: 'prompt', message, defaultValue, title }),
    head: () => waiting[0]?.request,
    settle(answer) {
      const [first, ...rest] = waiting;
      if (!first) return;
      first.resolve(answer);
      change(rest);
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
}
