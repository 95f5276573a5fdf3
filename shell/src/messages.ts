import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import type { Sender, ShellMessages, ShellWindow } from './api';
import type { Page } from './browser/page';
import { PAGES_ORIGIN } from './content';
import type { Content } from './content';
import { Listeners } from './listeners';
import { RECEIVE, SEND } from './page/facts';
import type { Notice } from './page/facts';
import { decode, encode } from './wire';
import type { BytesCodec } from './wire';

const codec: BytesCodec = {
  toBase64: (bytes) =>
    Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength).toString('base64'),
  fromBase64: (text) => new Uint8Array(Buffer.from(text, 'base64')),
};

type Handler = (sender: Sender, ...args: unknown[]) => unknown;

interface Context {
  id: number;
  /** Unlike `id`, this is never used again, even by a page that replaces a crashed one. */
  uniqueId: string;
  origin: string;
  auxData: { frameId: string; isDefault: boolean };
}

/** One page of ours, until its window shows another one or is closed. */
interface Own extends Context {
  isGone: boolean;
  gone: Listeners<void>;
  sender: Sender;
}

export interface Wire {
  push(name: string, payload: unknown): void;
}

const senderOf = (window: ShellWindow, page: Omit<Own, 'sender'>): Sender => ({
  get window() {
    return window.destroyed ? undefined : window;
  },
  onPageGone(listener) {
    if (!page.isGone) return page.gone.add(listener);
    listener();
    return () => {};
  },
});

const compress = promisify(gzip);

/**
 * The page fetches longer answers itself, compressed, because text in a command is slow. In
 * characters.
 */
const LARGE = 100_000;
/** In bytes, after compression. The browser accepts no larger response. */
const LARGEST = 70_000_000;

/** Receives the requests and messages of our pages and calls their handlers. */
export class Messages implements ShellMessages {
  readonly #handlers = new Map<string, Handler>();
  readonly #listeners = new Map<string, Handler[]>();

  constructor(private readonly content: Content) {}

  handle(name: string, handler: Handler): void {
    if (this.#handlers.has(name)) throw new Error(`'${name}' has a handler already`);
    this.#handlers.set(name, handler);
  }

  listen(name: string, listener: Handler): void {
    this.#listeners.set(name, [...(this.#listeners.get(name) ?? []), listener]);
  }

  /**
   * Starts listening to a page. Only the top frame of our own origin is answered, not a frame
   * inside it.
   */
  connect(page: Page, window: ShellWindow, onNotice: (notice: Notice) => void): Wire {
    let own: Own | undefined;
    const leave = () => {
      const left = own;
      own = undefined;
      if (!left) return;
      left.isGone = true;
      left.gone.emit();
    };
    page.on<{ context: Context }>('Runtime.executionContextCreated', ({ context }) => {
      const { frameId, isDefault } = context.auxData;
      if (!isDefault || frameId !== page.id || context.origin !== PAGES_ORIGIN) return;
      leave();
      const next = { ...context, isGone: false, gone: new Listeners<void>() };
      own = Object.assign(next, { sender: senderOf(window, next) });
    });
    page.on<{ executionContextId: number }>('Runtime.executionContextDestroyed', (gone) => {
      if (gone.executionContextId === own?.id) leave();
    });
    page.on('Runtime.executionContextsCleared', leave);
    page.on('Inspector.targetCrashed', leave);
    page.onClosed(leave);
    page.on<{ name: string; payload: string; executionContextId: number }>(
      'Runtime.bindingCalled',
      ({ name, payload, executionContextId }) => {
        const from = own;
        if (name !== SEND || executionContextId !== from?.id) return;
        const reply = (call: string) =>
          page.send('Runtime.evaluate', {
            expression: `${RECEIVE}.${call}`,
            uniqueContextId: from.uniqueId,
          });
        this.#take(payload, from.sender, reply, onNotice);
      },
    );
    page.tell('Runtime.enable');
    // We don't use the stack traces that the browser would collect for each console message and
    // error.
    page.tell('Runtime.setMaxCallStackSizeToCapture', { size: 0 });
    page.tell('Runtime.addBinding', { name: SEND });
    return {
      push(name, payload) {
        if (!own) return;
        const call = `event(${JSON.stringify(name)},${JSON.stringify(encode(payload, codec))})`;
        page.tell('Runtime.evaluate', {
          expression: `${RECEIVE}.${call}`,
          uniqueContextId: own.uniqueId,
        });
      },
    };
  }

  #take(
    text: string,
    sender: Sender,
    reply: (call: string) => Promise<unknown>,
    onNotice: (notice: Notice) => void,
  ): void {
    const lineEnd = text.indexOf('\n');
    const head = text.slice(0, lineEnd);
    const body = text.slice(lineEnd + 1);
    const blank = head.indexOf(' ');
    const id = head.slice(0, blank);
    const name = head.slice(blank + 1);
    if (id === '!') onNotice(JSON.parse(body) as Notice);
    else if (id === '0') this.#tell(name, sender, decode(body, codec) as unknown[]);
    else {
      this.#ask(name, sender, body)
        .then((answer) => this.#answer(id, answer, reply))
        .catch((error: unknown) => {
          const { failureCode } = Object(error) as { failureCode?: string };
          const told = [String(error), failureCode ?? ''].map((text) => JSON.stringify(text));
          return reply(`failure(${id},${told.join()})`);
        })
        // The page that asked is gone.
        .catch(() => {});
    }
  }

  async #answer(id: string, answer: string, reply: (call: string) => Promise<unknown>) {
    if (answer.length < LARGE) {
      await reply(`answer(${id},${JSON.stringify(answer)})`);
      return;
    }
    const packed = await compress(answer, { level: 1 });
    if (packed.length > LARGEST) throw new Error('内容太长，无法处理');
    const { path, withdraw } = this.content.offer(packed);
    await reply(`fetchAnswer(${id},${JSON.stringify(path)})`).catch(withdraw);
  }

  #tell(name: string, sender: Sender, args: unknown[]): void {
    for (const listener of this.#listeners.get(name) ?? []) {
      // The page gets no answer to a message, so a failure is logged here.
      void (async () => listener(sender, ...args))().catch((error: unknown) =>
        console.error(`[shell] ${name}`, error),
      );
    }
  }

  async #ask(name: string, sender: Sender, body: string): Promise<string> {
    const handler = this.#handlers.get(name);
    if (!handler) throw new Error(`No handler registered for '${name}'`);
    return encode(await handler(sender, ...(decode(body, codec) as unknown[])), codec);
  }
}
