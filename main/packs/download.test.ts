/*
 * Runs downloads against a test source and checks what ends up on disk, in the list of packs and
 * in the progress reports. The source records the requested ranges in `asked` and the reports in
 * `told`; `answers` replaces its replies one request at a time. The tests cover continuing and
 * retrying, refused files and names, deletion during a download, and recovery of a damaged index.
 * Each test starts with a new source.
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getPackBook, getPackEntries } from './content';
import { downloadPack } from './download';
import { installedPack } from './installed';
import { listPacks } from './list';
import { downloadOverflowed } from './receiveFile';
import { deletePack } from './remove';
import { openTestSource } from './testSource';

const ENTRIES = [{ id: '1', section: '甲' }];

let source: Awaited<ReturnType<typeof openTestSource>>;
beforeEach(async () => (source = await openTestSource()));
afterEach(() => source.close());

const folder = (id: string) => join(source.userData, 'knowledge', id);
const stages = () => source.told.map(({ stage }) => stage);
/**
 * Turns success and failure alike into a text, so that a test can start the work now and compare
 * its outcome later.
 */
const messageOf = (work: Promise<unknown>) =>
  work.then(
    () => 'done',
    (error: Error) => error.message,
  );
/**
 * The name must match the one that `download` builds, or the leftover part would not be found.
 */
const partOf = (id: string) => join(folder(id), `.${id}.json.part`);
function leavePart(id: string, part: Buffer | string): void {
  mkdirSync(folder(id), { recursive: true });
  writeFileSync(partOf(id), part);
}

test('a pack is installed, listed, outdated, read without the source and deleted', async () => {
  const book = { title: '书', chapters: [{ no: 1, title: '一' }] };
  source.publish('a', { name: '甲书', entries: ENTRIES, book });
  source.publish('b', ENTRIES, { required: true });
  await Promise.all([downloadPack('a'), downloadPack('b')]);
  expect([getPackEntries('a'), getPackBook('a')]).toEqual([ENTRIES, book]);
  expect([getPackEntries('b'), getPackBook('b')]).toEqual([ENTRIES, null]);

  // Any other version is an update, a lower one too.
  source.publish('a', { book }, { version: '0.9' });
  source.publish('c', {});
  expect(await listPacks()).toMatchObject({
    remoteOk: true,
    list: [
      { id: 'b', status: 'installed', localVersion: '1.0' },
      { id: 'a', status: 'update', localVersion: '1.0', version: '0.9' },
      { id: 'c', status: 'available' },
    ],
  });

  source.isDown = true;
  // The file of `b` is damaged while the source is down. Its record alone keeps it in the list,
  // without a number of entries.
  writeFileSync(join(folder('b'), 'b.json'), '{');
  const { list, remoteOk } = await listPacks();
  expect(remoteOk).toBe(false);
  expect(list).toMatchObject([
    { id: 'a', name: '甲书', status: 'installed', book: 1, entries: 1 },
    { id: 'b', name: 'b', status: 'installed' },
  ]);
  expect(list[1]).not.toHaveProperty('entries');

  await deletePack('a');
  await deletePack('unknown');
  expect([existsSync(folder('a')), installedPack('a'), getPackEntries('a')]).toEqual([
    false,
    undefined,
    [],
  ]);
  expect(installedPack('b')).toBeDefined();
});

test('an interrupted download is continued', async () => {
  const file = source.publish('a', { entries: ENTRIES, filling: 'x'.repeat(900) });
  // The first 300 bytes are already there, so the request must begin at byte 300, while the
  // progress counts them as transferred.
  leavePart('a', file.subarray(0, 300));
  await downloadPack('a', { silent: true });
  expect(source.asked).toEqual(['bytes=300-']);
  expect(source.told[1]).toMatchObject({ stage: 1, transferred: file.length, silent: true });
  expect(stages()).toEqual([0, 1, 2, 3]);
  expect(getPackEntries('a')).toEqual(ENTRIES);
});

