import { copyFileSync, renameSync } from 'node:fs';
import path from 'node:path';
import { service as declared } from '@vondrel/bridge';
import Database from 'better-sqlite3';
import { expect, test } from 'vitest';
import { signIn } from '../harness';
import { app, page, restart, service, startForFile } from '../harness/forFile';
import { appOf } from '../harness/appState';
import { fillCases } from '../harness/caseData';

async function openStudy() {
  const state = await appOf(page);
  await state.evaluate(({ actions }) => actions.setPage('study'));
  await page.locator('.study-input').waitFor();
}
startForFile({
  online: true,
  fill: (userData) => fillCases(userData, 2),
  begin: () =>
    page.evaluate(async () => {
      for (const name of ['张三', '李四', '王五', '赵六']) {
        await desk.db.addPerson({ name, gender: 1, bornDate: '1984-02-04 23:30', dateType: 'EN' });
      }
    }),
});

const button = (name: string | RegExp) => page.getByRole('button', { name });
const messages = () => page.locator('.study-msg');
const dialog = (text: string | RegExp) => page.getByRole('dialog').getByText(text);
const agree = () => page.locator('.msg-dialog .btn-primary').click();

async function ask(question: string) {
  await page.locator('.study-input').fill(question);
  await page.keyboard.press('Enter');
}
/** The field is cleared when the question is sent, which waits for a conversation to open. */
async function answered() {
  await expect.poll(() => page.locator('.study-input').inputValue()).toBe('');
  await button('发送').waitFor();
}

async function bind(name: string, tab = '命理', meanwhile = () => Promise.resolve()) {
  await button(/添加案例|从档案库选择/).click();
  await page.getByRole('tab', { name: new RegExp(`^${tab}`) }).click();
  await meanwhile();
  await page.locator('.case-line', { hasText: name }).click();
}

test('signed out, a question opens the login dialog and stays in its field', async () => {
  await openStudy();
  await ask('命宫怎么看？');
  await page.getByRole('dialog', { name: /登录/ }).waitFor();
  expect(await messages().count()).toBe(0);
  await page.keyboard.press('Escape');
  expect(await page.locator('.study-input').inputValue()).toBe('命宫怎么看？');
  await signIn(page, service);
});

test('a term is typed at the cursor, and undo takes back a whole stretch of typing', async () => {
  await openStudy();
  const field = page.locator('.study-input');
  await field.fill('化忌入怎么看？');
  for (let steps = 0; steps < 4; steps++) await page.keyboard.press('ArrowLeft');
  await button('⊕宫位').click();
  await page.getByRole('menuitem', { name: '田宅宫' }).click();
  await page.keyboard.type('(2026)');
  expect(await field.inputValue()).toBe('化忌入 田宅宫(2026)怎么看？');
  await page.keyboard.press('ControlOrMeta+z');
  expect(await field.inputValue()).toBe('化忌入怎么看？');
  await field.fill('');
});

test('a half-written question comes back after one from another page', async () => {
  const state = await appOf(page);
  const leave = async () => {
    await state.evaluate(({ actions }) => actions.setPage('home'));
    await page.locator('.study-input').waitFor({ state: 'detached' });
  };
  const input = page.locator('.study-input');
  await input.fill('写到一半的问题');
  await leave();
  await state.evaluate(({ actions }) =>
    actions.setStudyIntent({ scene: 'study_interpret', question: '请讲解「化忌」' }),
  );
  await openStudy();
  expect(await input.inputValue()).toBe('请讲解「化忌」');
  await leave();
  await openStudy();
  await page.keyboard.type('，写完了');
  expect(await input.inputValue()).toBe('写到一半的问题，写完了');
});

