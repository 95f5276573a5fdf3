import type { Boxes } from './box';

/** Sent to the test that started this process, instead of showing a box. */
export interface BoxQuestion {
  box: keyof Boxes;
  id: number;
  args: unknown[];
}

export interface BoxAnswer {
  id: number;
  answer?: unknown;
}

/** Lets the test that started this process answer the boxes. */
export function testedBoxes(): Boxes {
  const waiting = new Map<number, (answer: unknown) => void>();
  let lastId = 0;
  process.on('message', (message: BoxAnswer) => {
    waiting.get(message.id)?.(message.answer);
    waiting.delete(message.id);
    if (waiting.size === 0) process.channel?.unref();
  });
  // The channel keeps the process alive only while a box is open, as a real box would.
  process.channel?.unref();

  const ask =
    (box: keyof Boxes) =>
    (...args: unknown[]): Promise<never> =>
      new Promise((resolve) => {
        const id = ++lastId;
        waiting.set(id, resolve as (answer: unknown) => void);
        process.channel?.ref();
        process.send?.({ box, id, args } satisfies BoxQuestion);
      });
  return {
    error: ask('error'),
    message: ask('message'),
    openFile: ask('openFile'),
    saveFile: ask('saveFile'),
    openOutside: ask('openOutside'),
    passOn: ask('passOn'),
  };
}
