/*
 * Checks containers from their bytes to the served picture: parsing, writing the assets,
 * installing a download and answering asset requests. Small builders put containers together byte
 * by byte, so that single faults can be placed in them. Each test gets a newly opened test source,
 * which is closed afterwards.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { SchemeAnswer } from '@vondrel/shell';
import { writeContainerAssets } from './assets';
import { handleKbAssetProtocol } from './assetScheme';
import { parsePackContainer } from './container';
import { getPackBook } from './content';
import { downloadPack } from './download';
import { openTestSource } from './testSource';

const uint32 = (value: number) => Buffer.from(Uint32Array.of(value).buffer);
const sized = (text: string) => Buffer.concat([uint32(Buffer.byteLength(text)), Buffer.from(text)]);
/**
 * `count` can differ from the real number of assets, to declare more pictures than follow.
 */
const container = (json: string, assets: [path: string, data: string][], count = assets.length) =>
  Buffer.concat([
    Buffer.from('VDKP\u0001'),
    sized(json),
    uint32(count),
    ...assets.flatMap((asset) => asset.map(sized)),
  ]);

test('a container gives its content and its pictures', () => {
  // The paths are untidy on purpose: empty parts and `.` must vanish, and a backslash must become
  // a slash.
  const bytes = container('{"name":"书"}', [
    ['/img//./a.png', '甲'],
    ['img\\b.png', ''],
  ]);
  expect(parsePackContainer(bytes)).toEqual({
    json: { name: '书' },
    assets: [
      { rel: 'img/a.png', data: Buffer.from('甲') },
      { rel: 'img/b.png', data: Buffer.from('') },
    ],
  });
  expect(parsePackContainer(container('{}', []))).toEqual({ json: {}, assets: [] });
});

/**
 * This has 15 bytes: 9 of head, 2 of content and 4 for the count. Cut to 8 it lacks a full head;
 * cut to 12 it keeps one byte of the count.
 */
const least = container('{}', []);
test.each([
  ['a short file', least.subarray(0, 8), '文件头不符'],
  ['another kind of file', Buffer.from('{"entries":[]}'), '文件头不符'],
  ['a later version', Buffer.from('VDKP\u0002\0\0\0\0\0\0\0\0'), '不支持的版本 2'],
  ['a length beyond the end', Buffer.from('VDKP\u0001\xff\0\0\0{}', 'latin1'), '正文不完整'],
  ['no number of pictures', least.subarray(0, 12), '资源数不完整'],
  ['fewer pictures than said', container('{}', [['a', 'b']], 3), '资源头不完整'],
  ['one byte too many', Buffer.concat([least, Buffer.from('x')]), '末尾多出 1 字节'],
  ['a path that leads away', container('{}', [['img/../a.png', '']]), '非法资源路径: img/../a.png'],
])('%s is refused', (_, bytes, message) => {
  expect(() => parsePackContainer(bytes)).toThrow(message);
});

let source: Awaited<ReturnType<typeof openTestSource>>;
beforeEach(async () => (source = await openTestSource()));
afterEach(() => source.close());

test('a picture that cannot be written does not affect the others', async () => {
  const data = Buffer.from('x');
  // The empty path means the folder itself, and `a/b` needs a folder where the file `a` was just
  // written. So `a` and `c` remain, which makes 2.
  const assets = ['', 'a', 'a/b', 'c'].map((rel) => ({ rel, data }));
  const { written, failed } = await writeContainerAssets(source.userData, assets);
  expect([written, failed.map(({ rel }) => rel), failed[0]?.error]).toEqual([
    2,
    ['', 'a/b'],
    '路径越界',
  ]);
});

test('a downloaded container is unpacked, and its pictures are served', async () => {
  const book = { title: '图说', chapters: [] };
  const drawing = '<svg xmlns="http://www.w3.org/2000/svg"/>';
  const pictures: [string, string][] = [
    ['img/a b.svg', drawing],
    ['A.JSON', 'no'],
  ];
  source.publish('a', container(JSON.stringify({ book }), pictures));
  // This picture isn't in the container, so only the content source can supply it.
  source.put('books/a/img/far.png', 'far');
  await downloadPack('a');
  expect(getPackBook('a')).toEqual(book);
  // Where the file system ignores case, `A.JSON` names the same file as `a.json`. The picture must
  // not replace the pack's content.
  expect(readFileSync(join(source.userData, 'knowledge/a/a.json'), 'utf8')).toContain('图说');

  let serve!: (url: string) => SchemeAnswer | Promise<SchemeAnswer>;
  handleKbAssetProtocol({ handle: (_, handler) => (serve = handler) });
  const ask = async (url: string) => {
    const { status, contentType, body } = await serve(url);
    return [status, contentType, Buffer.from(body ?? '').toString()];
  };
  expect(await ask('vdkb://pack/a/img/a%20b.svg')).toEqual([200, 'image/svg+xml', drawing]);
  expect(await ask('vdkb://pack/a/img/far.png')).toEqual([200, 'image/png', 'far']);
  const plain = 'text/plain';
  expect(await ask('vdkb://pack/a')).toEqual([400, plain, 'bad request']);
  // The last escape is cut short, so `decodeURIComponent` throws and the handler answers with 500.
  expect(await ask('vdkb://pack/a/%E0%A4%A')).toEqual([500, plain, 'error']);
  // These are a path with `..`, a pack that isn't installed, an id that leads upwards, and a plain
  // http address outside the content source.
  for (const path of [
    'a/..%2Fx',
    'unknown/a.png',
    '%2E%2E%2F/installed.json',
    'a/http%3A%2F%2F127.0.0.1%2Fx',
  ])
    expect(await ask(`vdkb://pack/${path}`), path).toEqual([404, plain, 'not found']);
});

test('a faulty container is not installed, nor fetched again', async () => {
  source.publish('a', Buffer.concat([least, Buffer.from('x')]));
  await expect(downloadPack('a')).rejects.toThrow('末尾多出 1 字节');
  // A single request shows that the fault counts as final; an ordinary error would lead to further
  // attempts.
  expect([source.asked.length, getPackBook('a')]).toEqual([1, null]);
});
