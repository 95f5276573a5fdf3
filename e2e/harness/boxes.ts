import type { ChildProcess } from 'node:child_process';

type Kind = 'error' | 'message' | 'openFile' | 'saveFile' | 'openOutside' | 'passOn';

export interface AskedBox {
  box: Kind;
  /** For `message`, `openFile` and `saveFile` the options; else the plain arguments. */
  args: unknown[];
}

/** Answers to boxes for which the test has prepared none, as if the user closed them. */
const CLOSED: Record<Kind, (options: { cancelId?: number; buttons?: string[] }) => unknown> = {
  error: () => undefined,
  message: ({ cancelId, buttons = [''] }) => cancelId ?? buttons.length - 1,
  openFile: () => undefined,
  saveFile: () => undefined,
  openOutside: () => true,
  passOn: () => true,
};

/** The native boxes of the running application: what they asked, and what the test answers. */
export class TestBoxes {
  readonly asked: AskedBox[] = [];
  readonly #answers = new Map<Kind, unknown[]>();

  constructor(app: ChildProcess) {
    app.on('message', (message: AskedBox & { id: number }) => {
      const { box, args, id } = message;
      if (!box) return;
      this.asked.push({ box, args });
      const prepared = this.#answers.get(box) ?? [];
      const answer = prepared.length > 0 ? prepared.shift() : CLOSED[box](args[0] ?? {});
      void Promise.resolve(typeof answer === 'function' ? answer() : answer).then((value) =>
        app.send({ id, answer: value }),
      );
    });
  }

  /**
   * Prepares the answer to the next box of this kind: a path, the index of a button, or undefined
   * to cancel. A function runs while the box is open, and its result is the answer.
   */
  answer(box: Kind, answer: unknown): void {
    this.#answers.set(box, [...(this.#answers.get(box) ?? []), answer]);
  }
}
