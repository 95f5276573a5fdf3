import { copyFileSync, statSync } from 'node:fs';
import path from 'node:path';
import { expect, test } from 'vitest';
import { signIn, startForTest } from '../harness';
import { app, page, service, startForFile } from '../harness/forFile';

const [HERS, HIS, THIRD] = ['13800138002', '13800138003', '13800138004'];

startForFile({
  online: true,
  async begin() {
    await signIn(page, service, HERS);
    await page.evaluate(() => desk.auth.setNoteSyncConsent(true));
  },
});

/** Copies the archive that is open, as a user does to back it up. */
async function copyTo(name: string, from = page): Promise<string> {
  const copy = path.join(app.userData, name);
  const { path: file } = await from.evaluate(() => desk.db.getDataPath());
  await expect.poll(() => statSync(`${file}-wal`).size).toBe(0);
  copyFileSync(file, copy);
  return copy;
}

async function open(file: string): Promise<void> {
  app.boxes.answer('openFile', file);
  await Promise.all([
    page.waitForEvent('load'),
    page.evaluate(() => void desk.db.chooseDataPath()),
  ]);
}

/** Presses 上传, then each answer in a dialog of its own, and returns the last line of the result. */
async function upload(...answers: string[]): Promise<string | undefined> {
  await page.getByTitle('档案库').click();
  await page.getByRole('button', { name: '上传', exact: true }).click();
  for (const name of answers) await page.getByRole('dialog').getByRole('button', { name }).click();
  const told = page.getByRole('dialog').filter({ hasText: '上传成功' });
  const text = (await told.locator('.msg-text').textContent()) ?? '';
  await told.getByRole('button', { name: '确定' }).click();
  return text.split('\n').at(-1);
}

/** Replaces texts by others; null deletes the note, and an unknown text adds one. */
const write = (changes: Record<string, string | null>, on = page) =>
  on.evaluate(async (all) => {
    const [person] = await desk.db.listPersons();
    for (const [from, to] of Object.entries(all)) {
      const note = (await desk.db.listNotes(person!.uid)).find((one) => one.note === from);
      if (to === null) await desk.db.deleteNote(note!.id);
      else await desk.db.saveNote(person!.uid, to, note?.id);
    }
  }, changes);

const texts = () =>
  page.evaluate(async () => {
    const [person] = await desk.db.listPersons();
    return (await desk.db.listNotes(person!.uid)).map(({ note }) => note ?? '').sort();
  });

test('notes of a backup that was put back stay, beside the newer ones', async () => {
  await page.evaluate(() =>
    desk.db.addPerson({ name: '李明', gender: 1, bornDate: '1990-01-05 08:30' }),
  );
  await write({ a: '一月', b: '误删', c: '误改' });
  await upload('确定');
  const [first, second] = [await copyTo('1.db'), await copyTo('2.db')];
  await write({ 一月: '一月，二月', 误删: null, 误改: '改坏' });
  await upload('确定');

  await open(first);
  await write({ 一月: '一月，三月' });
  expect(await upload('都留下', '确定')).toBe('批注：上传 3 条、下载 2 条、覆盖 0 条、跳过 0 条');
  const all = ['一月，三月', '一月，二月', '改坏', '误删', '误改'];
  expect(await texts()).toEqual(all.sort());
  expect(await upload()).toContain('已是最新');

  await open(second);
  await upload('以云端为准', '确定');
  expect(await texts()).toEqual(all);
});

test('two who share a computer sync their copies of one file with their own accounts', async () => {
  const { path: hers } = await page.evaluate(() => desk.db.getDataPath());
  const his = await copyTo('his.db');
  const isOfOther = () =>
    page.evaluate(async () => (await desk.auth.comparePersons()).isOfOtherAccount);
  await signIn(page, service, HIS);
  await open(his);
  await upload('确定', '取消');
  expect(await isOfOther()).toBe(false);
  await open(hers);
  expect(await isOfOther()).toBe(true);
  await signIn(page, service, HERS);
  expect(await isOfOther()).toBe(false);
});

test('an archive that was copied to a second computer before its first sync follows', async () => {
  const first = await (await startForTest({ env: service.env })).page();
  await first.evaluate(() =>
    desk.db.addPerson({ name: '李明', gender: 1, bornDate: '1990-01-05 08:30' }),
  );
  await write({ a: '初稿', b: '删掉' }, first);
  await open(await copyTo('second.db', first));
  for (const each of [first, page]) {
    await signIn(each, service, THIRD);
    await each.evaluate(() => desk.auth.setNoteSyncConsent(true));
  }
  const sync = (on: typeof page) => on.evaluate(() => desk.auth.noteSyncRun());
  await sync(first);
  await write({ 初稿: '定稿', 删掉: null }, first);
  await sync(first);
  await write({ c: '新的' });
  await sync(page);
  expect(await texts()).toEqual(['定稿', '新的']);
});
