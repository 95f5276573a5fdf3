import { readFileSync } from 'node:fs';
import path from 'node:path';
import { API_BASES } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import type { StudyIntent } from '../../renderer/src/app';
import { startProvider } from '../harness';
import { app, page, startForFile } from '../harness/forFile';
import { appOf } from '../harness/appState';
import { folderOfFile } from '../harness/folders';
import { openChart, setSetting } from '../harness/openChart';
import { chooseOwnModel } from '../harness/ownModel';

const folder = folderOfFile();
const provider = await startProvider();
startForFile({
  async begin() {
    await chooseOwnModel(page, provider.baseUrl, {
      models: [
        { id: 'star-large' },
        { id: 'star-small' },
        { id: 'star-tiny', contextWindow: 8192 },
      ],
    });
    await page.evaluate(async () => {
      const person = { name: '张三', gender: 1, bornDate: '1984-02-04 23:30' };
      const { uid } = await desk.db.addPerson(person);
      await desk.db.saveNote(uid, '张三想换工作，电话 13812345678，微信：zhang_san84');
    });
  },
  open: () => openPage('study'),
});

async function openPage(name: 'study' | 'settings') {
  const state = await appOf(page);
  await state.evaluate(({ actions }, key) => actions.setPage(key), name);
  // The former page stays on screen until this one is loaded.
  await page.locator(name === 'study' ? '.study-input' : '.settings').waitFor();
}
const button = (name: string | RegExp) => page.getByRole('button', { name });
const messages = () => page.locator('.study-msg');
const sent = () => JSON.stringify(provider.received.at(-1)?.body);

async function ask(question: string) {
  const input = page.locator('.study-input');
  await input.fill(question);
  await input.press('Enter');
  // The field is cleared when the question is sent, which waits for a conversation to open.
  await expect.poll(() => input.inputValue()).toBe('');
  await button('发送').waitFor();
}

test('the selected model answers the next question, and an error stays in the chat', async () => {
  await ask('命宫如何？');
  expect(sent()).toContain('"model":"star-large"');
  await messages().nth(1).getByText('命宫有紫微，宜稳。').waitFor();
  await messages().nth(1).getByText('回答被「最大输出」截断').waitFor();
  await button(/模型：Acme · star-large/).click();
  await page.getByRole('menuitemradio', { name: 'star-small' }).click();
  await button(/模型：Acme · star-small/).waitFor();
  await ask('财帛如何？');
  expect(sent()).toContain('"model":"star-small"');

  provider.behave({ status: 401 });
  await ask('官禄如何？');
  const refusal = /「Acme」API Key 无效或无权限/;
  await messages().last().getByText(refusal).waitFor();
  provider.behave();
  await page.reload();
  await messages().last().getByText(refusal).waitFor();
});

test.skipIf(API_BASES.prod)(
  'without an online service, a question to it leads to the own model, not to a login',
  async () => {
    await setSetting(page, 'ai.channel', 'official');
    const box = page.getByRole('dialog', { name: '尚未接入在线服务' });
    // An own model is no help for anything else that needs a login.
    await page.locator('.study-head').getByRole('button', { name: '登录' }).click();
    await box.waitFor();
    expect(await box.innerText()).not.toContain('模型');
    await page.keyboard.press('Escape');
    await page.locator('.study-input').fill('命宫如何？');
    await page.keyboard.press('Enter');
    await box.waitFor();
    await button('设置 AI 通道').click();
    await page.getByText('由官方 AI 服务编排提示词').waitFor();
    await setSetting(page, 'ai.channel', 'byok');
    await openPage('study');
    await page.locator('.study-input').fill('');
  },
);

/** Some providers refuse everything but questions and answers in turns. */
const INSISTS_ON_TURNS = {
  when: ({ messages: list }: Record<string, unknown>) =>
    (list as { role: string }[])
      .filter(({ role }) => role !== 'system')
      .some(({ role }, i) => role !== (i % 2 === 0 ? 'user' : 'assistant')),
  status: 400,
};

test('a conversation goes on after a failure, and from the part that a broken answer has brought', async () => {
  await button('＋ 新会话').click();
  provider.behave({ status: 500 });
  await ask('命宫如何？');
  provider.behave(INSISTS_ON_TURNS, { breaksAfter: 5 });
  await ask('迁移如何？');
  await messages().last().getByText('无法连接「Acme」').waitFor();
  await messages().last().getByText('命宫有紫微，').waitFor();
  provider.behave(INSISTS_ON_TURNS);
  await ask('继续');
  await messages().last().getByText('命宫有紫微，宜稳。').waitFor();
  expect(provider.received.at(-1)?.body['messages']).toEqual([
    { role: 'user', content: '命宫如何？\n\n迁移如何？' },
    { role: 'assistant', content: '命宫有紫微，' },
    { role: 'user', content: '继续' },
  ]);
});

