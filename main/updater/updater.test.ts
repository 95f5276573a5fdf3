import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import type { UpdateEvent } from '@vondrel/bridge';
import type { Shell } from '@vondrel/shell';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { tempStore } from '../db/tempStore';
import { renameNew } from '../lib/renameNew';
import { fakeWindows } from '../windows/fakeWindows';
import { openTestFeed } from '../../scripts/package/testFeed';
import { notePendingInstall, verifyPendingInstall } from './pendingInstall';
import { initUpdater } from './updater';
import { openVersions } from './versions';

vi.mock('../lib/renameNew', { spy: true });

let store: ReturnType<typeof tempStore>;
let feed: Awaited<ReturnType<typeof openTestFeed>>;
let application: string;
let versions: ReturnType<typeof openVersions>;

beforeEach(async () => {
  for (const level of ['log', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  store = tempStore();
  feed = await openTestFeed(store.resources);
  writeFileSync(join(store.resources, 'app-update.yml'), feed.config);
  application = join(store.resources, '应用');
  mkdirSync(join(application, 'runtime'), { recursive: true });
  writeFileSync(join(application, 'runtime', 'node'), '#!/bin/sh\n', { mode: 0o755 });
  writeFileSync(join(application, '空'), '');
  versions = openVersions(store.userData);
});

afterEach(async () => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  await feed.close();
  store.remove();
});

function startUpdater({ version = '1.9.0', opens = true } = {}) {
  const windows = fakeWindows();
  const [main] = [windows.create({ width: 1, height: 1, title: '' })];
  const { userData, home, resources, temp } = store;
  const app = { packaged: true, version, paths: { userData, home, resources, temp } };
  const dialogs = { openOutside: async () => opens };
  const updater = initUpdater({ ...windows.shell, app, dialogs } as unknown as Shell);
  const told = () => main.pushed.map(([, event]) => event as UpdateEvent);
  const ended = (type: UpdateEvent['type']) =>
    vi.waitFor(() => expect(told().at(-1)).toMatchObject({ type }), { timeout: 20_000 });
  return { ...updater, told, ended };
}

test('a new version is downloaded and unpacked, with executable programs', async () => {
  await feed.publish('1.10.0', application, '<p>更快&nbsp;了</p>');
  const updater = startUpdater();
  await updater.checkForUpdatesManually();
  await updater.ended('downloaded');
  const link = expect.stringMatching(/^http:.*\/desktop\/1\.10\.0\.zip$/);
  expect(updater.told().filter(({ type }) => type !== 'progress')).toMatchObject([
    { type: 'checking', manual: true, currentVersion: '1.9.0' },
    { type: 'available', version: '1.10.0', releaseNotes: '更快 了', downloadUrl: link },
    { type: 'downloaded', version: '1.10.0' },
  ]);
  const program = join(versions.folderOf('1.10.0'), 'runtime', 'node');
  expect(readFileSync(program, 'utf8')).toBe('#!/bin/sh\n');
  // Windows has no such file modes.
  expect(statSync(program).mode & 0o777).toBe(process.platform === 'win32' ? 0o666 : 0o755);
  const pending = readFileSync(join(store.userData, 'update-pending.json'), 'utf8');
  expect(JSON.parse(pending)).toEqual({ targetVersion: '1.10.0' });

  feed.asked = [];
  await updater.checkForUpdatesManually();
  await updater.ended('downloaded');
  expect(feed.asked).toHaveLength(1);
});

const changed = (file: string, from: string, to: string) =>
  writeFileSync(file, readFileSync(file, 'latin1').replace(from, to), 'latin1');

test.each<[string, RegExp, (archive: string) => unknown]>([
  ['an archive with another byte', /不符/, (archive) => changed(archive, 'node', 'nude')],
  ['a feed with another byte', /签名不符/, () => changed(feed.feedFile, '1.10.0', '1.11.0')],
  [
    'a feed signed by somebody else',
    /签名不符/,
    async () => {
      const other = await openTestFeed(join(store.resources, 'other'));
      await other.publish('1.10.0', application);
      writeFileSync(feed.feedFile, readFileSync(other.feedFile));
      await other.close();
    },
  ],
  ['something else than a feed', /无法读取/, () => writeFileSync(feed.feedFile, '<html>')],
])('nothing is installed from %s', async (_, reason, spoil) => {
  await spoil(await feed.publish('1.10.0', application));
  const updater = startUpdater();
  await updater.checkForUpdatesManually().catch(() => {});
  await updater.ended('error');
  expect(updater.told().at(-1)).toMatchObject({ message: expect.stringMatching(reason) });
  // The user must not be offered the download link either.
  expect(updater.told().at(-1)).toHaveProperty('downloadUrl', undefined);
  expect(await updater.openDownloadUrl()).toMatchObject({ ok: false });
  expect(versions.list()).toEqual([]);
});

test('an older version is not offered', async () => {
  await feed.publish('1.9.0', application);
  const updater = startUpdater({ version: '1.10.0' });
  await updater.checkForUpdatesManually();
  expect(updater.told().at(-1)).toMatchObject({ type: 'not-available', manual: true });
});

test('an interrupted download continues where it stopped', async () => {
  await feed.publish('1.10.0', application);
  feed.breaksAfter = 100;
  const updater = startUpdater();
  await updater.checkForUpdatesManually();
  await updater.ended('error');
  expect(updater.told().at(-1)).toMatchObject({
    message: '与更新服务器的连接中断了',
    manual: false,
  });
  feed.breaksAfter = undefined;
  await updater.downloadUpdate();
  expect(feed.asked.at(-1)).toBe('1.10.0.zip bytes=100-');
  expect(versions.list()).toEqual(['1.10.0']);
});

test('an update for which the disk has no room gives back what it has taken', async () => {
  await feed.publish('1.10.0', application);
  const full = Object.assign(new Error('no space left on device'), { code: 'ENOSPC' });
  vi.mocked(renameNew).mockRejectedValueOnce(full);
  const updater = startUpdater();
  await updater.checkForUpdatesManually();
  await updater.ended('error');
  expect(readdirSync(versions.folder)).toEqual([]);
});

test('a version that did not start is downloaded again only when the user asks for it', async () => {
  await feed.publish('1.10.0', application);
  mkdirSync(versions.folder, { recursive: true });
  versions.noteFailure('1.10.0');
  const updater = startUpdater();
  await updater.checkForUpdatesManually();
  expect(updater.told().at(-1)).toMatchObject({ type: 'available' });
  expect(feed.asked).toHaveLength(1);
  await updater.downloadUpdate();
  expect(versions.list()).toEqual(['1.10.0']);
  expect(versions.hasFailed('1.10.0')).toBe(false);
});

test('an automatic check that fails is repeated once, half an hour later', async () => {
  await feed.close();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const updater = startUpdater();
  const errors = () => updater.told().filter(({ type }) => type === 'error').length;
  const failures = async (count: number) => {
    while (errors() < count) await new Promise((resolve) => setImmediate(resolve));
  };
  await expect(updater.checkForUpdatesManually()).rejects.toThrow('ECONNREFUSED');
  expect(vi.getTimerCount()).toBe(0);
  updater.startAutoCheck();
  vi.advanceTimersByTime(5000);
  await failures(2);
  vi.advanceTimersByTime(30 * 60_000);
  await failures(3);
  expect(vi.getTimerCount()).toBe(0);
});

test.each([
  ['terminated', 'UND_ERR_SOCKET', 'other side closed', /^与更新服务器的连接中断了/],
  ['fetch failed', 'UND_ERR_SOCKET', 'other side closed', /^与更新服务器的连接中断了/],
  ['fetch failed', 'DEPTH_ZERO_SELF_SIGNED_CERT', 'self-signed certificate', /证书没有通过验证/],
  ['fetch failed', 'CERT_HAS_EXPIRED', 'certificate has expired', /证书没有通过验证/],
  // The page has its own messages for these.
  ['fetch failed', 'ENOTFOUND', 'getaddrinfo ENOTFOUND a.example', /^getaddrinfo ENOTFOUND/],
])(
  'a check that fails with %j (%s) gives a message for the user',
  async (message, code, reason, told) => {
    const cause = Object.assign(new Error(reason), { code });
    vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError(message, { cause }));
    const updater = startUpdater();
    await expect(updater.checkForUpdatesManually()).rejects.toThrow(told);
    expect(updater.told().at(-1)).toMatchObject({
      type: 'error',
      message: expect.stringMatching(told),
    });
  },
);

