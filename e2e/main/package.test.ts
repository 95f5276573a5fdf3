/*
 * Builds the real package, moves it to a path with a space and Chinese characters, and runs it to
 * check updates, the return to an older version and the messages shown when a start fails. `start`
 * launches it and gathers its output, `processes` finds what is running, and `endAll` kills that
 * after each test. The tests share the `versions` folder and must run in order: the first brings
 * in 99.0.0, later ones copy or rename it, and the last deletes the folder.
 */
import { spawn, spawnSync } from 'node:child_process';
import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { once } from 'node:events';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { openTestFeed } from '../../scripts/package/testFeed';
import { makePackage } from '../../scripts/package/makePackage.mjs';

const root = mkdtempSync(path.join(tmpdir(), 'vondrel-package-'));
const installed = path.join(root, '我的 应用');
const data = path.join(root, 'home', '.config', 'Vondrel');
const versions = path.join(data, 'versions');

beforeAll(async () => {
  const [folder = ''] = await makePackage(path.join(root, 'release'), { url: '' });
  // The package has to work from a place other than the one it was built in.
  renameSync(folder, installed);
}, 300_000);
afterEach(endAll);
afterAll(() => rmSync(root, { recursive: true, force: true, maxRetries: 5 }));

/**
 * Starts the package as on a computer that has only a browser. VONDREL_USER_DATA and VDL_API_ENV
 * must have no effect on it.
 */
function start(more: Record<string, string> = {}) {
  // `env` replaces the environment of the test run instead of adding to it. `more` is spread last,
  // so a test can override even `PATH`.
  const app = spawn(path.join(installed, 'Vondrel'), {
    env: {
      HOME: path.join(root, 'home'),
      PATH: '/usr/sbin:/usr/bin:/sbin:/bin',
      VONDREL_USER_DATA: path.join(root, 'elsewhere'),
      VDL_API_ENV: 'local',
      ...more,
    },
    stdio: ['ignore', 'pipe', 'pipe'],
  });
  let said = '';
  // Both streams go into one text, so a test need not know which of them carries a message.
  // Reading them also keeps the application from stalling on a full pipe.
  for (const stream of [app.stdout, app.stderr])
    stream.setEncoding('utf8').on('data', (text: string) => (said += text));
  // `said` is a function because the text keeps growing after `start` returns. `ended` begins to
  // wait at once, so a quick exit is not missed.
  return { said: () => said, ended: once(app, 'exit') };
}

/** Processes with this test's folder in their command line. */
function processes(): string[] {
  const { stdout } = spawnSync('ps', ['-eo', 'pid=,args='], { encoding: 'utf8' });
  return stdout.split('\n').filter((line) => line.includes(root));
}
const runtimes = () => processes().filter((line) => line.includes(`/runtime/node ${root}`));

/** Kills all processes at once, as a power cut would. */
async function endAll(): Promise<void> {
  // `parseInt` reads the id at the start of the line and stops at the space: " 812 /tmp/x" gives
  // 812. With nothing to kill the command fails, but `spawnSync` reports that in its result and
  // does not throw.
  spawnSync('kill', ['-9', ...processes().map((line) => String(Number.parseInt(line, 10)))]);
  await expect.poll(processes).toEqual([]);
}

/**
 * Gives the time of the version's `.worked` file, or undefined if there is none. A changed time
 * shows that the version has worked again, which is why tests compare it before and after a start.
 */
const windowOf = (version: string) =>
  statSync(path.join(versions, `${version}.worked`), { throwIfNoEntry: false })?.mtimeMs;
/** A slow computer needs long to unpack a version. */
const within = { timeout: 100_000 };

test('a package runs on its own, downloads an update and starts it after a kill', async () => {
  const next = path.join(root, 'Vondrel');
  cpSync(installed, next, { recursive: true });
  writeFileSync(path.join(next, 'package.json'), '{ "version": "99.0.0", "type": "module" }');
  const feed = await openTestFeed(root);
  await feed.publish('99.0.0', next);
  // The feed opens after the package was built, so its settings are written into the installed
  // folder before the first start.
  writeFileSync(path.join(installed, 'dist', 'app-update.yml'), feed.config);

  const first = start();
  await expect.poll(() => existsSync(path.join(versions, '99.0.0')), within).toBe(true);
  expect(first.said()).toContain('接口环境: prod → ');
  expect(existsSync(path.join(root, 'elsewhere'))).toBe(false);
  // A second start only wakes the running application; it must not try the new version yet.
  const again = start();
  await expect.poll(again.said, within).toContain('已经在运行');
  await expect.poll(runtimes).toHaveLength(1);
  expect(existsSync(path.join(versions, '99.0.0.tried'))).toBe(false);
  await endAll();
  start();
  await expect.poll(() => windowOf('99.0.0'), within).toBeDefined();
  // The running Node must come from the downloaded version's own folder, not from the installed
  // one.
  await expect
    .poll(runtimes)
    .toEqual([expect.stringContaining(path.join(versions, '99.0.0', 'runtime'))]);
  await feed.close();
}, 300_000);

