/*
 * Runs a copy of the built application against a local update server and checks how new versions
 * are found, downloaded, offered and installed, and what the user sees when that fails.
 * `beforeEach` sets up the copy and the server; a test then publishes a version and calls `start`,
 * which fills the `app` and `page` that the dialog helpers use. Publishing has to come first where
 * the application is to find the version by itself.
 */
import { cpSync, mkdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { openTestFeed } from '../../scripts/package/testFeed';
import { type RunningApp, startForTest } from '../harness';
import { letReadClipboard } from '../harness/clipboard';
import { newFolder } from '../harness/folders';
import { removeFolder } from '../harness/removeFolder';
import { tells } from '../harness/shortLived';

/**
 * These four are set anew for each test and shared with the helpers, so the tests here can't run
 * at the same time.
 */
let folder: string;
let feed: Awaited<ReturnType<typeof openTestFeed>>;
let app: RunningApp;
let page: Page;

/** Counts how often the application is started, and lets only the first one run. */
const ENTRY = `import { appendFileSync, readFileSync } from 'node:fs';
const starts = new URL('starts', import.meta.url);
appendFileSync(starts, 'x');
if (readFileSync(starts, 'utf8') === 'x') await import('./dist/main/index.js');`;

/** Each test has its own checkout, because all applications in one share its update settings. */
beforeEach(async () => {
  folder = newFolder();
  // Copied, not linked, because a test may overwrite the preload script or the pages.
  for (const part of ['main', 'pages', 'preload.js'])
    cpSync(path.join('dist', part), path.join(folder, 'dist', part), { recursive: true });
  // On Windows a junction needs no special rights, but its target must be absolute; other systems
  // ignore the type.
  symlinkSync(path.resolve('node_modules'), path.join(folder, 'node_modules'), 'junction');
  mkdirSync(path.join(folder, 'main'));
  writeFileSync(path.join(folder, 'main', 'index.ts'), '');
  // Compared as text, 1.10.0 would come before 1.9.0, so the offers below also depend on comparing
  // the parts as numbers. The module type lets `start.js` use `import` and a top-level `await`.
  writeFileSync(path.join(folder, 'package.json'), '{ "version": "1.9.0", "type": "module" }');
  writeFileSync(path.join(folder, 'start.js'), ENTRY);
  feed = await openTestFeed(folder);
  writeFileSync(path.join(folder, 'dev-app-update.yml'), feed.config);
});

afterEach(async () => {
  // The application goes first, as it may still use the server and the files in the folder. This
  // also runs after tests in which it has already ended.
  await app.quit();
  await feed.close();
  await removeFolder(folder);
});

async function start(env?: Record<string, string>): Promise<void> {
  app = await startForTest({ entry: path.join(folder, 'start.js'), env });
  page = await app.page();
}

test('a window that stays empty offers a new try', async () => {
  const preload = path.join(folder, 'dist', 'preload.js');
  // Cuts the page's patience from 30 seconds to 300 ms. The text must match the built script
  // exactly, otherwise nothing is replaced.
  writeFileSync(
    preload,
    readFileSync(preload, 'utf8').replace('PATIENCE_MS = 3e4', 'PATIENCE_MS = 300'),
  );
  const pages = path.join(folder, 'dist', 'pages');
  const [, name = ''] = /src="(.*?)"/.exec(readFileSync(path.join(pages, 'index.html'), 'utf8'))!;
  const script = readFileSync(path.join(pages, name), 'utf8');
  // A module that waits forever loads without an error, so the page stays empty and only the time
  // limit can notice it.
  writeFileSync(path.join(pages, name), 'await new Promise(() => {});');
  await start();
  const again = page.getByRole('button', { name: '重试' });
  await again.waitFor();
  // Put back before the click, so that the new try loads the working script.
  writeFileSync(path.join(pages, name), script);
  await again.click();
  await page.getByRole('navigation').waitFor();
  expect(await again.count()).toBe(0);
  expect(app.boxes.asked).toEqual([]);
});

/**
 * A function instead of a fixed locator, because `page` has no value until `start` has run.
 */
const dialog = (name: string) => page.getByRole('dialog', { name });
const press = (name: string, box: string) =>
  dialog(box).getByRole('button', { name, exact: true }).click();
const openAbout = () => page.getByRole('navigation').getByRole('button', { name: '关于' }).click();

test('a downloaded version is offered, and starts when the user agrees', async () => {
  await feed.publish('1.10.0', path.join(folder, 'main'), '修正了闰月的大限。\n\n奇门更快了。');
  await start();
  const found = dialog('发现新版本');
  await found.waitFor();
  // `[^]*` also crosses line breaks, which `.` would not. The blank line between the two notes is
  // not shown.
  expect(await found.innerText()).toMatch(/v1\.10\.0[^]*\n修正了闰月的大限。\n奇门更快了。/);
  await press('稍后', '发现新版本');

  await openAbout();
  await press('检查更新', '关于');
  await found.waitFor();
  // The application may quit before the browser confirms the click.
  await press('重启安装', '发现新版本').catch(() => {});
  expect((await app.exited).code).toBe(0);
  // The restart appends a second `x`. `ENTRY` then no longer finds exactly `x` and doesn't load
  // the application, so no second one is left running after the test.
  await expect.poll(() => readFileSync(path.join(folder, 'starts'), 'utf8')).toBe('xx');
});

// Windows can't run the script that stands for the browser.
test.skipIf(process.platform === 'win32')(
  'a version that was downloaded before a slow browser has started is offered, too',
  async () => {
    await feed.publish('1.10.0', path.join(folder, 'main'));
    const { findBrowser } = (await import(path.resolve('dist/main/findBrowser.js'))) as {
      findBrowser: () => string;
    };
    const slow = path.join(folder, 'slow browser');
    writeFileSync(slow, `#!/bin/sh\nsleep 3; exec "${findBrowser()}" "$@"`, { mode: 0o755 });
    // Only waits of exactly 5000 or 10,000 ms shrink to 300, others keep their length. What they
    // trigger thus gets a lead of more than two seconds over the browser, which sleeps for three.
    const sooner = `const { setTimeout } = globalThis;
      globalThis.setTimeout = (call, ms, ...args) =>
        setTimeout(call, ms === 5000 || ms === 10_000 ? 300 : ms, ...args);`;
    await start({
      VONDREL_BROWSER: slow,
      NODE_OPTIONS: `--import=data:text/javascript,${encodeURIComponent(sooner)}`,
    });
    await dialog('发现新版本').waitFor();
    // Exactly three requests with the archive among them once: the late window doesn't cause a
    // second download.
    expect(feed.asked).toEqual([expect.anything(), '1.10.0.zip', expect.anything()]);
  },
);

test('if the download breaks off, the user is told and can try again', async () => {
  await feed.publish('1.10.0', path.join(folder, 'main'));
  feed.breaksAfter = 10;
  await start();
  const failed = dialog('自动更新失败');
  await failed.waitFor();
  expect(await failed.innerText()).toContain('无法自动更新 v1.10.0：与更新服务器的连接中断了');
  // A double click must open the download only once; the expected list has a single entry.
  await dialog('自动更新失败').getByRole('button', { name: '手动下载' }).dblclick();
  await expect
    .poll(() => app.boxes.asked)
    .toMatchObject([{ box: 'openOutside', args: [expect.stringMatching(/1\.10\.0\.zip$/)] }]);
  // The server delivers in full again, so the new try can succeed.
  feed.breaksAfter = undefined;
  await press('重试', '自动更新失败');
  await dialog('发现新版本').waitFor();
});

test('the about dialog checks for updates and shows the result', async () => {
  // The same version as the running one, so there is nothing to offer.
  await feed.publish('1.9.0', path.join(folder, 'main'));
  await start();
  await openAbout();
  const about = dialog('关于');
  const says = (text: string) => about.getByText(text).waitFor();
  await says('版本 1.9.0');
  await letReadClipboard(page);
  // The press is handed over as a function, so that watching can begin before the label `已复制`
  // appears and vanishes again.
  await tells(page, '.modal button', '已复制', () => press('复制', '关于'));
  expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(/^https:/);

  await press('检查更新', '关于');
  await says('已是最新版本 v1.9.0');
  // Nothing listens on the port any more, so the connection is refused. `afterEach` closes the
  // server a second time, which `close` has to bear.
  await feed.close();
  await press('检查更新', '关于');
  await says('连不上更新服务器（连接被拒绝）：');
  await says('请确认网络可用后重试。');
  // Without this file the application has no update source, which must be told apart from a server
  // that can't be reached.
  rmSync(path.join(folder, 'dev-app-update.yml'));
  await press('重试', '关于');
  await says('当前环境未启用更新检查');
});
