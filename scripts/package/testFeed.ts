import { generateKeyPairSync } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { basename, join } from 'node:path';
import { feedOf, system } from './feed.mjs';
import { zipFolder } from './zip.mjs';

/** For tests: a server with releases, signed by a key of its own. */
export async function openTestFeed(folder: string) {
  const { privateKey, publicKey } = generateKeyPairSync('ed25519');
  const files = join(folder, 'feed');
  mkdirSync(files, { recursive: true });
  const feed = {
    /** The text of the update configuration for a build that uses this server. */
    config: '',
    feedFile: join(files, `${system}.json`),
    /** If set, the connection breaks after so many bytes of an archive. */
    breaksAfter: undefined as number | undefined,
    /** The files that were asked for, each with its range. */
    asked: [] as string[],

    /** Announces a version that consists of this folder. */
    async publish(version: string, application: string, notes = ''): Promise<string> {
      const archive = join(files, `${version}.zip`);
      await zipFolder(application, archive);
      writeFileSync(feed.feedFile, feedOf({ version, notes, archive, key: privateKey }));
      return archive;
    },
    async close(): Promise<void> {
      server.closeAllConnections();
      await new Promise((resolve) => server.close(resolve));
    },
  };
  const server = createServer(({ url = '', headers }, response) => {
    const name = basename(url);
    feed.asked.push([name, headers.range].filter(Boolean).join(' '));
    // The application may look for updates before a test has published one.
    if (!existsSync(join(files, name))) return void response.writeHead(404).end();
    const start = Number(/\d+/.exec(headers.range ?? '')?.[0] ?? 0);
    const rest = readFileSync(join(files, name)).subarray(start);
    response.writeHead(start > 0 ? 206 : 200, { 'Content-Length': rest.length });
    if (feed.breaksAfter === undefined || name.endsWith('.json')) response.end(rest);
    else {
      response.write(rest.subarray(0, feed.breaksAfter));
      // Gives the client time to read, because it loses what it has not read when the connection
      // breaks.
      setTimeout(() => response.destroy(), 100);
    }
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;
  const key = publicKey.export({ format: 'der', type: 'spki' }).toString('base64');
  feed.config = `# updates\nurl: http://127.0.0.1:${port}/desktop\npublicKey: "${key}"\n`;
  return feed;
}
