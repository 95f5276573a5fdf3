import { readFile } from 'node:fs/promises';
import path from 'node:path';
import type { SchemeAnswer, ShellSchemes } from './api';
import { SCHEME_PATH } from './page/facts';

/** The origin of our pages. It has no server: the shell answers each request itself. */
export const PAGES_ORIGIN = 'https://app.invalid';
/** The origin of documents for hidden windows. Their pages get no port to the main process. */
const DOCUMENTS_ORIGIN = 'https://document.invalid';

const OFFER_PATH = '/.answer';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
};

const NOT_FOUND: SchemeAnswer = { status: 404 };

/** Everything that pages get without a network: built files, documents, and schemes of our own. */
export class Content implements ShellSchemes {
  readonly #schemes = new Map<string, (url: string) => SchemeAnswer | Promise<SchemeAnswer>>();
  readonly #documents = new Map<string, string>();
  readonly #offers = new Map<string, Buffer>();
  #lastDocument = 0;
  #lastOffer = 0;

  constructor(private readonly pagesDir: string) {}

  register(scheme: string): void {
    this.#schemes.set(scheme, () => NOT_FOUND);
  }

  handle(scheme: string, handler: (url: string) => SchemeAnswer | Promise<SchemeAnswer>): void {
    if (!this.#schemes.has(scheme)) throw new Error(`The scheme ${scheme} was not registered`);
    this.#schemes.set(scheme, handler);
  }

  get schemes(): string[] {
    return [...this.#schemes.keys()];
  }

  addDocument(html: string): { url: string; remove: () => void } {
    const url = `${DOCUMENTS_ORIGIN}/${++this.#lastDocument}`;
    this.#documents.set(url, html);
    return { url, remove: () => this.#documents.delete(url) };
  }

  /**
   * Holds a large answer until its page fetches it, once. That is much faster than sending it in a
   * command.
   */
  offer(body: Buffer): { path: string; withdraw: () => void } {
    const path = `${OFFER_PATH}/${++this.#lastOffer}`;
    this.#offers.set(path, body);
    return { path, withdraw: () => this.#offers.delete(path) };
  }

  /** The answer for an address that is ours, else undefined. */
  async answer(address: string): Promise<SchemeAnswer | undefined> {
    const url = new URL(address);
    const scheme = url.protocol.slice(0, -1);
    if (this.#schemes.has(scheme)) return this.#askScheme(scheme, address);
    if (url.origin === PAGES_ORIGIN && url.pathname === SCHEME_PATH) {
      const inner = url.searchParams.get('url') ?? '';
      return this.#askScheme(inner.slice(0, inner.indexOf(':')), inner);
    }
    const offered = url.origin === PAGES_ORIGIN ? this.#offers.get(url.pathname) : undefined;
    if (offered === undefined) return this.answerCode(address);
    this.#offers.delete(url.pathname);
    return { status: 200, body: offered };
  }

  /** The same for documents and scripts: only what we built or made ourselves may run as a page. */
  async answerCode(address: string): Promise<SchemeAnswer | undefined> {
    const url = new URL(address);
    if (url.origin === DOCUMENTS_ORIGIN) {
      const html = this.#documents.get(address);
      return html === undefined
        ? NOT_FOUND
        : { status: 200, contentType: TYPES['.html'], body: Buffer.from(html) };
    }
    const isPage = url.origin === PAGES_ORIGIN && url.pathname !== SCHEME_PATH;
    return isPage ? this.#readPageFile(url.pathname) : undefined;
  }

  async #askScheme(scheme: string, url: string): Promise<SchemeAnswer> {
    try {
      return (await this.#schemes.get(scheme)?.(url)) ?? NOT_FOUND;
    } catch (error) {
      console.error(`[shell] ${url}`, error);
      return { status: 500 };
    }
  }

  async #readPageFile(pathname: string): Promise<SchemeAnswer> {
    try {
      const file = path.join(this.pagesDir, decodeURIComponent(pathname));
      if (!file.startsWith(this.pagesDir + path.sep)) return NOT_FOUND;
      const contentType = TYPES[path.extname(file)] ?? 'application/octet-stream';
      return { status: 200, contentType, body: await readFile(file) };
    } catch {
      return NOT_FOUND;
    }
  }
}
