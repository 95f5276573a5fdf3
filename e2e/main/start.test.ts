/*
 * Starts the built application with a real or scripted browser and follows it to its exit:
 * restarts, a second start, killed processes, crashed pages and browsers that can't be used. The
 * tests share one data folder and run in order, so what one leaves there reaches the next. Tests
 * that need a window use `startForTest`; those whose start must fail spawn `dist/main/index.js`
 * themselves and look at the exit code with the boxes or stderr. All of them need a finished build
 * in `dist`, found from the working directory.
 */
import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { text } from 'node:stream/consumers';
import { expect, test } from 'vitest';
import { startForTest } from '../harness';
import { TestBoxes } from '../harness/boxes';
import { folderOfFile } from '../harness/folders';

/**
 * Besides holding the data, this path is the mark by which `processes` finds what belongs to these
 * tests.
 */
const userData = folderOfFile();

/** What a browser does if the policy `RemoteDebuggingAllowed` is off: it says so and never answers. */
const REFUSAL = `printf '\\nDevTools remote debugging is disallowed by the system admin.\\n' >&2
exec sleep 60`;

/**
 * Loads the module from the build at run time, so the cast supplies the type that a computed
 * import path can't have.
 */
async function browserProgram(): Promise<string> {
  const { findBrowser } = (await import(path.resolve('dist/main/findBrowser.js'))) as {
    findBrowser: () => string;
  };
  return findBrowser();
}

/** Processes with this test's folder in their command line. */
function processes(): string[] {
  // The empty headings (`pid=`, `args=`) suppress the header line, so each line begins with a
  // process id. The test that kills the browser relies on this.
  const { stdout } = spawnSync('ps', ['-eo', 'pid=,args='], { encoding: 'utf8' });
  return stdout.split('\n').filter((line) => line.includes(userData));
}

test('the window has its size, its title and a page that talks to the main process', async () => {
  const app = await startForTest({ userData });
  const page = await app.page();
  // Polled, because the page can be reachable before the window has its final size.
  await expect.poll(() => page.evaluate('[outerWidth, outerHeight]')).toEqual([1460, 905]);
  expect(await page.title()).toBe('Vondrel');
  const runtime = await page.evaluate('desk.versions.runtime');
  expect(runtime).toContain(process.versions.node);
  await page.evaluate(`desk.db.setSetting('test.start', '甲')`);
  expect(await page.evaluate('desk.db.getAllSettings()')).toMatchObject({ 'test.start': '甲' });
  // The next test looks for this entry, so it can't run alone.
  await page.evaluate(`localStorage.setItem('kept', 'yes')`);
  expect(await app.quit()).toBe(0);
  // Helper processes of the browser may outlive the main process for a moment, hence a poll
  // instead of a single look.
  await expect.poll(processes).toEqual([]);
});

test('what a page stored is there after a restart; a second start only wakes the first', async () => {
  const app = await startForTest({ userData });
  const page = await app.page();
  expect(await page.evaluate(`localStorage.getItem('kept')`)).toBe('yes');
  // If the second start stayed open, the timeout would kill it and `status` would be null, so the
  // test fails instead of hanging.
  const second = spawnSync(process.execPath, ['dist/main/index.js'], {
    env: { ...process.env, VONDREL_USER_DATA: userData },
    encoding: 'utf8',
    timeout: 10_000,
  });
  expect([second.status, second.stdout.trim().split('\n')]).toEqual([
    0,
    [expect.stringContaining('已经在运行')],
  ]);
  expect(app.pages()).toHaveLength(1);
  await app.quit();
});

test("a link that the system opens in our browser is passed on to the user's own", async () => {
  const app = await startForTest({ userData });
  const page = await app.page();
  // A session with the whole browser, not with a page: the target it creates is one that the
  // application didn't open itself.
  const system = await page.context().browser()!.newBrowserCDPSession();
  const url = 'https://elsewhere.example/a?b=c';
  await system.send('Target.createTarget', { url });
  const handedOn = [{ box: 'passOn', args: [await browserProgram(), url] }];
  await expect.poll(() => app.boxes.asked).toEqual(handedOn);
  // The stray page must be closed again, and the application's own must survive.
  await expect.poll(() => app.pages()).toEqual([page]);
  expect(await app.quit()).toBe(0);
});

