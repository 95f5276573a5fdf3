/*
 * Checks the macOS boxes with scripts that replace `open` and `osascript`, record their arguments
 * and print a prepared answer. No AppleScript is run: the tests cover the arguments passed and the
 * reading of the output.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, afterEach, expect, test, vi } from 'vitest';
import { macBoxes } from './mac';

const folder = mkdtempSync(path.join(tmpdir(), 'boxes-'));
const seen = path.join(folder, 'seen');
afterEach(() => vi.unstubAllEnvs());
afterAll(() => rmSync(folder, { recursive: true }));

/** Replaces a system program with one that records its arguments and gives this answer. */
function standIn(command: string, output = '', code = 0): void {
  const script = `#!${process.execPath}
require('node:fs').writeFileSync(${JSON.stringify(seen)}, JSON.stringify(process.argv.slice(2)));
process.stdout.write(${JSON.stringify(output)}); process.exit(${code});`;
  writeFileSync(path.join(folder, command), script, { mode: 0o755 });
  vi.stubEnv('PATH', folder);
}
const seenArguments = () => JSON.parse(readFileSync(seen, 'utf8')) as string[];

// An address that isn't http, https or file is left out, so the new instance starts without one.
test.each([
  ['https://a.example/?b=c', ['--args', 'https://a.example/?b=c']],
  ['file:///Users/a/1.html', ['--args', 'file:///Users/a/1.html']],
  ['chrome://newtab/', []],
])('%s opens another instance of the browser', async (address, args) => {
  standIn('open');
  const browser = '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome';
  expect(await macBoxes.passOn?.(browser, address)).toBe(true);
  expect(seenArguments()).toEqual(['-n', '-a', '/Applications/Google Chrome.app', ...args]);
});

test('closing a box chooses nothing, and a box that could not be shown is an error', async () => {
  standIn('osascript', '/Users/a/盘.db\n');
  const filters = [{ name: '数据库', extensions: ['db'] }];
  expect(await macBoxes.openFile({ title: '"打开" & x', filters })).toBe('/Users/a/盘.db');
  // The first two arguments are `-e` and the script text; the rest is what the script sees as
  // `argv`.
  expect(seenArguments().slice(2)).toEqual(['"打开" & x', 'db']);
  // `run` strips the line break, and the empty text that remains means a closed box. Exit code 1
  // below means that none was shown.
  standIn('osascript', '\n');
  expect(await macBoxes.openFile({ title: '打开' })).toBeUndefined();
  standIn('osascript', '', 1);
  await expect(macBoxes.openFile({ title: '打开' })).rejects.toThrow('无法显示文件对话框');
});
