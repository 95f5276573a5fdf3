import { copyFileSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { service as calls } from '@vondrel/bridge';
import type { PersonChange } from '@vondrel/bridge';
import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { type RunningApp, signIn, startApp, startForTest } from '../harness';
import { folderOfFile } from '../harness/folders';
import { app, page, service, startForFile } from '../harness/forFile';

const folder = folderOfFile();
let second: RunningApp | undefined;
/** Two computers of one user. */
let one: Page;
let other: Page;

startForFile({
  online: true,
  async open() {
    one = page;
    await second?.quit();
    second = await startApp({ userData: folder, env: service.env });
    other = await second.page();
  },
});
afterAll(() => second?.quit());

/** A dialog's question, and what is pressed in it: a person's version or a button. */
type Answer = [question: RegExp, ...pressed: string[]];

/** Presses 上传 or 下拉, answers the questions in turn and returns the lines of the result. */
async function sync(page: Page, button: string, ...answers: Answer[]) {
  await page.getByTitle('档案库').click();
  await page.getByRole('button', { name: button, exact: true }).click();
  for (const [question, ...pressed] of answers) {
    const dialog = page.getByRole('dialog').filter({ hasText: question });
    for (const name of pressed)
      await dialog.getByRole(name.includes('：') ? 'radio' : 'button', { name }).click();
  }
  const told = page.getByRole('dialog').filter({ hasText: /成功|失败|登录|暂无/ });
  const text = (await told.locator('.msg-text').textContent()) ?? '';
  await told.getByRole('button', { name: '确定' }).click();
  return text.split('\n');
}
const notesOf = (page: Page) =>
  page.evaluate(async () => {
    const person = (await desk.db.listPersons()).find(({ name }) => name === '闰四');
    return person ? (await desk.db.listNotes(person.uid)).map(({ note }) => note) : [];
  });

test('usage events are sent together after the login', async () => {
  const count = (times: number) =>
    one.evaluate((n) => {
      while (n-- > 0) desk.track.event('kb_explain_entry', { n });
    }, times);
  const arrived = () => service.db.prepare('select count(*) from usage_event').pluck().get();
  await count(9);
  await signIn(one, service);
  expect(arrived()).toBe(0);
  await count(1);
  await expect.poll(arrived).toBe(10);
});

test('a sync without a login opens the login dialog', async () => {
  expect(await sync(other, '上传')).toEqual(['请先登录（点击左侧菜单底部账号入口登录）']);
  await other.getByPlaceholder(/手机号/).waitFor();
  await signIn(other, service);
  expect(await sync(other, '下拉')).toEqual(['服务器上暂无命盘数据']);
});

test('the button of a finished sync has the focus again, although it was disabled', async () => {
  await sync(other, '下拉');
  const focused = () => other.evaluate(() => document.activeElement?.textContent);
  await expect.poll(focused).toBe('下拉');
});

test('an upload lists incomplete persons, and sends no notes without consent', async () => {
  for (const each of [one, other]) await signIn(each, service);
  await one.evaluate(async () => {
    const group = (await desk.db.listGroups()).find(({ groupName }) => groupName === '客户')!;
    const born = { gender: 1, bornDate: '1990-01-05 08:30', groupId: group.id };
    await desk.db.addPerson({ ...born, name: ' ' });
    const six = await desk.db.addPerson({ ...born, name: '六字', bazi: '己巳丁丑丙戌' });
    // Without statistics, the application would replace the incomplete pillars.
    await desk.db.upsertPersonStat(six.uid, '子', '午');
    await desk.db.addPerson({ ...born, name: '同名' });
    await desk.db.addPerson({ ...born, name: '同名', bornDate: '1991-01-05 08:30' });
    const leap = { dateType: 'CN', monthType: 'RUN', bornDate: '2020-04-01 12:00' } as const;
    const { uid } = await desk.db.addPerson({ ...born, ...leap, name: '闰四' });
    await desk.db.saveNote(uid, '初稿');
  });
  expect(await sync(one, '上传', [/是否开启批注云同步/, '取消'])).toEqual([
    '上传成功，共 4 条命盘已同步到服务器',
    '· 1 条未上传：',
    '   · (未命名)：缺少姓名（云端按姓名匹配，空名会互相覆盖）',
    '· 1 条命例有字段未同步：',
    '   · 六字：八字不是 8 字（去掉空白后 6 字），本次未同步八字',
    '· 注意：本次有 1 组同名命例（共 2 条，如 同名×2），云端按姓名匹配会每组只保留 1 条（本机数据不受影响）',
    '批注：未开启云同步（本次仅同步命盘）',
  ]);
  expect(service.db.prepare('select count(*) from shared_note').pluck().get()).toBe(0);
});

test('a second computer gets each group and person once, with leap months intact', async () => {
  const refuse: Answer = [/是否开启批注云同步/, '取消'];
  expect((await sync(other, '下拉', refuse))[0]).toBe(
    '拉取成功：新增 3 条，跳过 0 条（本地已存在）',
  );
  await other.getByRole('row', { name: /闰四/ }).waitFor();
  const [group, person] = await other.evaluate(async () => {
    const groups = await desk.db.listGroups();
    const persons = await desk.db.listPersons();
    return [
      groups.find(({ groupName }) => groupName === '客户')?.id,
      persons.find(({ name }) => name === '闰四'),
    ];
  });
  expect(person).toMatchObject({
    groupId: group,
    dateType: 'CN',
    monthType: 'RUN',
    bornDate: '2020-04-01 12:00',
  });
  expect((await sync(other, '下拉', refuse))[0]).toBe(
    '拉取成功：新增 0 条，跳过 3 条（本地已存在）',
  );
});

test('notes that are written, changed or deleted on one computer follow on the other', async () => {
  const consent: Answer = [/是否开启批注云同步/, '确定'];
  const start: Answer = [/开始同步/, '确定'];
  const last = async (lines: Promise<string[]>) => (await lines).at(-1);

  expect(await last(sync(one, '上传', consent, start))).toBe(
    '批注：上传 1 条、下载 0 条、覆盖 0 条、跳过 0 条',
  );
  expect(await last(sync(other, '下拉', consent, start))).toContain('下载 1 条');
  expect(await notesOf(other)).toEqual(['初稿']);

  const edit = async (page: Page, text: string | null) =>
    page.evaluate(async (next) => {
      const person = (await desk.db.listPersons()).find(({ name }) => name === '闰四')!;
      const [note] = await desk.db.listNotes(person.uid);
      if (next === null) await desk.db.deleteNote(note!.id);
      else await desk.db.saveNote(person.uid, next, note!.id);
    }, text);
  await edit(other, '定稿');
  await sync(other, '上传', start);
  await sync(one, '下拉', start);
  expect(await notesOf(one)).toEqual(['定稿']);

  await edit(one, '甲');
  // Two edits, so that this version is the later one even within the same second.
  for (const text of ['丙', '乙']) await edit(other, text);
  await sync(one, '上传', start);
  const lost: Answer = [/其中 1 条两端都改过/, '确定'];
  expect(await last(sync(other, '上传', lost))).toContain('覆盖 1 条');
  await sync(one, '下拉', start);
  expect(await notesOf(one)).toEqual(['乙']);

  // If a note is changed here, too, while the question is open, the user is asked again.
  await edit(one, '丁');
  await sync(one, '上传', start);
  const pulled = last(sync(other, '下拉', lost));
  const first = other.getByRole('dialog').filter({ hasText: '下载 1 条' });
  await first.waitFor();
  for (const text of ['己', '戊']) await edit(other, text);
  await first.getByRole('button', { name: '确定' }).click();
  expect(await pulled).toContain('覆盖 1 条');
  await sync(one, '下拉', start);
  expect(await notesOf(one)).toEqual(['戊']);

  await edit(one, null);
  await sync(one, '上传', start);
  const stored = service.db.prepare('select chartKey, chartName, note, deleted from shared_note');
  expect(stored.raw().all()).toEqual([[expect.stringMatching(/^\w{40}$/), '', '', 1]]);
  // The person may have been deleted there too, so the application asks.
  const gone: Answer = [/闰四（1 条）的批注在另一台电脑上全部删除了/, '删除'];
  await sync(other, '下拉', start, gone);
  expect(await notesOf(other)).toEqual([]);
  expect(await last(sync(other, '下拉'))).toBe('批注：已是最新（跳过 1 条）');
});

test('after corrections and a deletion, three computers end up with the same data', async () => {
  const start: Answer = [/开始同步/, '确定'];
  const change = (page: Page, name: string, next: PersonChange | null) =>
    page.evaluate(
      async ([who, what]) => {
        const { uid } = (await desk.db.listPersons()).find((person) => person.name === who)!;
        if (what) await desk.db.updatePerson(uid, what);
        else await desk.db.deletePerson(uid);
      },
      [name, next] as const,
    );
  const differ = (...versions: string[]): Answer => [/两边不同/, ...versions, '确定'];
  const seenBy = (page: Page) =>
    page.evaluate(async () => {
      const persons = (await desk.db.listPersons()).filter(({ name }) => name !== ' ');
      const told = persons.map(async ({ uid, name, bornDate }) => {
        const notes = await desk.db.listNotes(uid);
        return [name, bornDate, ...notes.map(({ note }) => note)].join(' ');
      });
      return (await Promise.all(told)).sort();
    });

  // Persons who share a name are left out of the comparison, so one is renamed.
  await one.evaluate(async () => {
    const [first] = (await desk.db.listPersons()).filter(({ name }) => name === '同名');
    await desk.db.updatePerson(first!.uid, { name: '不同名' });
  });
  await change(one, '六字', { name: '六子', groupId: null });
  await change(other, '闰四', { bornDate: '2020-04-02 12:00' });
  await other.evaluate(async () => {
    const { uid } = (await desk.db.listPersons()).find(({ name }) => name === '闰四')!;
    await desk.db.saveNote(uid, '初二生');
  });
  await sync(other, '上传', differ('闰四：本机'), start);
  await sync(one, '上传', differ('六子：本机', '闰四：云端'), start);
  await change(other, '闰四', null);
  await sync(other, '上传', differ('六字：云端'), start);
  const kept = await sync(one, '下拉', start, [/闰四（1 条）的批注/, '保留']);
  expect(kept.at(-1)).toBe('· 闰四（1 条）的批注已保留，并重新上传');

  const third = await (await startForTest({ env: service.env })).page();
  await signIn(third, service);
  await sync(third, '上传', [/是否开启批注云同步/, '确定'], start);
  for (const page of [third, other]) await sync(page, '下拉', ...(page === other ? [start] : []));
  const expected = ['不同名 ', '六子 ', '同名 ', '闰四 2020-04-02 12:00 初二生'];
  const all = await Promise.all([one, other, third].map(seenBy));
  expect(all[0]).toMatchObject(expected.map((text) => expect.stringContaining(text)));
  expect(all.slice(1)).toEqual([all[0], all[0]]);
});

test('a note edited together with the name of its person does not count as a conflict', async () => {
  const start: Answer = [/开始同步/, '确定'];
  const write = (name: string, text: string) =>
    one.evaluate(
      async ([who, note]) => {
        const { uid } = (await desk.db.listPersons()).find((person) => person.name === '六子')!;
        const [present] = await desk.db.listNotes(uid);
        await desk.db.saveNote(uid, note, present?.id);
        await desk.db.updatePerson(uid, { name: who });
      },
      [name, text] as const,
    );
  await write('六子', '一稿');
  await sync(one, '上传', start);
  await sync(other, '下拉', start);
  await write('六儿', '二稿');
  await sync(one, '上传', [/两边不同/, '六儿：本机', '确定'], start);
  const pulled = await sync(other, '下拉', [/两边不同/, '六子：云端', '确定'], start);
  expect(pulled.at(-1)).toMatch('下载 1 条、覆盖 0 条');
});

test('a version that a computer may never have received is not replaced without a warning', async () => {
  const edit = (page: Page, text: string) =>
    page.evaluate(async (next) => {
      const { uid } = (await desk.db.listPersons()).find(({ name }) => name === '六儿')!;
      const [note] = await desk.db.listNotes(uid);
      await desk.db.saveNote(uid, next, note!.id);
    }, text);
  const run = (page: Page) => page.evaluate(() => desk.auth.noteSyncRun().catch(() => {}));
  const conflicts = (page: Page) =>
    page.evaluate(async () => (await desk.auth.noteSyncPreflight()).counts.overwritten);
  const only = calls.sync.notes;
  const ways = {
    anew: () => signIn(other, service),
    async lostAnswer() {
      service.behave({ only, breaks: true });
      await run(other);
      service.behave({});
    },
    async editedMeanwhile() {
      const held = service.hold(only);
      const running = run(other);
      await held.arrived;
      await edit(other, '其间');
      held.release();
      await running;
    },
  };
  for (const [way, happen] of Object.entries(ways)) {
    await edit(one, way);
    expect([way, await conflicts(one)]).toEqual([way, 0]);
    await run(one);
    await happen();
    // Two edits, so that this version is the later one even within the same second.
    for (const text of ['初', '定']) await edit(other, text);
    expect([way, await conflicts(other)]).toEqual([way, 1]);
    await run(other);
    await run(one);
  }
});

test('of two edits with the same time, both texts stay', async () => {
  const start: Answer = [/开始同步/, '确定'];
  const textsOf = (page: Page, from?: string, to = '') =>
    page.evaluate(
      async ([former, next]) => {
        const { uid } = (await desk.db.listPersons()).find(({ name }) => name === '六儿')!;
        const changed = (await desk.db.listNotes(uid)).find(({ note }) => note === former);
        if (changed) await desk.db.saveNote(uid, next, changed.id);
        return (await desk.db.listNotes(uid)).map(({ note }) => note ?? '').sort();
      },
      [from, to] as const,
    );
  /** Changes the note on both, after it was changed on a computer whose clock is ahead. */
  const edit = async (from: string, ...texts: [string, string]) => {
    service.db.exec('update shared_note set noteTime = noteTime + 600000');
    for (const page of [one, other]) await sync(page, '下拉', start);
    await textsOf(one, from, texts[0]);
    await textsOf(other, from, texts[1]);
  };
  await edit((await textsOf(one))[0]!, '甲', '乙');
  await sync(one, '上传', start);
  expect((await sync(other, '上传', start)).at(-1)).toMatch('上传 1 条、下载 1 条、覆盖 0 条');
  await sync(one, '下拉', start);
  for (const page of [one, other]) expect(await textsOf(page)).toEqual(['乙', '甲']);

  // At the same moment, neither computer knows of the other's text when it begins.
  const run = (page: Page) => page.evaluate(() => desk.auth.noteSyncRun());
  await edit('甲', '丙', '丁');
  await Promise.all([run(one), run(other)]);
  for (const page of [one, other, one]) await run(page);
  for (const page of [one, other]) expect(await textsOf(page)).toEqual(['丁', '丙', '乙']);
});

test('old notes of a backup are given up only after the last question', async () => {
  const backup = await startForTest({ env: service.env });
  const page = await backup.page();
  await signIn(page, service, '13800138005');
  const write = (text: string) =>
    page.evaluate(async (next) => {
      const [person] = await desk.db.listPersons();
      const born = { name: '李明', gender: 1, bornDate: '1990-01-05 08:30' };
      const { uid } = person ?? (await desk.db.addPerson(born));
      const [note] = await desk.db.listNotes(uid);
      await desk.db.saveNote(uid, next, note?.id);
      await desk.auth.setNoteSyncConsent(true);
      await desk.auth.noteSyncRun();
    }, text);
  await write('旧稿');
  const { path: file } = await page.evaluate(() => desk.db.getDataPath());
  const copy = path.join(backup.userData, 'backup.db');
  await expect.poll(() => statSync(`${file}-wal`).size).toBe(0);
  copyFileSync(file, copy);
  await write('新稿');
  backup.boxes.answer('openFile', copy);
  await Promise.all([
    page.waitForEvent('load'),
    page.evaluate(() => void desk.db.chooseDataPath()),
  ]);

  const question = /可能是备份/;
  const cancelled = await sync(page, '上传', [question, '以云端为准'], [/开始同步/, '取消']);
  expect(cancelled.at(-1)).toContain('已取消');
  const done = await sync(page, '上传', [question, '以云端为准'], [/开始同步/, '确定']);
  expect(done.at(-1)).toContain('下载 1 条');
  expect(await sync(page, '上传')).toContain('批注：已是最新（跳过 1 条）');
});

test('an archive is synced with another account only if the user agrees', async () => {
  const phone = '13800138001';
  await signIn(other, service, phone);
  const question = /上次同步的是另一个账号.*研习者8001/s;
  const inAccount = service.db
    .prepare('select count(*) from fate_doc join account on account.id = accountId where phone = ?')
    .pluck();
  for (const name of ['上传', '下拉']) {
    await other.getByTitle('档案库').click();
    await other.getByRole('button', { name, exact: true }).click();
    const dialog = other.getByRole('dialog').filter({ hasText: question });
    await dialog.getByRole('button', { name: '取消' }).click();
    await other.getByRole('button', { name, exact: true, disabled: false }).waitFor();
  }
  expect(inAccount.get(phone)).toBe(0);
  const refuse: Answer = [/是否开启批注云同步/, '取消'];
  await sync(other, '上传', [question, '确定'], refuse);
  expect(inAccount.get(phone)).toBeGreaterThan(0);
  expect((await sync(other, '下拉', refuse))[0]).toContain('拉取成功：新增 0 条');
});

test('an upload fills an emptied account again only if the user agrees', async () => {
  const inAccount = service.db.prepare('select count(*) from fate_doc').pluck();
  service.db.exec('delete from fate_doc');
  const failure = await one.evaluate(() => desk.auth.syncPush().catch(String));
  expect(failure).toContain('没有读到云端已有的命例');
  expect(inAccount.get()).toBe(0);
  const told = await sync(one, '上传', [/找不到这个档案库以前上传过的命例/, '确定']);
  expect(told[0]).toContain('上传成功');
  expect(inAccount.get()).toBeGreaterThan(0);
});

test('a reply that arrives after another archive was opened is not written into it', async () => {
  const held = service.hold();
  await one.evaluate(() => void desk.auth.syncPull().catch(() => {}));
  await held.arrived;
  app.boxes.answer('openFile', path.join(app.userData, 'other.db'));
  writeFileSync(path.join(app.userData, 'other.db'), '');
  await Promise.all([one.waitForEvent('load'), one.evaluate(() => void desk.db.chooseDataPath())]);
  held.release();
  // Its reply comes after the one that was held.
  await one.evaluate(() => desk.auth.comparePersons());
  expect(await one.evaluate(() => desk.db.listPersons())).toEqual([]);
});

test('an upload that the service refuses is reported', async () => {
  service.behave({ refusal: '服务维护中' });
  expect(await sync(one, '上传')).toEqual(['上传失败：服务维护中']);
  service.behave({});
});
