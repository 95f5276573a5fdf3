/*
 * Sends numbered commands as JSON and matches the replies to them by id. Incoming chunks are cut
 * at zero bytes; a message with an id settles the promise stored by `send`, and one without goes
 * to `onEvent`. Closing, also after an error on either pipe, rejects whatever is still waiting.
 */
import type { Readable, Writable } from 'node:stream';

export interface DevtoolsEvent {
  method: string;
  params: Record<string, unknown>;
  sessionId?: string;
}

interface Reply {
  id?: number;
  result?: unknown;
  error?: { message: string };
}

interface Pending {
  method: string;
  resolve: (result: never) => void;
  reject: (error: Error) => void;
}

/** In bytes: the browser stops reading when one message is larger than 100 MB. */
const LARGEST_MESSAGE = 95_000_000;

/** The browser's debugging protocol over a pair of pipes: JSON texts, each ended by a zero byte. */
export class Devtools {
  readonly #pending = new Map<number, Pending>();
  #chunks: Buffer[] = [];
  #lastId = 0;
  #closed = false;

  constructor(
    private readonly output: Writable,
    input: Readable,
    private readonly onEvent: (event: DevtoolsEvent) => void,
  ) {
    input.on('data', (chunk: Buffer) => this.#read(chunk));
    output.on('error', () => this.close());
    input.on('error', () => this.close());
  }

  send<T = unknown>(method: string, params: object = {}, sessionId?: string): Promise<T> {
    // After closing, nothing would settle a new entry, so the command fails at once.
    if (this.#closed) return Promise.reject(new Error(`${method}: the web view has ended`));
    const id = ++this.#lastId;
    const text = JSON.stringify({ id, method, params, sessionId });
    if (Buffer.byteLength(text) > LARGEST_MESSAGE)
      return Promise.reject(new Error('内容太长，无法处理'));
    return new Promise((resolve, reject) => {
      // Stored before the write, so that a reply finds its entry.
      this.#pending.set(id, { method, resolve, reject });
      this.output.write(`${text}\0`);
    });
  }

  close(): void {
    this.#closed = true;
    const pending = [...this.#pending.values()];
    // Emptied first, so a second `close` finds nothing left to reject.
    this.#pending.clear();
    for (const { method, reject } of pending)
      reject(new Error(`${method}: the web view has ended`));
  }

  #read(chunk: Buffer): void {
    let start = 0;
    for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
      // The bytes are joined before decoding, since a chunk may end inside a multi-byte character.
      // `{"id":1,` followed by `"result":2}` and a zero byte becomes one message.
      const message = Buffer.concat([...this.#chunks, chunk.subarray(start, end)]);
      // Cleared before parsing, so a broken message leaves no remains in front of the next one.
      this.#chunks = [];
      start = end + 1;
      // If one message fails, the others of its chunk must still be read.
      try {
        this.#take(JSON.parse(message.toString('utf8')) as Reply & DevtoolsEvent);
      } catch (error) {
        console.error('[shell]', error);
      }
    }
    // The rest has no zero byte yet and waits for the next chunk.
    if (start < chunk.length) this.#chunks.push(chunk.subarray(start));
  }

  #take(message: Reply & DevtoolsEvent): void {
    if (message.id === undefined) {
      this.onEvent(message);
      return;
    }
    const pending = this.#pending.get(message.id);
    this.#pending.delete(message.id);
    if (message.error) pending?.reject(new Error(`${pending.method}: ${message.error.message}`));
    else pending?.resolve(message.result as never);
  }
}
