import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type OnlineService, type RunningApp, signIn, startApp, startOnline } from '../harness';

let service: OnlineService;
let apps: RunningApp[];
/** Two computers of one user. */
let one: Page;
let other: Page;

beforeAll(async () => {
  service = await startOnline();
  apps = await Promise.all([1, 2].map(() => startApp({ env: service.env })));
  [one, other] = (await Promise.all(apps.map((app) => app.page()))) as [Page, Page];
});
afterAll(async () => {
  await Promise.all(apps.map((app) => app.quit()));
  await service.close();
});

/** Presses 上传 or 下拉, answers the questions in turn, and reads what is told in the end. */
async function sync(page: Page, button: string, ...answers: [question: RegExp, button: string][]) {
  await page.getByTitle('档案库').click();
  await page.getByRole('button', { name: button, exact: true }).click();
  for (const [question, answer] of answers) {
    const dialog = page.getByRole('dialog').filter({ hasText: question });
    await dialog.getByRole('button', { name: answer }).click();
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

test('usage events wait for a login and go out together', async () => {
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

test('without a login the dialog for it opens', async () => {
  expect(await sync(other, '上传')).toEqual(['请先登录（点击左侧菜单底部账号入口登录）']);
  await other.getByPlaceholder(/手机号/).waitFor();
  await signIn(other, service);
  expect(await sync(other, '下拉')).toEqual(['服务器上暂无命盘数据']);
});

test('an upload tells who did not travel whole; without consent no note leaves', async () => {
  await one.evaluate(async () => {
    const added = await desk.db.addGroup('客户');
    if (!added.ok) throw new Error(added.error);
    const born = { gender: 1, bornDate: '1990-01-05 08:30', groupId: added.group.id };
    await desk.db.addPerson({ ...born, name: ' ' });
    await desk.db.addPerson({ ...born, name: '六字', bazi: '己巳丁丑丙戌' });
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

test('a second computer gets groups and persons once, a leap month as such', async () => {
  const refuse: [RegExp, string] = [/是否开启批注云同步/, '取消'];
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

test('a note is written here, changed there and deleted here, and both agree each time', async () => {
  const consent: [RegExp, string] = [/是否开启批注云同步/, '确定'];
  const start: [RegExp, string] = [/开始同步/, '确定'];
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
  // Later, also where both happens within one second.
  for (const text of ['丙', '乙']) await edit(other, text);
  await sync(one, '上传', start);
  const lost: [RegExp, string] = [/其中 1 条两端都改过/, '确定'];
  expect(await last(sync(other, '上传', lost))).toContain('覆盖 1 条');
  await sync(one, '下拉', start);
  expect(await notesOf(one)).toEqual(['乙']);

  await edit(one, null);
  await sync(one, '上传', start);
  await sync(other, '下拉', start);
  expect(await notesOf(other)).toEqual([]);
  expect(await last(sync(other, '下拉'))).toBe('批注：已是最新（跳过 1 条）');
});

test('a service that is gone is told, and work goes on', async () => {
  service.behave({ refusal: '服务维护中' });
  expect(await sync(one, '上传')).toEqual(['上传失败：服务维护中']);
  service.behave({});
});
