/*
 * Checks what the application logs, asks and reports around its start, with databases that are
 * moved, damaged or refused, a silent browser, and errors that nothing catches. Each test prepares
 * a folder of its own before the start, since the application reads it right then. Starts that
 * reach a window go through `startForTest`, the others through `startInVain`, which gives back the
 * exit code and the boxes shown. Where a state can't be made with files, `before` puts code into
 * the main process ahead of the application's own.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import Database from 'better-sqlite3';
import { describe, expect, test } from 'vitest';
import { startForTest } from '../harness';
import { TestBoxes } from '../harness/boxes';
import { folderOfTest } from '../harness/folders';

const logOf = (userData: string) => readFileSync(path.join(userData, 'logs', 'vdl.log'), 'utf8');

/** Makes the main process run this code before its own. */
const before = (code: string) => ({
  NODE_OPTIONS: `--import=data:text/javascript,${encodeURIComponent(code)}`,
});

/** Runs an application that ends before it opens a window. `answer` is for its first message. */
async function startInVain(userData: string, env: Record<string, string> = {}, answer?: number) {
  const child = spawn(process.execPath, ['dist/main/index.js'], {
    stdio: ['ignore', 'ignore', 'ignore', 'ipc'],
    env: { ...process.env, VONDREL_TEST: '1', VONDREL_USER_DATA: userData, ...env },
  });
  // Attached in the same turn as the spawn, so that no early message from the child is missed.
  const boxes = new TestBoxes(child);
  // Compared with undefined because 0 is a valid answer, too: answers are positions in the list of
  // buttons.
  if (answer !== undefined) boxes.answer('message', answer);
  // Resolves only when the child exits. A start that unexpectedly opened a window would keep the
  // test waiting until its time limit.
  const [code] = (await once(child, 'exit')) as [number | null];
  return { code, boxes: boxes.asked };
}

test('a start is logged in order, and quitting leaves nothing unwritten', async () => {
  const userData = folderOfTest();
  const first = await startForTest({ userData });
  const page = await first.page();
  // Prepares the second start: one note to migrate, the migration marked as not done, and the log
  // switched on. The count of 1 in the expected log line comes from this single note.
  await page.evaluate(async () => {
    await desk.study.addNote('u_1', '紫微在午');
    await desk.db.setSetting('kb.studynote.migrated', '0');
    await desk.db.setSetting('app.log.enabled', '1');
  });
  expect(await first.quit()).toBe(0);

  const second = await startForTest({ userData });
  await second.page();
  expect(await second.quit()).toBe(0);
  const lines = logOf(userData).trim().split('\n');
  // Cuts off the time stamp. The sample serves only for its length of 20 characters, so the real
  // time doesn't matter.
  const told = lines.slice(0, 3).map((line) => line.slice('2026-02-14 09:30:05 '.length));
  expect(told).toEqual([
    '[info] 日志开关已开启',
    '[info] [main] 已迁移 1 条研习笔记到知识库个人笔记',
    `[info] [main] 数据库已初始化: ${path.join(userData, 'tarnel.db')}`,
  ]);
  // SQLite removes its write-ahead file when the last connection closes properly, so a file left
  // here would mean that the database was still open at the exit.
  expect(existsSync(path.join(userData, 'tarnel.db-wal'))).toBe(false);
});

test('the user is told that the database was moved before the window opens', async () => {
  const userData = folderOfTest();
  // Only the file is missing, its folder exists. So the application can go on with this path,
  // unlike in the next test, where the folder `drive` is missing as well.
  const missing = path.join(userData, '移走.db');
  writeFileSync(path.join(userData, 'vdl-db.json'), JSON.stringify({ path: missing }));
  const app = await startForTest({ userData });
  const page = await app.page();
  expect(app.boxes.asked).toMatchObject([
    {
      box: 'message',
      args: [{ title: '数据库文件缺失', detail: expect.stringContaining(missing) }],
    },
  ]);
  expect(await page.evaluate(() => desk.db.getDataPath())).toEqual({
    path: missing,
    configured: true,
  });
  await app.quit();
});

