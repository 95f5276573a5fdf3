/*
 * Offers knowledge packs for download: a manifest describes each pack, and a second route sends
 * its file. Both build the file with `packFileOf` from the published content, so size and checksum
 * in the manifest describe the bytes that are sent. The answers return a `Sending`, a function
 * that writes the response itself.
 */
import { createHash } from 'node:crypto';
import type { PackMeta } from '@vondrel/bridge';
import type { Database } from 'better-sqlite3';
import { CATALOGUE, packFileOf } from '../content';
import { PACK_TABLES, publishedPack } from '../packs';
import { answerAll } from '../subject';
import type { Sending, Subject } from '../subject';

/** The published packs, and the manifest that lists them. No login is needed. */
export const packs: Subject = {
  tables: PACK_TABLES,

  answers: [
    answerAll({ route: 'GET /knowledge/books/manifest.json' }, ({ db }) =>
      sendJson({ packages: manifest(db) }),
    ),
    answerAll<{ packId: string; fileName: string }, Sending>(
      { route: 'GET /knowledge/books/{packId}/{fileName}' },
      ({ db, input: { packId }, headers }) => {
        // Only `packId` selects the pack; `fileName` is part of the route but is not read.
        const pack = publishedPack(db, packId);
        return pack ? sendFile(packFileOf(pack.content), headers.range) : sendNothing;
      },
    ),
  ],
};

function manifest(db: Database): PackMeta[] {
  const own = db.prepare<[], string>('select packId from published_pack').pluck().all();
  // The set keeps a pack that is both in the catalogue and published from being listed twice.
  // Catalogue packs come first.
  const ids = new Set([...CATALOGUE.map(({ assetId }) => assetId), ...own]);
  return [...ids].flatMap((packId) => {
    const pack = publishedPack(db, packId);
    // An empty array makes `flatMap` drop an id for which there is no published pack.
    if (!pack) return [];
    const { name, book, entries } = pack.content;
    const file = packFileOf(pack.content);
    return {
      id: packId,
      name,
      desc: CATALOGUE.find(({ assetId }) => assetId === packId)?.subtitle,
      fileName: `${packId}.json`,
      dir: `books/${packId}`,
      version: pack.version,
      size: file.length,
      md5: pack.md5 ?? createHash('md5').update(file).digest('hex'),
      kind: 'free',
      book: book?.chapters.length ?? 0,
      entries: entries?.length ?? 0,
    };
  });
}

function sendJson(data: unknown): Sending {
  return (response) => {
    response.setHeader('Content-Type', 'application/json; charset=utf-8');
    response.end(JSON.stringify(data));
  };
}

/** Sends the whole file, or the rest of it if the client has already received a part. */
function sendFile(file: Buffer, range = ''): Sending {
  // Understands only an open range such as `bytes=40-`. Of a file of 100 bytes that sends the last
  // 60 with status 206 and `bytes 40-99/100`. Any other form, or no header, gives 0 and thus the
  // whole file.
  const start = Number(/^bytes=(\d+)-$/.exec(range)?.[1] ?? 0);
  return (response) => {
    if (start > 0) {
      response.statusCode = start < file.length ? 206 : 416;
      response.setHeader('Content-Range', `bytes ${start}-${file.length - 1}/${file.length}`);
    }
    response.setHeader('Content-Length', Math.max(0, file.length - start));
    response.end(file.subarray(start));
  };
}

const sendNothing: Sending = (response) => {
  response.statusCode = 404;
  response.end();
};