test('a download whose connection breaks is continued, in at most three attempts', async () => {
  const file = source.publish('a', { entries: ENTRIES, filling: 'x'.repeat(900) });
  // Announces all remaining bytes but sends only those up to `to`. The connection is cut once the
  // part on disk has that size, which makes the start of the next range predictable.
  const breakAt =
    (from: number, to: number) => (_: unknown, response: import('node:http').ServerResponse) => {
      response.writeHead(from > 0 ? 206 : 200, { 'Content-Length': file.length - from });
      response.write(file.subarray(from, to));
      void vi
        .waitFor(() => expect(statSync(partOf('a')).size).toBe(to), { timeout: 20_000 })
        .finally(() => response.destroy());
    };
  source.answers = [breakAt(0, 100), breakAt(100, 400)];
  await downloadPack('a');
  expect(source.asked).toEqual(['', 'bytes=100-', 'bytes=400-']);

  // A third break uses up the attempts. The part is removed then, but the pack installed by the
  // first download stays.
  source.answers = [breakAt(0, 100), breakAt(100, 400), breakAt(400, 500)];
  expect(await messageOf(downloadPack('a'))).toBe('网络异常，请检查网络后重试');
  expect(readdirSync(folder('a'))).toEqual(['a.json']);
});

// The first part has a plausible length but wrong bytes, so the continued file fails its MD5 check
// and is fetched again from the start. The second leaves nothing to continue, so there is one
// request without a range.
test.each([
  [
    'of a former version',
    (file: Buffer) => Buffer.alloc(300, file.subarray(1)),
    ['bytes=300-', ''],
  ],
  ['as long as the file', (file: Buffer) => file, ['']],
])('a part %s is replaced by a new download', async (_, part, asked) => {
  leavePart('a', part(source.publish('a', { entries: ENTRIES, filling: 'x'.repeat(900) })));
  await downloadPack('a');
  expect(source.asked).toEqual(asked);
});

test('a file that is not the announced one is refused, and the installed one stays', async () => {
  source.publish('a', ENTRIES);
  await downloadPack('a');
  source.publish('a', [], { md5: 'ABCDEF0123456789', version: '2' });
  // `d7517139` begins the MD5 sum of `[]`, the content published here.
  const words = '内容包校验失败：服务器文件与清单不一致（清单 ABCDEF01… / 实际 d7517139…）';
  expect(await messageOf(downloadPack('a'))).toContain(words);
  expect(source.told.at(-1)).toMatchObject({ stage: -1, errorKind: 'verify', percent: 0 });
  // One request belongs to each download: a wrong file that was fetched from its beginning isn't
  // fetched again.
  expect(source.asked).toHaveLength(2);
  expect([getPackEntries('a'), readdirSync(folder('a'))]).toEqual([ENTRIES, ['a.json']]);
});

// A 500 may pass, so it is tried three times; 403 and 404 are final at once.
test.each([
  [500, 3, 'network', '下载失败 HTTP 500'],
  [403, 1, 'http', '下载失败 HTTP 403'],
  [404, 1, 'http', '内容包文件不存在（HTTP 404，可能尚未上传该包文件）'],
])('status %i is tried %i times', async (status, times, errorKind, error) => {
  source.publish('a', ENTRIES);
  source.answers = Array.from(
    { length: times },
    () => (_, response) => void response.writeHead(status).end(),
  );
  expect(await messageOf(downloadPack('a'))).toBe(error);
  expect(source.asked).toHaveLength(times);
  expect(source.told.at(-1)).toMatchObject({ stage: -1, errorKind, error });
});

test('a download that exceeds its announced size is stopped', async () => {
  source.publish('a', 'x'.repeat(5000), { size: 100 });
  // As JSON, the 5000 letters gain two quotation marks, hence 5002 bytes.
  expect(await messageOf(downloadPack('a'))).toMatch(/^内容包下载超出声明大小（已收 5002 字节/);
  expect(source.asked).toHaveLength(1);
  // The pairs mark the edges of the tolerance: with 100,000 bytes announced, 1000 more pass and
  // 1025 don't; with 1,000,000, 10,000 more pass and 10,001 don't. Nine bytes pass even when 0 are
  // announced.
  const allowed = [
    [101_000, 100_000],
    [101_025, 100_000],
    [1_010_000, 1_000_000],
    [1_010_001, 1_000_000],
    [9, 0],
  ];
  expect(allowed.map(([count = 0, size = 0]) => downloadOverflowed(count, size))).toEqual([
    false,
    true,
    false,
    true,
    false,
  ]);
});

