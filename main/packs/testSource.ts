/*
 * Runs a small HTTP server that plays the content source for tests, next to a temporary store. A
 * test publishes packs, which changes the manifest and the files served, and then lets the real
 * download code fetch them. The returned object records what was asked and reported, and its
 * fields can make the source fail. Environment variables lead the program here, so `close` must
 * run after each test.
 */
import { createHash } from 'node:crypto';
import { createServer } from 'node:http';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { PackMeta, PackProgress } from '@vondrel/bridge';
import { vi } from 'vitest';
import { tempStore } from '../db/tempStore';
import { onPackProgress } from './progress';

type Answer = (request: IncomingMessage, response: ServerResponse) => void;

/** For tests: a content source on a free port, and a store that installs from it. */
export async function openTestSource() {
  const store = tempStore();
  const packages: PackMeta[] = [];
  const files = new Map<string, Buffer>();
  const source = {
    ...store,
    packages,
    /** Range headers of the requests for pack files, in their order. */
    asked: [] as string[],
    told: [] as PackProgress[],
    /** Each replaces the usual answer to one request for a pack file. */
    answers: [] as Answer[],
    isDown: false,
    publish(id: string, content: unknown, more: Partial<PackMeta> = {}): Buffer {
      // A buffer is served as it is, for containers or damaged files; other content becomes JSON.
      const file = Buffer.isBuffer(content) ? content : Buffer.from(JSON.stringify(content));
      const fileName = `${id}.json`;
      const md5 = createHash('md5').update(file).digest('hex');
      const at = packages.findIndex((pack) => pack.id === id);
      const meta = { id, fileName, dir: `/books/${id}/`, version: '1.0', size: file.length, md5 };
      // A pack with a known id is replaced in its place, a new one is added at the end. `more`
      // wins over the computed values, so a test can publish a wrong checksum for a good file.
      packages.splice(at < 0 ? packages.length : at, at < 0 ? 0 : 1, { ...meta, ...more });
      files.set(`/knowledge/books/${id}/${fileName}`, file);
      return file;
    },
    /** Adds any other file to the content source. */
    put: (path: string, file: string) => files.set(`/knowledge/${path}`, Buffer.from(file)),
    async close() {
      endListening();
      // `server.close` waits for open connections, so an answer that a test left hanging would
      // block it.
      server.closeAllConnections();
      await new Promise((resolve) => server.close(resolve));
      vi.unstubAllEnvs();
      store.remove();
    },
  };
  const endListening = onPackProgress((progress) => source.told.push(progress));
  const server = createServer((request, response) => {
    const path = request.url ?? '';
    if (source.isDown) {
      response.destroy();
      return;
    }
    if (path.endsWith('/manifest.json')) {
      response.end(JSON.stringify({ packages }));
      return;
    }
    const { range = '' } = request.headers;
    // A request without a range is noted as an empty string, so the length of `asked` counts the
    // requests.
    source.asked.push(range);
    const answer = source.answers.shift();
    const file = files.get(path);
    if (answer) answer(request, response);
    else if (file) {
      // 'bytes=120-' gives 120, and the reply is a 206 with the bytes from there on; without a
      // range it is a 200 with the whole file.
      const start = Number(/\d+/.exec(range)?.[0] ?? 0);
      response.writeHead(start > 0 ? 206 : 200).end(file.subarray(start));
    } else response.writeHead(404).end();
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  vi.stubEnv('VDL_API_ENV', 'local');
  // With a port of its own, `contentBase` passes over the beta address.
  vi.stubEnv('VONDREL_SERVICE_PORT', String((server.address() as AddressInfo).port));
  return source;
}