test('the application can start again while its old browser is still closing', async () => {
  const slow = path.join(userData, 'slow browser');
  // Without `exec` the shell stays the parent: it sleeps two more seconds after the real browser
  // has ended, so the process that the application launched is still there when the next start
  // comes.
  writeFileSync(slow, `#!/bin/sh\n"${await browserProgram()}" "$@"\nsleep 2`, { mode: 0o755 });
  const app = await startForTest({ userData, env: { VONDREL_BROWSER: slow } });
  await (await app.page()).close();
  // Until the application has noticed the closed window, a second start would only wake it.
  await expect.poll(() => existsSync(path.join(userData, 'instance'))).toBe(false);
  const next = await startForTest({ userData });
  await next.page();
  // Awaited only after the new window is there, so both starts overlap; the old one must end
  // without taking the new one along.
  await app.exited;
  expect(await next.quit()).toBe(0);
});

test('a browser that ends at its first start is started once more', async () => {
  const starts = path.join(userData, 'starts');
  const handsOver = path.join(userData, 'browser that hands over');
  // The first run leaves one line in `starts`, so the comparison holds and the script ends without
  // a browser. The second run counts two lines, the comparison fails and `exec` runs the real one.
  const script = `#!/bin/sh
echo x >> "${starts}"
[ "$(wc -l < "${starts}")" = 1 ] || exec "${await browserProgram()}" "$@"`;
  writeFileSync(handsOver, script, { mode: 0o755 });
  const app = await startForTest({ userData, env: { VONDREL_BROWSER: handsOver } });
  expect(await (await app.page()).title()).toBe('Vondrel');
  expect(await app.quit()).toBe(0);
  expect(readFileSync(starts, 'utf8')).toBe('x\nx\n');
});

test('in place of a browser that an administrator has restricted, another one is used', async () => {
  const folder = path.join(userData, 'restricted');
  mkdirSync(folder);
  const refuses = `#!/bin/sh\n${REFUSAL}`;
  writeFileSync(path.join(folder, 'chromium'), refuses, { mode: 0o755 });
  // The refusing `chromium` comes first in the search path, and the folder of a working browser
  // follows it.
  const others = [folder, path.dirname(await browserProgram()), process.env.PATH];
  const env = { VONDREL_BROWSER: '', PATH: others.join(path.delimiter) };
  const app = await startForTest({ userData, env });
  expect(await (await app.page()).title()).toBe('Vondrel');
  expect(await app.quit()).toBe(0);
});

test('a failed start closes the browser for good while its error box is still open', async () => {
  const folder = path.join(userData, 'failing');
  mkdirSync(folder);
  writeFileSync(path.join(folder, 'tarnel.db'), 'not a database, and longer than its header');
  const starts = path.join(folder, 'starts');
  const browser = path.join(folder, 'browser');
  // Again no `exec`, so that `ended` is written after the real browser has gone. `began` alone
  // means that it still runs.
  const script = `#!/bin/sh
echo began >> "${starts}"
"${await browserProgram()}" "$@"
echo ended >> "${starts}"`;
  writeFileSync(browser, script, { mode: 0o755 });
  const app = spawn(process.execPath, ['dist/main/index.js'], {
    stdio: ['ignore', 'ignore', 'ignore', 'ipc'],
    env: {
      ...process.env,
      VONDREL_TEST: '1',
      VONDREL_USER_DATA: folder,
      VONDREL_BROWSER: browser,
    },
  });
  const boxes = new TestBoxes(app);
  // Gives false while the file doesn't exist, so that polling goes on instead of failing on a
  // read.
  const log = () => existsSync(starts) && readFileSync(starts, 'utf8');
  // The answer to the error box settles only once the browser has ended. An application that
  // closed its browser after the box would wait for itself here, and the poll would time out.
  boxes.answer('error', async () => {
    await expect.poll(log).toBe('began\nended\n');
  });
  expect(await once(app, 'exit')).toEqual([1, null]);
  expect(boxes.asked).toHaveLength(1);
  // Checked again after the exit: a browser started once more in the meantime would have added
  // another `began`.
  expect(log()).toBe('began\nended\n');
});