test('simultaneous requests share one download, which is stopped before the pack is deleted', async () => {
  source.publish('a', ENTRIES);
  const [one, other] = await Promise.all([downloadPack('a', { silent: true }), downloadPack('a')]);
  // Both callers get the same record from one request. The second call isn't silent, which makes
  // the shared download report openly.
  expect([one, source.asked.length, source.told.at(-1)?.silent]).toEqual([other, 1, false]);

  source.publish('a', [], { version: '2' });
  // The reply never ends, so the update is still running when the pack is deleted.
  source.answers = [(_, response) => response.write('[')];
  const update = messageOf(downloadPack('a'));
  await expect.poll(() => source.asked.length).toBe(2);
  await deletePack('a');
  expect(await update).toBe('内容包已卸载，下载已停止');
  // The last report is the failure, and no late write has brought the folder back.
  expect([stages().at(-1), existsSync(folder('a'))]).toEqual([-1, false]);
});

// As folder names, such ids could lead out of the pack's own folder or meet the index file. Pack
// `a` is installed first to show that neither call touches it.
test.each(['..', '.', '', 'a/b', 'a\\..\\..', 'installed.json', 'C:', '.. '])(
  'a pack with the id "%s" is refused',
  async (id) => {
    source.publish('a', ENTRIES);
    await downloadPack('a');
    // The file name is a valid one, so the refusal must be due to the id.
    source.publish(id, ENTRIES, { fileName: 'x.json' });
    expect(await messageOf(downloadPack(id))).toContain('非法知识包');
    expect(await messageOf(deletePack(id))).toContain('非法知识包');
    expect(getPackEntries('a')).toEqual(ENTRIES);
  },
);

test('a failure of the published list names none of its fields', async () => {
  // One entry without fields spoils the whole list, whichever pack is asked for.
  source.packages.push({} as (typeof source.packages)[number]);
  expect(await messageOf(downloadPack('a'))).toBe('内容清单格式错误');
});

test.each(['../x.json', 'a..b', ''])('a pack file called "%s" is refused', async (fileName) => {
  source.publish('a', ENTRIES, { fileName });
  expect(await messageOf(downloadPack('a'))).toContain('非法包文件名');
  // The name is checked before the first progress report, so nothing has been told.
  expect(source.told).toEqual([]);
});

test('complete packs stay installed if the index is damaged', async () => {
  source.publish('a', { name: '甲书', entries: [{ id: '1' }] });
  source.publish('b', [{ id: '2' }]);
  await downloadPack('a');
  await downloadPack('b');
  const index = join(source.userData, 'knowledge', 'installed.json');
  const before = JSON.parse(readFileSync(index, 'utf8'));
  // The file of `b` is broken as well, so it can't be recovered from its folder and must appear as
  // available later.
  writeFileSync(join(source.userData, 'knowledge', 'b', 'b.json'), '[{');

  // The index is cut off, empty, or valid JSON without records; each must lead to the same
  // recovery.
  for (const damaged of ['{"a": {"id"', '', 'null']) {
    writeFileSync(index, damaged);
    source.isDown = true;
    expect((await listPacks()).list).toMatchObject([
      { id: 'a', name: '甲书', status: 'installed' },
    ]);
    expect(getPackEntries('a')).toEqual([{ id: '1' }]);
    source.isDown = false;
    // With the source back, the lost version is filled in, because the published file is the same
    // as the one on disk.
    expect((await listPacks()).list).toMatchObject([
      { id: 'a', status: 'installed', localVersion: '1.0' },
      { id: 'b', status: 'available' },
    ]);
    // The recovered time comes from the file and may differ from the recorded one, so it is left
    // out of the comparison.
    const { installedAt } = before.a;
    expect({ ...installedPack('a'), installedAt }).toEqual(before.a);
  }
});
