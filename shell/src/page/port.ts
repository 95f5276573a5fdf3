import type { PagePort, Unsubscribe } from '../api';
import { decode, encode } from '../wire';
import type { BytesCodec } from '../wire';
import { RECEIVE, SEND } from './facts';
import type { Notice, PageFacts } from './facts';
import { guardInput } from './guardInput';
import { guardLeaving } from './guardLeaving';
import { reachSchemes } from './reachSchemes';
import { watchStart } from './watchStart';
import { watchWindow } from './watchWindow';

/** The shell declares this constant in front of the script's text. */
declare const __shellFacts: PageFacts;

const CHUNK = 0x8000;

/** The shell could not read a much longer message as one string, nor any message after it. */
const LONGEST = 200_000_000;

/**
 * The browser passes the text on as a JSON string, in which a non-ASCII character takes six
 * characters.
 */
function isTooLong(text: string): boolean {
  if (text.length * 6 <= LONGEST) return false;
  let length = 0;
  for (let at = 0; at < text.length; at++) {
    const code = text.charCodeAt(at);
    if (code < 0x20 || code > 0x7e) length += 6;
    else length += code === 0x22 || code === 0x5c ? 2 : 1;
  }
  return length > LONGEST;
}

const codec: BytesCodec = {
  toBase64(bytes) {
    const parts: string[] = [];
    for (let at = 0; at < bytes.length; at += CHUNK)
      parts.push(String.fromCharCode(...bytes.subarray(at, at + CHUNK)));
    return btoa(parts.join(''));
  },
  fromBase64: (text) => Uint8Array.from(atob(text), (char) => char.charCodeAt(0)),
};

function toBody(args: unknown): string {
  const body = encode(args, codec);
  if (isTooLong(body)) throw new Error('内容太长，无法处理');
  return body;
}

/** Kept here, because the page may replace `fetch`. */
const browserFetch = window.fetch.bind(window);

interface Waiting {
  name: string;
  resolve: (value: unknown) => void;
  reject: (error: Error) => void;
}

function createPort(send: (text: string) => void): PagePort {
  const waiting = new Map<number, Waiting>();
  const listeners = new Map<string, Set<{ call: (payload: unknown) => void }>>();
  let lastId = 0;

  const receive = {
    answer(id: number, text: string) {
      waiting.get(id)?.resolve(decode(text, codec));
      waiting.delete(id);
    },
    async fetchAnswer(id: number, path: string) {
      try {
        const { body } = await browserFetch(path);
        const text = new Response(body?.pipeThrough(new DecompressionStream('gzip'))).text();
        receive.answer(id, await text);
      } catch (error) {
        receive.failure(id, String(error));
      }
    },
    failure(id: number, text: string, failureCode = '') {
      const request = waiting.get(id);
      waiting.delete(id);
      const error = new Error(`Error invoking remote method '${request?.name}': ${text}`);
      request?.reject(failureCode ? Object.assign(error, { failureCode }) : error);
    },
    event(name: string, text: string) {
      for (const { call } of listeners.get(name) ?? []) {
        // Each listener gets a copy of its own, and one that throws does not stop the next.
        const payload = decode(text, codec);
        try {
          call(payload);
        } catch (error) {
          reportError(error);
        }
      }
    },
  };
  Object.defineProperty(globalThis, RECEIVE, { value: Object.freeze(receive) });

  return {
    request: (name, args) =>
      new Promise((resolve, reject) => {
        const body = toBody(args);
        const id = ++lastId;
        waiting.set(id, { name, resolve, reject });
        send(`${id} ${name}\n${body}`);
      }),
    send: (name, args) => send(`0 ${name}\n${toBody(args)}`),
    on(name, listener): Unsubscribe {
      const entry = { call: listener };
      const all = listeners.get(name) ?? new Set();
      listeners.set(name, all.add(entry));
      return () => all.delete(entry);
    },
    platform: __shellFacts.platform,
    versions: __shellFacts.versions,
  };
}

const page = globalThis as unknown as Record<string, unknown>;
const send = page[SEND] as ((text: string) => void) | undefined;
delete page[SEND];
guardInput(__shellFacts.mayDebug);
// We don't use peer-to-peer connections, and they would bypass the shell's check of all requests.
delete page['RTCPeerConnection'];
delete page['webkitRTCPeerConnection'];
if (send && window === window.top && location.origin === __shellFacts.origin) {
  const notify = (notice: Notice) => send(`! \n${JSON.stringify(notice)}`);
  guardLeaving(notify);
  watchStart(notify);
  watchWindow(notify);
  reachSchemes(__shellFacts.schemes);
  // The page offers here what tests may read and call.
  if (__shellFacts.tested) Object.defineProperty(globalThis, '__tested', { value: {} });
  Object.defineProperty(globalThis, '__shellPort', { value: createPort(send), configurable: true });
}