test('the download page is opened, or the user is told why not', async () => {
  await feed.publish('1.10.0', application);
  const updater = startUpdater({ opens: false });
  expect(await updater.openDownloadUrl()).toMatchObject({
    error: expect.stringMatching(/尚未发现/),
  });
  await updater.checkForUpdatesManually();
  await updater.ended('downloaded');
  expect(await updater.openDownloadUrl()).toMatchObject({
    error: expect.stringMatching(/^打开下载页失败/),
  });
});

test('a build without an address says so', async () => {
  rmSync(join(store.resources, 'app-update.yml'));
  const updater = startUpdater();
  await updater.checkForUpdatesManually();
  expect(updater.told()).toMatchObject([{ type: 'error', message: '此版本没有配置更新地址' }]);
});

test.each([
  ['1.9.0', ['本次更新（v1.10.0）没有安装成功']],
  ['1.10.0', []],
  // The user has unpacked a newer version by hand.
  ['1.11.0', []],
])('after an update to 1.10.0, a start of %s tells once: %j', (version, expected) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const told: string[] = [];
  const showMessageBox = async ({ message }: { message: string }) => told.push(message);
  const app = { version, paths: { userData: store.userData } };
  mkdirSync(store.userData, { recursive: true });
  notePendingInstall(store.userData, '1.10.0');
  for (let start = 0; start < 2; start++)
    verifyPendingInstall({ app, dialogs: { showMessageBox } } as unknown as Shell);
  expect(told).toEqual(expected);
});

test('when a version has opened its window, the one before it is kept and older ones are deleted', async () => {
  for (const version of ['1.2.0', '1.9.0', '1.10.0', '1.11.0', '1.12.0'])
    mkdirSync(versions.folderOf(version), { recursive: true });
  await versions.noteWindow('1.2.0');
  await versions.noteWindow('1.9.0');
  versions.noteFailure('1.11.0');
  await versions.noteWindow('1.10.0');
  expect(versions.list()).toEqual(['1.12.0', '1.10.0', '1.9.0']);
  expect(versions.hasFailed('1.11.0')).toBe(true);
  expect(existsSync(join(versions.folder, '1.2.0.worked'))).toBe(false);
});
