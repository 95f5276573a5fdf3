/*
 * Packs a folder into a ZIP archive with Node.js's own modules. `zipFolder` pipes the generator
 * `piecesOf` into the archive, which yields a header and the compressed body for one file after
 * another. Meanwhile it collects a directory entry for each file in memory. The directory and the
 * end record come last, because they hold offsets and sizes that are known only then.
 */
import { createWriteStream, readdirSync, statSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import path from 'node:path';
import { pipeline } from 'node:stream/promises';
import { promisify } from 'node:util';
import { crc32, deflateRaw } from 'node:zlib';

const deflate = promisify(deflateRaw);

const VERSION = 20;
const UTF8_NAMES = 0x800;
const DEFLATED = 8;
/** Marks the permissions of the files as those of Unix. */
const MADE_ON_UNIX = 3;
const REGULAR_FILE = 0o100000;

/** Packs a folder into an archive, with the folder's name and the permissions of its files. */
export async function zipFolder(folder, archive) {
  await pipeline(() => piecesOf(folder), createWriteStream(archive));
}

async function* piecesOf(folder) {
  const top = path.dirname(folder);
  const time = dosTime(new Date());
  // Compressed in parallel, because the largest file takes as long as all others together.
  const packed = filesIn(folder).map((file) => ({ file, ready: pack(file) }));
  const list = [];
  let at = 0;
  for (const { file, ready } of packed) {
    // Waits in list order, so the archive is sorted by path whichever file is compressed first.
    const { body, size, sum } = await ready;
    const name = Buffer.from(path.relative(top, file).replaceAll(path.sep, '/'));
    // The local header and the directory entry share these 26 bytes. The last two, the length of
    // an extra field, stay zero.
    const facts = Buffer.alloc(26);
    facts.writeUInt16LE(VERSION, 0);
    facts.writeUInt16LE(UTF8_NAMES, 2);
    facts.writeUInt16LE(DEFLATED, 4);
    facts.writeUInt32LE(time, 6);
    facts.writeUInt32LE(sum, 10);
    facts.writeUInt32LE(body.length, 14);
    facts.writeUInt32LE(size, 18);
    facts.writeUInt16LE(name.length, 22);
    const head = Buffer.concat([Buffer.from('PK\x03\x04'), facts, name]);
    const rest = Buffer.alloc(14);
    // The Unix mode belongs in the upper 16 bits: 0o100755 becomes 0x81ED0000. The shift gives a
    // negative number, which `writeUInt32LE` would refuse, so `>>> 0` makes it unsigned.
    rest.writeUInt32LE(((REGULAR_FILE | (statSync(file).mode & 0o777)) << 16) >>> 0, 6);
    rest.writeUInt32LE(at, 10);
    list.push(Buffer.from('PK\x01\x02'), Buffer.from([VERSION, MADE_ON_UNIX]), facts, rest, name);
    at += head.length + body.length;
    yield head;
    yield body;
  }
  const entries = Buffer.concat(list);
  const end = Buffer.alloc(22);
  end.write('PK\x05\x06');
  end.writeUInt16LE(packed.length, 8);
  end.writeUInt16LE(packed.length, 10);
  end.writeUInt32LE(entries.length, 12);
  end.writeUInt32LE(at, 16);
  yield entries;
  yield end;
}

async function pack(file) {
  const content = await readFile(file);
  return { body: await deflate(content), size: content.length, sum: crc32(content) };
}

export function filesIn(folder) {
  return readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => path.join(entry.parentPath ?? entry.path, entry.name))
    .sort();
}

function dosTime(date) {
  // The format counts years from 1980 and stores seconds in steps of two, so 31 seconds become 15
  // steps, or 30 seconds.
  const day = ((date.getFullYear() - 1980) << 9) | ((date.getMonth() + 1) << 5) | date.getDate();
  const time = (date.getHours() << 11) | (date.getMinutes() << 5) | (date.getSeconds() >> 1);
  return ((day << 16) | time) >>> 0;
}