test.each([
  ['that the user has chosen', 'vdl-db.json'],
  ['that was in use', 'vdl-db-last.json'],
])(
  'if the database %s is missing with its drive, the default location is offered',
  async (_, name) => {
    const userData = folderOfTest();
    const away = path.join(userData, 'drive', '命盘.db');
    writeFileSync(path.join(userData, name), JSON.stringify({ path: away }));
    // Leaving at this question is no failure, hence code 0.
    expect(await startInVain(userData)).toMatchObject({
      code: 0,
      boxes: [
        {
          box: 'message',
          args: [{ detail: expect.stringContaining(away), buttons: ['使用默认位置', '退出'] }],
        },
      ],
    });
    // Nothing may be created at the default location before the user has agreed to it.
    expect(existsSync(path.join(userData, 'tarnel.db'))).toBe(false);
  },
);

test('the user is told once that drafts were damaged, and nothing else is concerned', async () => {
  const userData = folderOfTest();
  writeFileSync(path.join(userData, 'drafts.db'), 'no database');
  // Two starts in the same folder: the first must show one box, the second none. `toMatchObject`
  // compares the length of arrays, so the empty list really demands that no box was shown.
  for (const boxes of [[{ args: [{ title: '草稿文件已损坏' }] }], []]) {
    const app = await startForTest({ userData });
    const page = await app.page();
    // Storing a draft must work in both rounds, also right after the damaged file was found.
    await page.evaluate(() => desk.kept.keep('draft:new', '"新"'));
    expect(app.boxes.asked).toMatchObject(boxes);
    await app.quit();
  }
});

// Windows can't run the script that stands for the browser.
describe.skipIf(process.platform === 'win32')('a browser that is silent for a minute', () => {
  // Shortens long waits: 60,000 ms become 300, while 1000 stay 1000. The original function is
  // taken out first, as the replacement would otherwise call itself without end. `before` encodes
  // the code because NODE_OPTIONS is split at blanks.
  const sooner = before(`const { setTimeout } = globalThis;
    globalThis.setTimeout = (call, ms, ...args) => setTimeout(call, ms >= 4000 ? 300 : ms, ...args);`);
  const message = { box: 'message', args: [{ buttons: ['继续等待', '退出'] }] };

  function silentBrowser(userData: string, script: string) {
    const file = path.join(userData, 'silent browser');
    writeFileSync(file, `#!/bin/sh\n${script}`, { mode: 0o755 });
    return { ...sooner, VONDREL_BROWSER: file };
  }

  test('is reported, and its window opens when it answers after all', async () => {
    const userData = folderOfTest();
    const { findBrowser } = (await import(path.resolve('dist/main/findBrowser.js'))) as {
      findBrowser: () => string;
    };
    // One second of silence is longer than the shortened wait of 300 ms, so the question comes
    // before the browser answers.
    const env = silentBrowser(userData, `sleep 1; exec "${findBrowser()}" "$@"`);
    const app = await startForTest({ userData, env });
    expect(await (await app.page()).title()).toBe('Vondrel');
    // Only the first box is compared, since the shortened wait can run out more than once within
    // that second.
    expect(app.boxes.asked[0]).toMatchObject(message);
    expect(await app.quit()).toBe(0);
  });

  test('can be given up', async () => {
    const userData = folderOfTest();
    // With `exec` the sleeping program takes the place of the shell, so ending the browser's
    // process leaves no `sleep` behind.
    const env = silentBrowser(userData, 'exec sleep 60');
    // Answer 1 is the second button, `退出`.
    expect(await startInVain(userData, env, 1)).toMatchObject({ code: 0, boxes: [message] });
  });
});