async function handOver(intent: StudyIntent) {
  await openPage('settings');
  const state = await appOf(page);
  await state.evaluate(({ actions }, handed) => actions.setStudyIntent(handed), intent);
  await openPage('study');
}

test('a text from another page is only sent in its own conversation', async () => {
  await handOver({ question: '讲讲这段', docText: '化忌主收藏' });
  await page.getByText('已附知识原文（5 字）').waitFor();
  await ask('讲讲这段');
  expect(sent()).toContain('化忌主收藏');
  await page.locator('.study-sessions button', { hasText: '命宫如何？' }).first().click();
  await page.getByText('已附知识原文').waitFor({ state: 'detached' });
  await ask('再看看命宫');
  expect(sent()).not.toContain('化忌主收藏');
});

test('an entry pack is sent as a reference book, and with every question', async () => {
  await handOver({ bookId: 'b1', bookName: '甲书', docText: '化忌主收藏' });
  // This computer doesn't have it, and it cannot be downloaded.
  await page.getByText('本地资料未就绪 1 项：《甲书》').waitFor();
  await ask('书里讲什么？');
  expect(sent()).toContain('参考书《甲书》');
  await messages().last().getByText('宜稳。').waitFor();
  expect(await messages().last().textContent()).not.toContain('以上分析基于');
  expect(sent()).not.toContain('化忌主收藏');
  await openPage('settings');
  await openPage('study');
  await ask('还有呢');
  expect(sent()).toContain('参考书《甲书》');
  await button('移除这本参考书：甲书').click();
});

test('of a book only the selected passage is sent, with its chapter', async () => {
  const place = { bookId: 'b2', bookName: '乙书', bookChapter: '第 3 章 · 四化' };
  await handOver({ question: '化忌主收藏', ...place });
  await page.getByText('已附选段（5 字）与出处：《乙书》 第 3 章 · 四化').waitFor();
  const asked = () => provider.received.at(-1)?.body['messages'];
  const question = (content: string) => ({ role: 'user', content });
  await ask('化忌主收藏，怎么讲？');
  expect(asked()).toEqual([question('（文字选自《乙书》 第 3 章 · 四化）\n化忌主收藏，怎么讲？')]);
  await ask('举个例子');
  expect(asked()).toContainEqual(
    question('（文字选自《乙书》 第 3 章 · 四化）\n化忌主收藏\n\n举个例子'),
  );
});

test('notes are only sent after consent, without name and contacts', async () => {
  await button(/从档案库选择/).click();
  await page.locator('.case-line', { hasText: '张三' }).click();
  const pill = button(/引用批注/);
  await pill.click();
  await page.getByText('引用批注需要你的授权').waitFor();
  await page.locator('.msg-dialog').getByRole('button', { name: '取消' }).click();
  await ask('怎么看？');
  expect(sent()).not.toContain('想换工作');

  await pill.click();
  await page.locator('.msg-dialog .btn-primary').click();
  await ask('再看看？');
  expect(sent()).toContain('档案A想换工作，电话 ***，微信：***');
  expect(sent()).not.toMatch(/13812345678|zhang_san84|张三想/);

  await openPage('settings');
  await page.getByRole('tab', { name: 'AI 通道' }).click();
  await button('撤回授权').click();
  await openPage('study');
  await pill.click();
  await page.getByText('引用批注需要你的授权').waitFor();
  await page.locator('.msg-dialog').getByRole('button', { name: '取消' }).click();
});

test('consent given in one window can be withdrawn for all in another', async () => {
  const [person] = await page.evaluate(() => desk.db.listPersons());
  await openChart(page, { uid: person!.uid });
  await page.getByRole('tab', { name: /^张三/ }).click({ button: 'right' });
  const float = await app.newWindow(() =>
    page.getByRole('menuitem', { name: '弹出为独立窗口' }).click(),
  );
  await float.getByTitle('展开AI 研习').click();
  const pill = (mark: string) => float.getByRole('button', { name: `引用批注：${mark}` });
  await pill('○').click();
  await float.locator('.msg-dialog .btn-primary').click();
  await pill('●').waitFor();
  await openPage('settings');
  await page.getByRole('tab', { name: 'AI 通道' }).click();
  await button('撤回授权').click();
  await pill('○').waitFor();
  await float.close();
  await openPage('study');
});