test('the main process ends in order when its browser is killed', async () => {
  const app = await startForTest({ userData });
  await app.page();
  // Chromium's helper processes carry `--type=`, the browser process itself doesn't. `parseInt`
  // then reads the id at the start of the line; if no line was found it gives NaN, which
  // `process.kill` rejects.
  const browser = processes().find((line) => !line.includes('--type='));
  process.kill(Number.parseInt(browser ?? '', 10), 'SIGKILL');
  // A null signal shows that the main process ended by itself and wasn't torn down with the
  // browser.
  expect(await app.exited).toEqual({ code: 1, signal: null });
  expect(app.log()).toContain('网页视图已结束（信号 SIGKILL）');
  await expect.poll(processes).toEqual([]);
});

test('no process is left when the main process is killed, and the next start works', async () => {
  const app = await startForTest({ userData });
  await app.page();
  await app.kill();
  await expect.poll(processes).toEqual([]);
  const next = await startForTest({ userData });
  await next.page();
  expect(await next.quit()).toBe(0);
});

test('a crashed page is reloaded; if it crashes again, the user is told', async () => {
  const app = await startForTest({ userData });
  await app.page();
  // `crashPages` resolves to a function; calling that one gives the page that came back.
  const revived = await (await app.crashPages())();
  expect(await revived.evaluate(() => desk.app.isPackaged())).toBe(false);
  expect(app.boxes.asked).toEqual([]);
  const session = await revived.context().newCDPSession(revived);
  // The crashing page can't answer this command properly, so it isn't awaited and its rejection is
  // swallowed.
  void session.send('Page.crash').catch(() => {});
  await expect
    .poll(() => app.boxes.asked)
    .toMatchObject([{ box: 'error', args: ['Vondrel · 界面加载失败', expect.any(String)] }]);
  expect(await app.quit()).toBe(0);
});

// An undefined script means that no file is written at all, while an empty one ends at once. The
// outdated browser answers on descriptor 4, where Chromium's debugging pipe sends its
// zero-terminated messages, and reports 109, below the 125 asked for; `cat` then keeps it alive
// until its input closes.
test.each([
  ['a missing browser', undefined, /^没有找到浏览器：.*。$/],
  ['a browser that ends at once', '', /^浏览器没有能启动.*。$/],
  [
    'a browser that is too old for the pages',
    String.raw`printf '{"id":1,"result":{"product":"Chrome/109.0.5414.120"}}\0' >&4; cat <&3 >&2`,
    /^浏览器的版本太旧.*更新到 125 或更高的版本.*。$/,
  ],
  [
    'a browser that an administrator has restricted',
    REFUSAL,
    /^这台电脑的管理员.*另一种浏览器.*。$/,
  ],
])('%s is reported in one sentence, with exit code 1', async (what, script, sentence) => {
  const browser = path.join(userData, what);
  if (script !== undefined) writeFileSync(browser, `#!/bin/sh\n${script}`, { mode: 0o755 });
  const env = { VONDREL_USER_DATA: userData, VONDREL_BROWSER: browser };
  const app = spawn(process.execPath, ['dist/main/index.js'], {
    stdio: ['ignore', 'ignore', 'pipe', 'ipc'],
    env: { ...process.env, ...env, VONDREL_TEST: '1', VONDREL_SHOW: '' },
  });
  // Both are awaited together: if the exit were listened for only after stderr had ended, the
  // event could already be over.
  const [said, [code]] = await Promise.all([text(app.stderr!), once(app, 'exit')]);
  expect(code).toBe(1);
  // The patterns are anchored and `.` matches no line break, so a second line of output, such as a
  // stack trace, fails the test.
  expect(said.trim()).toMatch(sentence);
});