test('a request handler that cannot be registered stops the start', async () => {
  // Makes a single key fail in whichever Map it is put. Other entries reach the original `set`,
  // called with the right `this` and with its result returned, so the rest of the start runs as
  // usual.
  const failing = before(`const { set } = Map.prototype;
    Map.prototype.set = function (key, value) {
      if (key === 'db.listGroups') throw new Error('处理器注册失败');
      return set.call(this, key, value);
    };`);
  expect(await startInVain(folderOfTest(), failing)).toMatchObject({
    code: 1,
    boxes: [
      {
        box: 'error',
        args: ['Vondrel · 启动失败', expect.stringContaining('\n原因：处理器注册失败\n')],
      },
    ],
  });
});

test.each([
  ['a file in place of the data folder', 'data', ''],
  ['a data folder below a file', 'data', 'deeper'],
  ['a file that is no database', 'tarnel.db', '..'],
])('the error box at the start names %s', async (_what, name, folder) => {
  const file = path.join(folderOfTest(), name);
  writeFileSync(file, 'no database');
  // With `deeper`, the data folder would lie below a file and can't be created. With `..`, the
  // join gives back the test's own folder, in which `tarnel.db` is the broken file. In each case
  // the box must name the file, not just the folder.
  const { code, boxes } = await startInVain(path.join(file, folder));
  expect(boxes).toMatchObject([
    { box: 'error', args: ['Vondrel · 启动失败', expect.stringContaining(file)] },
  ]);
  expect(code).toBe(1);
});

test('a harmful archive is refused at the start, and no longer stops it once it is moved away', async () => {
  const userData = folderOfTest();
  const file = path.join(userData, '名人案例.db');
  const db = new Database(file);
  // This is a valid SQLite file, so it can't be refused as damaged; what counts is its content,
  // where `person_info` is a view.
  db.exec('create table person_group (id); create view person_info as select 1 as id');
  db.close();
  writeFileSync(path.join(userData, 'vdl-db.json'), JSON.stringify({ path: file }));
  const { boxes } = await startInVain(userData);
  expect(boxes).toMatchObject([
    {
      box: 'error',
      args: [
        expect.anything(),
        expect.stringContaining(`请把它移走，换用由本软件保存的库文件（${file}）`),
      ],
    },
  ]);
  // The setting still points to the old path. The next start therefore finds a missing file in an
  // existing folder, which doesn't keep the window from opening.
  renameSync(file, `${file}.away`);
  const app = await startForTest({ userData });
  await app.page();
  await app.quit();
});

// Windows has no signals to trigger the error with.
test.skipIf(process.platform === 'win32')(
  'the application logs uncaught errors and goes on, but ends when its browser dies',
  async () => {
    const userData = folderOfTest();
    // The signals are switches that the test can press from outside: one throws inside a listener,
    // the other leaves a rejected promise without a handler.
    const app = await startForTest({
      userData,
      env: before(`process.on('SIGUSR2', () => { throw new Error('意外'); });
      process.on('SIGWINCH', () => void Promise.reject(new Error('无人处理')));`),
    });
    const page = await app.page();
    // Must come before the signals, or their errors might not reach the log file.
    await page.evaluate(() => desk.log.setEnabled(true));
    process.kill(app.pid, 'SIGUSR2');
    process.kill(app.pid, 'SIGWINCH');
    // The signals are handled in another process at its own pace, so the log is polled.
    await expect.poll(() => logOf(userData)).toContain('[unhandledRejection] 无人处理');
    expect(logOf(userData)).toContain('[error] [uncaughtException] 意外\nError: 意外');
    // An answer from the main process after both errors shows that it still works.
    expect(await page.evaluate(() => desk.app.getVersion())).toMatch(/^\d+\.\d+\.\d+$/);

    // Written just before the crash, to show below that the log is complete even when the
    // application ends this way.
    await page.evaluate(() => desk.log.write('info', '最后一行'));
    const browser = await page.context().browser()?.newBrowserCDPSession();
    // The browser dies from this command instead of answering it, so the outcome is seen through
    // `app.exited`.
    void browser?.send('Browser.crash').catch(() => {});
    expect(await app.exited).toMatchObject({ code: 1 });
    expect(logOf(userData)).toContain('最后一行');
    expect(existsSync(path.join(userData, 'tarnel.db-wal'))).toBe(false);
  },
);