test('an answer about a chart is there after a restart, and when the person is deleted', async () => {
  await openStudy();
  await bind('张三');
  await ask('今年事业如何？');
  await answered();
  const answer = messages().nth(1);
  await answer.locator('.study-md-table').waitFor();
  await answer.locator('.chart-drawing').waitFor();
  await answer.getByText('已引用案例：张三').waitFor();

  await restart();
  await page.locator('.study-case', { hasText: '张三' }).waitFor();
  await page.locator('.study-sessions').getByText('张三 · 2 条').waitFor();
  await messages().nth(1).locator('.chart-drawing').waitFor();

  await page.evaluate(async () => {
    const [person] = (await desk.db.listPersons()).filter(({ name }) => name === '张三');
    await desk.db.deletePerson(person!.uid);
  });
  await page.reload();
  await button('查看盘面').click();
  await page.locator('.study-pane .mp-board').waitFor();
  await messages().nth(1).getByText('已引用案例：张三').waitFor();
  expect(await page.getByText('没有可重排的盘面材料').count()).toBe(0);
});

test('a stopped answer keeps what has arrived', async () => {
  // Without the stop, the answer would go on for seconds.
  service.behave({ only: declared.ai.chat, pauseMs: 100 });
  await button('＋ 新会话').click();
  await ask('命宫无主星怎么看？');
  await page.locator('.study-msg-text .study-md').waitFor();
  await page.locator('.study-input').fill('写到一半');
  // Its second half hits 发送, like a press that comes just after the end of an answer.
  await button('停止').dblclick({ delay: 50 });
  await button('发送').waitFor();
  expect(await page.locator('.study-input').inputValue()).toBe('写到一半');
  await page.locator('.study-input').fill('');
  service.behave({});
  const shown = (await messages().nth(1).locator('.study-md').textContent())!;
  expect(shown.length).toBeGreaterThan(0);
  await button('今年事业如何？').first().click();
  await page.locator('.study-sessions button', { hasText: '命宫无主星' }).first().click();
  await expect.poll(() => messages().nth(1).locator('.study-md').textContent()).toBe(shown);
});

test.each([
  ['a double click on 发送', () => button('发送').dblclick()],
  [
    'Enter after a click on 发送',
    async () => {
      await button('发送').click();
      await page.keyboard.press('Enter');
    },
  ],
])('%s does not stop the answer', async (_, send) => {
  await button('＋ 新会话').click();
  await page.locator('.study-input').fill('福德宫怎么看？');
  await send();
  await answered();
  await messages().nth(1).locator('.study-md').waitFor();
});

test('an answer keeps what has arrived when the application quits', async () => {
  await button('＋ 新会话').click();
  await ask('身宫怎么看？');
  await messages().nth(1).getByText('身宫怎么看').waitFor();
  await restart();
  await messages().nth(1).getByText('身宫怎么看').waitFor();
  expect(await messages().count()).toBe(2);
});

test('a question that is asked while another program writes is stored with its answer', async () => {
  await openStudy();
  await button('＋ 新会话').click();
  const held = service.hold(declared.ai.chat);
  const db = new Database(path.join(app.userData, 'tarnel.db'));
  db.exec('begin immediate');
  await ask('奴仆宫怎么看？');
  await held.arrived;
  db.exec('rollback');
  db.close();
  held.release();
  await answered();
  expect(await page.getByText('没有存进会话记录').count()).toBe(0);
  await ask('再细说');
  await expect.poll(() => messages().count()).toBe(4);
  await answered();
  await page.reload();
  await openStudy();
  await page.locator('.study-sessions').getByText('奴仆宫怎么看？').first().click();
  await expect.poll(() => messages().count()).toBe(4);
});

// Windows doesn't allow renaming an open file.
test.skipIf(process.platform === 'win32')(
  'a failure to read the conversations is shown, and the next try loads them',
  async () => {
    const file = path.join(app.userData, 'tarnel.db');
    const rail = page.getByRole('navigation', { name: '会话', exact: true });
    await (await appOf(page)).evaluate(({ actions }) => actions.setPage('home'));
    await page.locator('.study-input').waitFor({ state: 'detached' });
    renameSync(file, `${file}.away`);
    await openStudy();
    await rail.getByText('数据库文件已不在原处').waitFor();
    renameSync(`${file}.away`, file);
    await rail.getByRole('button', { name: '重试' }).click();
    await rail.getByText('身宫怎么看？').waitFor();
  },
);