test('if an update ends before its window opens, the older version starts instead', async () => {
  const broken = path.join(versions, '99.1.0');
  mkdirSync(path.join(broken, 'runtime'), { recursive: true });
  // This runtime exits with 0 at once, so even a successful exit counts as a failed update if no
  // window came first.
  writeFileSync(path.join(broken, 'runtime', 'node'), '#!/bin/sh\nexit 0', { mode: 0o755 });
  writeFileSync(path.join(data, 'update-pending.json'), '{ "targetVersion": "99.1.0" }');
  const before = windowOf('99.0.0');
  const first = start();
  await expect.poll(() => windowOf('99.0.0'), within).not.toBe(before);
  await expect.poll(first.said).toContain('本次更新（v99.1.0）没有安装成功');
  await endAll();
  const second = start();
  // Waiting for ordinary output comes first; the negative check below would also pass on a text
  // that is still empty.
  await expect.poll(second.said, within).toContain('接口环境');
  expect(second.said()).not.toContain('没有安装成功');
}, 300_000);

test.each<[string, (script: string) => void]>([
  ['fails', (script) => writeFileSync(script, "throw new Error('意外');")],
  ['is missing', (script) => rmSync(script)],
])(
  'if the script of its page %s, the older version starts instead',
  async (_, spoil) => {
    const broken = path.join(versions, '99.1.1');
    cpSync(path.join(versions, '99.0.0'), broken, { recursive: true });
    writeFileSync(path.join(broken, 'package.json'), '{ "version": "99.1.1", "type": "module" }');
    const pages = path.join(broken, 'dist', 'pages');
    // The script's file name is read from the page itself, so the test does not depend on how the
    // build names it.
    const [, script = ''] = /src="(.*?)"/.exec(
      readFileSync(path.join(pages, 'index.html'), 'utf8'),
    )!;
    spoil(path.join(pages, script));
    const before = windowOf('99.0.0');
    const { said } = start();
    await expect.poll(() => windowOf('99.0.0'), within).not.toBe(before);
    expect(said()).toContain('渲染层加载失败');
    expect(windowOf('99.1.1')).toBeUndefined();
    // Both rows of the table use 99.1.1, so the mark of the first must go before the second runs.
    // Without `force`, this also fails if the mark was never written.
    rmSync(path.join(versions, '99.1.1.tried'));
  },
  300_000,
);

test('if no browser works, the user is told once and no version counts as failed', async () => {
  const next = path.join(versions, '99.2.0');
  // The `.worked` file lies beside the folder and keeps its old name, so 99.2.0 starts out as a
  // version that has not yet worked.
  renameSync(path.join(versions, '99.0.0'), next);
  writeFileSync(path.join(next, 'package.json'), '{ "version": "99.2.0", "type": "module" }');
  const boxes = path.join(root, 'boxes');
  writeFileSync(path.join(root, 'zenity'), `#!/bin/sh\necho "$@" >> "${boxes}"`, { mode: 0o755 });
  const desktop = { DISPLAY: ':none', PATH: `${root}:/usr/bin:/bin` };
  // The three browsers exit with success, exit with an error, and do not exist.
  for (const VONDREL_BROWSER of ['/usr/bin/true', '/usr/bin/false', '/nowhere/browser']) {
    rmSync(boxes, { force: true });
    const { ended } = start({ ...desktop, VONDREL_BROWSER });
    expect(await ended).toEqual([1, null]);
    // `.` does not match a line break, so a second box would add a line and break the match.
    expect(readFileSync(boxes, 'utf8')).toMatch(/^--error .*浏览器.*\n$/);
  }
  // With the usual environment 99.2.0 must still be tried and work, which shows that the three
  // failed starts were not held against it.
  start();
  await expect.poll(() => windowOf('99.2.0'), within).toBeDefined();
}, 300_000);

test('a package with missing files says so', async () => {
  // With the downloaded versions gone, the installed folder has to start itself, and there a
  // module is missing.
  rmSync(versions, { recursive: true });
  rmSync(path.join(installed, 'node_modules', 'better-sqlite3'), { recursive: true });
  const { said, ended } = start();
  expect(await ended).toEqual([1, null]);
  expect(said()).toContain('程序文件不完整');
});
