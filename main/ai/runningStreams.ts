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

  /** Starts a stream whose events go to the page that asked, for as long as it is there. */
  run(id: number, { window }: Sender, start: (report: Report) => AiStream): { id: number } {
    const stream = start((event) => {
      if (window && !window.destroyed)
        push(window, this.event, { id, ...event } satisfies AiStreamEvent);
    });
    this.#streams.set(id, stream);
    void stream.done.then(() => this.#streams.delete(id));
    return { id };
  }

  /** Nothing happens when it has ended. */
  cancel(id: number): void {
    this.#streams.get(id)?.cancel();
    this.#streams.delete(id);
  }
}