test('three charts are sent, a fourth is refused, and a skill names missing charts', async () => {
  await button('＋ 新会话').click();
  for (const remove of await page.getByTitle('移除', { exact: true }).all()) await remove.click();
  await bind('李四');
  await button('＋ 选择技能').click();
  await page.locator('.study-picker-row', { hasText: '双盘合参' }).click();
  await ask('合不合？');
  await dialog('「双盘合参」是双盘技能，需要 2 张命盘，本次只带了 1 张。').waitFor();
  await agree();

  await bind('王五');
  const { uid } = await page.evaluate(() =>
    desk.db.addPerson({ name: '钱柒', gender: 0, bornDate: '1990-05-17 08:30' }),
  );
  // Another window corrects the person while the list is open here.
  const correct = () =>
    page.evaluate(async (id) => {
      const isTold = new Promise<void>((resolve) => void desk.db.onChanged(() => resolve()));
      await desk.db.updatePerson(id, { name: '钱七' });
      await isTold;
    }, uid);
  await bind('钱柒', '命理', correct);
  await button('＋ 选择书籍').click();
  await page.locator('.study-picker-row', { hasText: '斗数要义六十条' }).click();
  await button('完成').click();
  await page.locator('.study-input').press('Enter');
  await answered();
  const text = (await messages().nth(1).textContent())!;
  for (const name of ['李四', '王五', '钱七']) expect(text).toContain(`${name}（`);
  expect(text).toContain('声明：以上分析基于《斗数要义六十条》');
  expect(text).toContain('已引用 3 个案例（李四、王五、钱七）');

  await bind('赵六');
  await dialog('最多绑定 3 个案例（对比/合盘用）').waitFor();
  await agree();
  await page.keyboard.press('Escape');
});

test('while 奇门 is studied, a saved board becomes the main case', async () => {
  await page.getByTitle('解除技能').click();
  await page.getByTitle('移除', { exact: true }).first().dblclick();
  await expect.poll(() => page.locator('.study-case').count()).toBe(2);
  await page.getByLabel('研习类型（术数体系）').selectOption('qimen');
  await dialog('奇门遁甲案例请从「测卦」页签选择').waitFor();
  await agree();
  await button(/添加案例/).click();
  await page.locator('.case-line', { hasText: '奇门' }).first().click();
  await page.locator('.study-case[data-main]', { hasText: '奇门遁甲' }).waitFor();
  await ask('几时能成？');
  await answered();
  expect(await messages().last().textContent()).toContain('起局时刻');
});

test('a half-written question and its case are there after a restart', async () => {
  await button('＋ 新会话').click();
  const remove = page.getByTitle('移除', { exact: true });
  while ((await remove.count()) > 0) await remove.first().click();
  await bind('李四');
  await page.locator('.study-input').fill('他几时成家？');
  // Nobody quits within the few milliseconds that this takes.
  const kept = () => page.evaluate(async () => Object.keys(await desk.kept.getAll()));
  await expect.poll(kept).toContainEqual(expect.stringMatching(/^draft:question:new:.*:cases$/));
  await restart();
  await page.locator('.study-case', { hasText: '李四' }).waitFor();
  expect(await page.locator('.study-input').inputValue()).toBe('他几时成家？');
  expect(await messages().count()).toBe(0);
});

test('a half-written question stays with its case when another conversation is opened', async () => {
  const input = page.locator('.study-input');
  const openStored = () => page.locator('.study-sessions button').first().click();
  await openStored();
  await page.locator('.study-case[data-main]', { hasText: '奇门遁甲' }).waitFor();
  expect(await input.inputValue()).toBe('');
  await input.fill('那明年呢？');
  await button('＋ 新会话').click();
  await expect.poll(() => input.inputValue()).toBe('他几时成家？');
  expect(await page.locator('.study-case').allTextContents()).toEqual([
    expect.stringContaining('李四'),
  ]);
  await openStored();
  await expect.poll(() => input.inputValue()).toBe('那明年呢？');
});

