import type { AiStreamEvent } from '@vondrel/bridge';
import type { Sender } from '@vondrel/shell';
import { push } from '../windows/push';
import type { AiStream, Report } from './stream';

/** Streams of one kind, each under the number by which its page knows it. */
export class RunningStreams {
  readonly #streams = new Map<number, AiStream>();
  #lastId = 0;

  constructor(private readonly event: 'ai.onEvent' | 'fortune.onEvent') {}

  nextId(): number {
    return ++this.#lastId;
  }

  /**
   * Starts a stream whose events go to the page that asked. It ends with the window; `onLeft` gets the
   * text that had arrived by then.
   */
  run(
    id: number,
    { window }: Sender,
    start: (report: Report) => AiStream,
    onLeft?: (text: string) => void,
  ): { id: number } {
    let text = '';
    const stream = start((event) => {
      if (event.name === 'delta') text += event.data;
      if (window && !window.destroyed)
        push(window, this.event, { id, ...event } satisfies AiStreamEvent);
    });
    this.#streams.set(id, stream);
    const forget = window?.onClosed(() => {
      if (!this.#streams.has(id)) return;
      this.cancel(id);
      if (text) onLeft?.(text);
    });
    void stream.done.then(() => {
      forget?.();
      this.#streams.delete(id);
    });
    return { id };
  }

  /** Nothing happens when it has ended. */
  cancel(id: number): void {
    this.#streams.get(id)?.cancel();
    this.#streams.delete(id);
  }
}
