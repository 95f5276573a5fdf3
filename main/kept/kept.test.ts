/*
 * Runs the draft store against real SQLite files in a temporary folder that is made and removed
 * around each test. The tests open the store, change it, close it and open it again on the same
 * folder, so what they compare has been through the file and not only through memory. The harder
 * cases work on raw copies of the folder with one block overwritten, and on a second store or a
 * plain SQLite connection beside the first.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openKept } from './kept';

/**
 * How many bytes the damage test overwrites with zeros at a time.
 */
const BLOCK = 4096;

let folder: string;
beforeEach(() => void (folder = mkdtempSync(join(tmpdir(), 'vondrel-kept-'))));
afterEach(() => {
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true, force: true });
});

test('texts are still there after a restart, the latest last', async () => {
  const kept = openKept(folder);
  // Each `keep` runs as far as its first await before the next one is called, so the three texts
  // are written in this order and then share a flush.
  await Promise.all([kept.keep('a', '甲'), kept.keep('b', '乙'), kept.keep('c', '丙')]);
  // A changed key moves to the end: a, b, c becomes c, a once `b` is removed.
  await Promise.all([kept.keep('a', '甲甲'), kept.keep('b', null)]);
  kept.close();
  const again = openKept(folder);
  // Entries are compared instead of the object, since `toEqual` ignores the order of keys.
  expect(Object.entries(again.all())).toEqual([
    ['c', '丙'],
    ['a', '甲甲'],
  ]);
  again.close();
});

test('a start keeps the newest drafts and everything else', async () => {
  const kept = openKept(folder);
  // The session is the oldest key of all, so it would be the first to go if age alone decided.
  const open = kept.keep('vdl.session.v1', '{}');
  const drafts = Array.from({ length: 1010 }, (_, n) => kept.keep(`draft:${n}`, '…'));
  await Promise.all([open, ...drafts]);
  expect(Object.keys(kept.all())).toHaveLength(1011);
  kept.close();
  const again = openKept(folder);
  // Ten of the 1010 drafts are dropped on opening: 1000 drafts and the session remain. The running
  // store above still had all 1011.
  expect(Object.keys(again.all())).toHaveLength(1001);
  expect(again.all()).toMatchObject({ 'vdl.session.v1': '{}', 'draft:1009': '…' });
  again.close();
});

test('any block may be damaged: the file is replaced, and the other texts stay', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  // Returns the store still open, so that the caller decides whether the folder is copied before
  // or after closing. The names alone take 100 × 40 characters × 3 bytes = 12,000 bytes in UTF-8,
  // so the session text spreads over several blocks.
  const fill = async (from: number, until: number) => {
    const kept = openKept(folder);
    const tabs = Array.from({ length: 100 }, (_, n) => ({ id: from + n, name: '客户'.repeat(20) }));
    const changes = [kept.keep('vdl.session.v1', JSON.stringify(tabs))];
    for (let n = from; n < until; n++) changes.push(kept.keep(`draft:${n}`, '字'.repeat(n * 10)));
    await Promise.all(changes);
    return kept;
  };
  (await fill(0, 25)).close();
  const afterQuitting = filesIn(folder);
  const running = await fill(20, 40);
  // The newest texts are only in the log.
  const afterCrash = filesIn(folder);
  // Must come after the copy, because closing moves the log into the file.
  running.close();

  for (const files of [afterQuitting, afterCrash]) {
    for (const [name, content] of Object.entries(files)) {
      for (let at = 0; at < content.length; at += BLOCK) {
        const place = mkdtempSync(join(folder, 'broken-'));
        // `Buffer.from` copies, so the next round starts from whole content again. The end is
        // capped because `fill` rejects one beyond the buffer: 10,000 bytes are broken at 0, 4096
        // and 8192, the last time only up to 10,000.
        const broken = Buffer.from(content).fill(0, at, Math.min(at + BLOCK, content.length));
        for (const [each, whole] of Object.entries({ ...files, [name]: broken }))
          writeFileSync(join(place, each), whole);

        const kept = openKept(place);
        // The first two blocks lead to all others.
        if (at >= 2 * BLOCK)
          expect(Object.keys(kept.all()).length, `${name} ${at}`).toBeGreaterThan(10);
        // The replacement must also take new changes, and what is in memory must match what the
        // next start reads.
        await kept.keep('draft:new', '新');
        const texts = kept.all();
        kept.close();
        const again = openKept(place);
        expect(again.all(), `${name} ${at}`).toEqual(texts);
        again.close();
      }
    }
  }
});

/**
 * Reads every name as a file, so both copies have to be taken before the first `broken-` folder is
 * made in there.
 */
const filesIn = (place: string): Record<string, Buffer> =>
  Object.fromEntries(readdirSync(place).map((name) => [name, readFileSync(join(place, name))]));

test('a locked file is read, and the next change opens it', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const first = openKept(folder);
  await Promise.all([first.keep('a', '甲'), first.keep('b', '乙'), first.keep('c', '丙')]);
  // The file stays locked as long as the first instance is open.
  const kept = openKept(folder);
  expect(kept.all()).toEqual({ a: '甲', b: '乙', c: '丙' });
  // The rejected changes are not lost: they stay in memory and wait for the next write.
  await expect(kept.keep('a', '甲二')).rejects.toThrow('locked');
  await expect(kept.keep('b', null)).rejects.toThrow('locked');
  await first.keep('c', '丙三');
  first.close();
  // This write opens the file, reads `c` as the first store left it, and lays the waiting changes
  // over it: `a` is replaced, `b` removed, `d` added.
  await kept.keep('d', '丁');
  const texts = { a: '甲二', c: '丙三', d: '丁' };
  expect(kept.all()).toEqual(texts);
  kept.close();
  expect(openKept(folder).all()).toEqual(texts);
  // A lock must not be taken for damage, which would put the file aside.
  expect(readdirSync(folder)).not.toContain('drafts.db.damaged');
});

test('another program may read the file', async () => {
  const first = openKept(folder);
  await first.keep('a', '甲');
  first.close();
  const reader = new Database(join(folder, 'drafts.db'));
  expect(reader.prepare('select text from kept').pluck().get()).toBe('甲');
  const kept = openKept(folder);
  await kept.keep('b', '乙');
  expect(kept.all()).toEqual({ a: '甲', b: '乙' });
  // The count is read while the store is still open, so the change is visible to others before
  // closing.
  expect(reader.prepare('select count(*) from kept').pluck().get()).toBe(2);
  reader.close();
  kept.close();
});