test('a half-written question is in its conversation again after a look into another archive', async () => {
  const own = path.join(app.userData, 'tarnel.db');
  const other = path.join(app.userData, 'other.db');
  copyFileSync(own, other);
  const db = new Database(other);
  db.exec('delete from study_chat');
  db.pragma('journal_mode = delete');
  db.close();
  for (const file of [other, own]) {
    app.boxes.answer('openFile', file);
    await page.getByRole('navigation').getByRole('button', { name: '设置' }).click();
    await Promise.all([page.waitForEvent('load'), button('选择库文件…').click()]);
    await openStudy();
    await expect.poll(() => page.locator('.study-input').inputValue()).toBe('那明年呢？');
    await page
      .getByText('AI 解读 · 向我提问')
      .waitFor({ state: file === own ? 'hidden' : 'visible' });
  }
  await page.locator('.study-case[data-main]', { hasText: '奇门遁甲' }).waitFor();
});

test('a long conversation opens at its end and stays at what the search finds', async () => {
  await openStudy();
  await page.evaluate(async () => {
    const { id } = await desk.chatHistory.create('study_interpret', '长谈');
    for (let i = 0; i < 60; i++) {
      await desk.chatHistory.saveMsg(id, 'user', `第 ${i} 问`);
      await desk.chatHistory.saveMsg(id, 'assistant', '- 稳\n'.repeat(1 + (i % 7) * 6));
    }
  });
  await button(/^长谈/).click();
  await expect.poll(() => messages().count()).toBe(120);
  /** The distance between the bottom of a message and that of the list, after a few frames. */
  const distance = (place: number) =>
    messages()
      .nth(place)
      .evaluate(async (message) => {
        for (let frame = 0; frame < 5; frame++) await new Promise(requestAnimationFrame);
        const list = message.closest('.study-transcript')!.getBoundingClientRect();
        return list.bottom - message.getBoundingClientRect().bottom;
      });
  expect(await distance(119)).toBeLessThan(80);
  expect(await distance(119)).toBeGreaterThan(0);

  // Selects what it finds, like the browser's search.
  await page.evaluate(() => {
    getSelection()?.removeAllRanges();
    (window as unknown as { find: (...args: unknown[]) => void }).find(
      '第 20 问',
      false,
      false,
      true,
    );
    const found = getSelection()?.anchorNode?.parentElement;
    getSelection()?.removeAllRanges();
    found?.scrollIntoView({ block: 'end' });
  });
  expect(Math.abs(await distance(40))).toBeLessThan(80);
});

test('a question in another window leaves the user where they are reading', async () => {
  const twentieth = page.getByText('第 20 问');
  const before = await twentieth.boundingBox();
  await page.evaluate(async () => {
    const [chat] = await desk.chatHistory.list(1);
    await desk.chatHistory.saveMsg(chat!.id, 'user', '另一个窗口的问题');
  });
  await expect.poll(() => messages().count()).toBe(121);
  expect(await twentieth.boundingBox()).toEqual(before);
});

test('after a reload, a long conversation is complete while its answer goes on', async () => {
  await page.evaluate(async () => {
    const { id } = await desk.chatHistory.create('study_interpret', '更长');
    const table = '| 命 | 紫微 |\n'.repeat(20);
    for (let i = 0; i < 600; i++) await desk.chatHistory.saveMsg(id, 'assistant', table);
  });
  await button(/^更长/).click();
  await expect.poll(() => messages().count()).toBe(600);
  service.behave({ only: declared.ai.chat, pauseMs: 50 });
  await ask('命宫怎么看？');
  await messages().nth(601).locator('.study-md').waitFor();
  await page.reload();
  await openStudy();
  await button('停止').waitFor();
  expect(await messages().count()).toBe(602);
  service.behave({});
  await answered();
});