test('the early part of a long conversation is replaced by a summary', async () => {
  await setSetting(page, 'ai.compact.triggerTokens', '4000');
  await setSetting(page, 'ai.compact.keepRounds', '3');
  await button('＋ 新会话').click();
  for (const subject of ['甲', '乙', '丙', '丁', '戊']) await ask(subject.repeat(1800));
  await page.getByText('早期对话已压缩为摘要（覆盖前 4 条）').waitFor();
  await ask('接着说');
  const { messages: list } = provider.received.at(-1)!.body as { messages: { content: string }[] };
  expect(list.at(-7)?.content).toBe(
    `【历史对话摘要（供参考，不必重复回答）】\n命宫有紫微，宜稳。\n\n${'丙'.repeat(1800)}`,
  );
});

test('beside a board, a skill that the user wrote is sent without an account', async () => {
  await page.evaluate(() => desk.customSkill.create('师传', '', 'ZIWEI', '先看夫妻宫'));
  await openChart(page);
  await page.getByRole('button', { name: 'AI 研习', exact: true }).click();
  await button('＋ 选择').click();
  await page.locator('.study-picker-row', { hasText: '师传' }).click();
  await ask('婚姻如何？');
  expect(sent()).toContain('先看夫妻宫');
});

test('a question beside a board names the year that is picked there', async () => {
  await openChart(page);
  const state = await appOf(page);
  await state.evaluate(({ actions }) => actions.setRightDock('timeline'));
  const entry = (name: RegExp) => page.locator('.timeline-panel').getByRole('button', { name });
  await entry(/^4\d-5\d/).click();
  await entry(/^2032/).click();
  await page.getByRole('button', { name: 'AI 研习', exact: true }).click();
  await ask('这一年怎么样？');
  expect(sent()).toMatch(/用户在盘上选定的时间：大限 [^，]+，流年 2032 壬子。/);

  await openChart(page, { shushu: 'char8' });
  // First the ten years that begin in 2024.
  for (const year of ['2024', '2032'])
    await page.locator('.luck-cell', { hasText: year }).first().click();
  await ask('这一年怎么样？');
  expect(sent()).toMatch(/用户在盘上选定的时间：大运 [^，]+，流年 2032 壬子，流月 壬寅/);
});

test('if a skill does not fit into a small model, the user and the model are told', async () => {
  await handOver({ skillId: 'reading' });
  const noRoom = page.getByText('当前模型的上下文太小，放不下技能');
  const choose = async (model: string) => {
    await button(/模型：Acme/).click();
    await page.getByRole('menuitemradio', { name: model }).click();
  };
  await choose('star-tiny');
  await button(/从档案库选择/).click();
  await page.locator('.case-line', { hasText: '张三' }).click();
  await noRoom.waitFor();
  await ask('命宫如何？');
  expect(sent()).toContain('放不下技能内容');
  await choose('star-large');
  await noRoom.waitFor({ state: 'detached' });
});

test('after a change of client, the model and the document know whom each question was about', async () => {
  const born = { name: '于谦', gender: 1, bornDate: '1990-05-17 08:30', dateType: 'EN' } as const;
  await page.evaluate((person) => desk.db.addPerson(person), born);
  await button('＋ 新会话').click();
  const bound = page.getByTitle('移除', { exact: true });
  for (const name of ['张三', '于谦']) {
    if (await bound.count()) await bound.click();
    await button(/从档案库选择/).click();
    await page.locator('.case-line', { hasText: name }).click();
    await ask('身体如何？');
  }
  expect(sent()).toContain('（已引用案例：张三 1984-02-04 23:30 · 男 · 紫微斗数）\\n身体如何？');

  await page.reload();
  await messages().nth(3).waitFor();
  const file = path.join(folder, 'chat.html');
  app.boxes.answer('saveFile', file);
  await button('导出').click();
  await page.getByRole('menuitem', { name: 'HTML' }).click();
  await page.getByText('本次会话中途更换过案例，将导出「于谦」的紫微斗数盘面信息。').waitFor();
  await button('确定').click();
  await page.getByText('已导出到').waitFor();
  await button('确定').click();
  const named = readFileSync(file, 'utf8').match(/(?<=已引用案例：<span translate="no">)[^<]+/g);
  expect(named).toEqual(['张三', '张三', '于谦', '于谦']);
});
