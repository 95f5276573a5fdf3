/*
 * Runs the Linux boxes against small Node scripts that take the place of zenity, kdialog and
 * xdg-open. A script from `standIn` writes its arguments to one shared file and prints a prepared
 * answer, so a test can check both what the program received and what the caller gets back. One
 * test starts a second process instead, to see what happens to an open box when that process ends.
 */
import { spawnSync } from 'node:child_process';
import { chmodSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, afterEach, expect, test, vi } from 'vitest';
import { linuxBoxes } from './linux';

const folder = mkdtempSync(path.join(tmpdir(), 'boxes-'));
const seen = path.join(folder, 'seen');
afterEach(() => vi.unstubAllEnvs());
afterAll(() => rmSync(folder, { recursive: true }));

/** Replaces a system program with one that records its arguments and gives this answer. */
function standIn(command: string, output: string, code = 0): void {
  // The first line names Node by its full path, since PATH is about to hold nothing but this
  // folder.
  const script = `#!${process.execPath}
require('node:fs').writeFileSync(${JSON.stringify(seen)}, JSON.stringify(process.argv.slice(2)));
process.stdout.write(${JSON.stringify(output)}); process.exit(${code});`;
  // zenity is tried before kdialog, so one left over from an earlier call would answer in
  // kdialog's place.
  rmSync(path.join(folder, 'zenity'), { force: true });
  rmSync(path.join(folder, 'kdialog'), { force: true });
  writeFileSync(path.join(folder, command), script);
  chmodSync(path.join(folder, command), 0o755);
  vi.stubEnv('PATH', folder);
}
const seenArguments = () => JSON.parse(readFileSync(seen, 'utf8')) as string[];

const NASTY = '$(touch /tmp/x); `id` "\' --ok\n<b>';

test.each(['zenity', 'kdialog'])(
  '%s gets texts unchanged, and the file that it prints is the result',
  async (command) => {
    standIn(command, '/home/甲/盘 1.png\n');
    const filters = [{ name: 'PNG 图片', extensions: ['png'] }];
    const file = await linuxBoxes.saveFile({
      title: NASTY,
      defaultPath: '/home/甲/盘.png',
      filters,
    });
    expect(file).toBe('/home/甲/盘 1.png');
    // zenity gets `--title=` and the text as one argument, kdialog gets the title on its own;
    // `endsWith` fits both.
    expect(seenArguments().some((argument) => argument.endsWith(NASTY))).toBe(true);
    standIn(command, '', 1);
    expect(await linuxBoxes.openFile({ title: '打开', filters })).toBeUndefined();
  },
);

// zenity prints the label of an extra button and exits with 1, while kdialog prints the key of the
// menu entry. Both must lead to index 1.
test.each([
  ['zenity', '覆盖\n', 1],
  ['kdialog', '1\n', 0],
])(
  '%s tells which button was pressed, or that the box was closed',
  async (command, output, code) => {
    const box = { title: '提示', message: NASTY, buttons: ['取消', '覆盖', '另存'], cancelId: 0 };
    standIn(command, output, code);
    expect(await linuxBoxes.message(box)).toBe(1);
    // The expected 0 comes from `cancelId`; without it the last button, 2, would be the result.
    standIn(command, '', 1);
    expect(await linuxBoxes.message(box)).toBe(0);
  },
);

test('opening an address resolves to false if no browser takes it', async () => {
  standIn('xdg-open', '', 3);
  expect(await linuxBoxes.openOutside('https://a.example/')).toBe(false);
  standIn('xdg-open', '');
  expect(await linuxBoxes.openOutside('https://a.example/')).toBe(true);
});

test('a box does not outlive the application', async () => {
  // 'open' is written last, when the SIGTERM handler is already in place. The timer keeps the box
  // running meanwhile.
  const box = `#!${process.execPath}
    const note = (text) => require('node:fs').writeFileSync(${JSON.stringify(seen)}, text);
    process.on('SIGTERM', () => { note('closed'); process.exit(); });
    setTimeout(note, 10_000, 'still open');
    note('open');`;
  writeFileSync(path.join(folder, 'zenity'), box);
  chmodSync(path.join(folder, 'zenity'), 0o755);
  // The file must exist before the application first reads it, or that read would throw.
  writeFileSync(seen, '');
  const application = `
    import { readFileSync } from 'node:fs';
    import { runnerImport } from 'vite';
    const { module } = await runnerImport('./shell/src/boxes/linux.ts');
    void module.linuxBoxes.error('提示', '');
    setInterval(() => readFileSync(process.argv[1], 'utf8') === 'open' && process.exit(), 20);`;
  spawnSync(process.execPath, ['--input-type=module', '-e', application, seen], {
    env: { ...process.env, PATH: `${folder}:${process.env.PATH}` },
  });
  // The application has ended by now, but the box may still be handling its signal, hence the
  // polling.
  await expect.poll(() => readFileSync(seen, 'utf8')).toBe('closed');
});

test('without zenity and kdialog no file can be chosen, and the user is told why', async () => {
  vi.stubEnv('PATH', tmpdir());
  await expect(linuxBoxes.openFile({ title: '打开' })).rejects.toThrow('请安装 zenity 或 kdialog');
});
