/*
 * Generates AI reports on charts in the running application and checks how they are stored,
 * reopened, exported and tied to their client. begin adds three clients, and open puts the chart
 * of one of the first two beside the report panel. A typical test then starts a report, waits with
 * left for the remaining questions to appear, and reads the text or the exported document. The
 * tests share one application, one service and one database, so their order matters: the first
 * signs in, and those that change a birth, a sex or a rule set it back.
 */
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { service as declared } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { signIn } from '../harness';
import { app, page, restart, service, startForFile } from '../harness/forFile';
import { appOf } from '../harness/appState';
import { openChart, setSetting } from '../harness/openChart';

/** The uids of 张三, 李四 and 无辰, who has no birth date. */
let uids: string[];

startForFile({
  online: true,
  // The names are added one after the other, so uids keeps their order: uids[0] is 张三 and uids[1]
  // is 李四. Other tests rely on these places.
  async begin() {
    uids = await page.evaluate(async () => {
      const added: string[] = [];
      for (const name of ['张三', '李四', '无辰']) {
        const bornDate = name === '无辰' ? '' : '1984-02-04 23:30';
        const { uid } = await desk.db.addPerson({ name, gender: 1, bornDate, dateType: 'EN' });
        // 张三 and 李四 get one note each, which gives the 2 notes that the comparison of both
        // reports.
        if (bornDate) await desk.db.saveNote(uid, `${name}事业上升`);
        added.push(uid);
      }
      return added;
    });
  },
});

const button = (name: string | RegExp) => page.getByRole('button', { name });
const mode = (name: string) => page.getByRole('radio', { name, exact: true });
const reading = () => page.getByRole('button', { name: /^AI 解析（/ });
/**
 * The page can hold more than one report text, so hidden ones are left out.
 */
const text = () => page.locator('.report-text:visible');
/**
 * Also serves as the sign that an answer is complete: 9 questions are left after a new report, 8
 * after one further question.
 */
const left = (count: number) => page.getByText(`剩余追问 ${count} 次`).waitFor();
const agree = () => page.locator('.msg-dialog .btn-primary').click();
/**
 * Closes the dialog as well, so that the next step can reach the page behind it.
 */
const told = async (said: string) => {
  await page.locator('.msg-dialog', { hasText: said }).waitFor();
  await agree();
};
const listed = (title: string) => page.locator('.study-sessions button', { hasText: title });
const openList = () => button('历史报告').click();

async function exported(): Promise<string> {
  const file = path.join(app.userData, 'report.html');
  // The answer to the file dialog must be ready before the click that opens it, since the page
  // cannot operate that dialog.
  app.boxes.answer('saveFile', file);
  await button('导出').click();
  await page.getByRole('menuitem', { name: 'HTML' }).click();
  // The message comes once the export is done, so the file is read only after it.
  await told('已导出到');
  return readFileSync(file, 'utf8');
}

async function open(name = '张三', shushu: 'ziwei' | 'char8' = 'ziwei') {
  // Knows 张三 and 李四 only: another name has index -1, which gives an undefined uid.
  await openChart(page, { name, uid: uids[['张三', '李四'].indexOf(name)], shushu });
  await setSetting(page, 'mingpan.rightDock', 'aichart');
  // Either heading will do, because the panel may show the current chart or the client of a
  // report.
  await page.getByRole('region', { name: /当前盘面|报告锚定/ }).waitFor();
}

test('signed out, 开始生成 asks for a login', async () => {
  await open();
  await button('开始生成').click();
  await told('AI 解析需要先登录（点击左下角菜单底部账号入口登录）');
  await page.getByRole('dialog', { name: /登录/ }).waitFor();
  // The login stays for the following tests, which generate reports without signing in.
  await signIn(page, service);
});

test('a report and a further question below it are there after a restart', async () => {
  await open();
  await button('开始生成').click();
  await left(9);
  await text().locator('.study-md-table').waitFor();
  await text().locator('.chart-drawing').waitFor();
  await page.getByLabel('继续追问').fill('几时换工作？');
  await page.keyboard.press('Enter');
  await left(8);
  await text().locator('hr').waitFor();
  await text().getByText('追问： 几时换工作？').waitFor();
  // The second drawing belongs to the further answer. Waiting for it makes sure that the text kept
  // for comparison is complete.
  await text().locator('.chart-drawing').nth(1).waitFor();
  const whole = await text().textContent();

  await restart();
  // Another client is opened on purpose, so that the name 张三 beside the report must come from the
  // report itself.
  await open('李四');
  await openList();
  await listed('解析 · 解析：张三').click();
  await page.getByRole('region', { name: '报告锚定' }).getByText('张三').waitFor();
  // Its drawings come a moment after the text.
  await expect.poll(() => text().textContent()).toBe(whole);
  // With the report of 张三 beside the chart of 李四, there is no field for further questions.
  expect(await page.getByLabel('继续追问').count()).toBe(0);
  await button('用当前盘面').click();
  await page.getByRole('region', { name: '当前盘面' }).getByText('李四').waitFor();
});

test('a report is told apart from the chart that other rules give', async () => {
  const remark = () =>
    page
      .getByRole('complementary')
      .getByText(/此后改过排盘规则/)
      .count();
  await open();
  await button('开始生成').click();
  await left(9);
  expect(await remark()).toBe(0);
  expect(await exported()).toContain('<figure');

  // The birth at 23:30 falls in the hour that this rule moves to another day, so the chart changes
  // while the report keeps the former one.
  await setSetting(page, 'mingpan.zishi', 'currentDay');
  await expect.poll(remark).toBe(1);
  // After a restart the remark can come only from what was stored with the report.
  await restart();
  await openList();
  await listed('解析 · 解析：张三').first().click();
  await expect.poll(remark).toBe(1);
  const html = await exported();
  expect(html).toContain('没有附盘面：此后改过排盘规则');
  expect(html).not.toContain('<figure');

  // With this rule the chart equals that of the report again, so the remark goes and the export
  // has its figure back.
  await setSetting(page, 'mingpan.zishi', 'nextDay');
  await expect.poll(remark).toBe(0);
  expect(await exported()).toContain('<figure');
});

test('a report is told apart from the chart of a corrected sex, also in the panel AI', async () => {
  // The page function cannot see uids, so uid and change go in as one tuple and are spread into
  // the call.
  const correct = (gender: 0 | 1) =>
    page.evaluate((change) => desk.db.updatePerson(...change), [uids[0]!, { gender }] as const);
  const remarks = () => page.getByRole('complementary').getByText('当时的盘不同').allTextContents();
  const former = '张三 1984-02-04 23:30 · 男 · 紫微斗数';
  await open();
  await button('开始生成').click();
  await left(9);
  expect(await remarks()).toEqual([]);
  // The report was made for gender 1, shown as 男. The remark must go on naming that, although the
  // record now says 0.
  await correct(0);
  await expect.poll(remarks).toEqual([expect.stringContaining(`报告说的是 ${former}`)]);

  await setSetting(page, 'mingpan.rightDock', 'study');
  await page.getByTitle('选择历史会话').click();
  await page.getByRole('region', { name: '历史会话' }).getByText('解析：张三').first().click();
  const inPanel = `已引用案例：${former}（当时的盘不同）`;
  await expect.poll(remarks).toEqual([inPanel, inPanel]);
  // The document has the board of which the report speaks.
  expect(await exported()).toMatch(/<figcaption[^>]*>[^]*张三[^]* · 男 · 1984-02-04 23:30/);
  await correct(1);
  await expect.poll(remarks).toEqual([]);
});

test('a question is in its field again if the application crashes before the answer', async () => {
  await open();
  const question = () => page.getByLabel('追问（可选）').locator('visible=true');
  await question().fill('几时换工作？');
  // The hold is set before the click, or the service could answer first. arrived then shows that
  // the request is under way, so the crash falls between question and answer.
  const held = service.hold(declared.ai.chart);
  await button('开始生成').click();
  await held.arrived;
  // kill gives the application no orderly end, so the question must have been saved before this
  // moment.
  await app.kill();
  // Frees the service, which has to answer the next report.
  held.release();
  await restart();
  await (await appOf(page)).evaluate(({ actions }) => actions.setPage('chart'));
  await expect.poll(() => question().inputValue()).toBe('几时换工作？');

  await button('开始生成').click();
  await left(9);
  // The reload reads the saved state again, so an empty field shows that the answered question was
  // cleared there too and not just on the screen.
  await page.reload();
  await expect.poll(() => question().inputValue()).toBe('');
});

test('two charts are compared, with the notes that were ticked', async () => {
  await open();
  await mode('合盘').click();
  const partner = page.getByLabel('乙方档案');
  await partner.selectOption({ label: '无辰' });
  await page.getByText('该档案缺少完整生辰，无法排盘').waitFor();
  expect(await button('开始生成').isDisabled()).toBe(true);
  await partner.selectOption({ label: '李四' });
  await button(/引用批注/)
    .first()
    .click();
  await agree();
  // A click needs exactly one match, so by now a single button may still show ○: the one not
  // ticked by the click before.
  await button(/引用批注：○/).click();
  await button('开始生成').click();
  await left(9);
  await text().getByText('你之前记录过 2 条批注').waitFor();
  await page.getByLabel('继续追问').fill('谁更主动？');
  await button('追问').click();
  await left(8);
  // The further answer does not mention the notes again, so the line is still there once.
  expect(await text().getByText('条批注').count()).toBe(1);

  const html = await exported();
  const parts = ['合盘 · 感情', '甲方 · 张三', '乙方 · 李四', '甲方 · 六宫星曜数', '谁更主动？'];
  const places = parts.map((part) => html.indexOf(part));
  // indexOf gives -1 for a missing part. As the first place is above 0 and the places must ascend,
  // a -1 anywhere later would fail the comparison with the sorted copy.
  expect(places[0]).toBeGreaterThan(0);
  expect(places).toEqual(places.toSorted((one, other) => one - other));
  expect(html).not.toContain('未能导出');
  await button('隐藏中宫').click();
  // The backreference ends each match at the closing tag of the same element, and [^] also matches
  // line breaks, so captions of several lines are caught whole.
  const titles = (await exported()).match(/<(title|h1|figcaption)[^]*?<\/\1>/g)!.join('\n');
  expect(titles).toContain('甲方 × 乙方');
  expect(titles).not.toMatch(/张三|李四|1984/);
  await button('显示中宫').click();

  // Opened from the list of 解析, the report switches back to 合盘 and selects its partner.
  await partner.selectOption('');
  await mode('解析').click();
  await openList();
  await listed('合盘 · 合盘·感情：张三 × 李四').click();
  await text().getByText('谁更主动？').first().waitFor();
  // The partner was cleared before, so the uid of 李四 can come only from the opened report.
  await expect.poll(() => partner.inputValue()).toBe(uids[1]);

  await setSetting(page, 'mingpan.rightDock', 'study');
  await page.getByTitle('选择历史会话').click();
  const stored = page.getByRole('region', { name: '历史会话' });
  await stored.getByText('合盘·感情：张三 × 李四').click();
  await page.locator('.side-panel:visible').getByText('谁更主动？').first().waitFor();
  // The boards keep the style of the report.
  await page.getByRole('tab', { name: '三合' }).click();
  const again = await exported();
  for (const part of ['甲方 · 张三', '乙方 · 李四']) expect(again).toContain(part);
  const boardsIn = (document: string) => document.match(/<img src="[^"]+/g)!.join('\n');
  // Compared as a boolean, so that a failure does not print the long image data.
  expect(boardsIn(again) === boardsIn(html)).toBe(true);
  await page.getByRole('tab', { name: '四化' }).click();
});

test('a report names its person, and a new one uses the birth that is stored now', async () => {
  const step = async (hours: number) =>
    (await appOf(page)).evaluate(({ actions }, by) => actions.adjustActiveHour(by), hours);
  await open();
  await mode('解析').click();
  await button('开始生成').click();
  await left(9);
  // Moves the open chart from 23:30 to 21:30. The two labels checked next must keep 23:30, because
  // they speak of the report.
  await step(-2);
  await page.getByRole('region', { name: '当前盘面' }).getByText('1984-02-04 21:30').waitFor();
  for (const label of ['报告', '追问']) {
    await page.getByText(`${label} 张三 1984-02-04 23:30`).waitFor();
  }
  await step(2);

  const born = (uid: string, bornDate: string) =>
    page.evaluate((change) => desk.db.updatePerson(...change), [uid, { bornDate }] as const);
  // Changes the stored birth after the report was made. The old report keeps 23:30 in its label,
  // while the region beside it shows the stored 14:30.
  await born(uids[0]!, '1984-02-04 14:30');
  await open('李四');
  await openList();
  await listed('解析 · 解析：张三').first().click();
  await page.getByText('报告 张三 1984-02-04 23:30').waitFor();
  await page.getByRole('region', { name: '报告锚定' }).getByText('1984-02-04 14:30').waitFor();
  // The chart of 李四 is open, yet the new report is about 张三, the client of the report on display,
  // and takes the stored 14:30.
  await button('开始生成').click();
  await page.getByText('报告 张三 1984-02-04 14:30').waitFor();
  await left(9);
  await born(uids[0]!, '1984-02-04 23:30');
});

test('nobody is compared with themselves, and question and partner stay with their chart', async () => {
  await open('张三');
  await mode('合盘').click();
  const partner = page.getByLabel('乙方档案');
  const question = page.getByPlaceholder('例如：今年事业运势如何？').locator('visible=true');
  await partner.selectOption({ label: '李四' });
  await question.fill('张三适合她吗？');
  await open('李四');
  await expect.poll(() => question.inputValue()).toBe('');
  expect(await partner.locator('option').allTextContents()).not.toContain('李四');
  expect(await button('开始生成').isDisabled()).toBe(true);
  // This choice belongs to 李四. It must not replace the partner chosen for 张三, which is checked at
  // the end.
  await partner.selectOption({ label: '无辰' });
  await open('张三');
  await expect.poll(() => question.inputValue()).toBe('张三适合她吗？');
  await expect.poll(() => partner.inputValue()).toBe(uids[1]);
});

test('a stopped report keeps what has arrived', async () => {
  await open('李四');
  await mode('解析').click();
  // The service sends slowly, so that the following steps happen during the report.
  service.behave({ only: declared.ai.chart, pauseMs: 100 });
  await button('开始生成').click();
  // Waits for a first heading, so that something has arrived which the stopped report can keep.
  await text().locator('h2').waitFor();
  await button('停止生成').click();
  await told('已收到的内容保存在本机');
  await openList();
  await listed('解析 · 解析：李四').waitFor();
  await button('删除报告：解析：李四').click();
  await agree();
  await listed('解析 · 解析：李四').waitFor({ state: 'detached' });
  await page.keyboard.press('Escape');
});

test('reports go on beside their own clients while other pages are shown', async () => {
  const visit = async (name: string) => {
    // Leaves the chart page and waits until its dock is gone, so that open cannot be satisfied by
    // the panel of the former client.
    await (await appOf(page)).evaluate(({ actions }) => actions.setPage('library'));
    await page.locator('.dock-rail').waitFor({ state: 'detached' });
    await open(name);
  };
  const begin = async () => {
    await button('开始生成').click();
    await text().locator('h2').waitFor();
  };
  // No chart is opened first: 李四 is still on display from the test before, and this report is the
  // 报告 李四 looked for later.
  await begin();
  await visit('张三');
  expect(await page.getByText('报告 李四').count()).toBe(0);
  await begin();
  // Both reports are running at this point, and the reload must not end them.
  await page.reload();
  await page.getByText('报告 张三').waitFor();
  await button('停止生成').click();
  await told('已收到的内容保存在本机');
  await visit('李四');
  await page.getByText('报告 李四').waitFor();
  // Stopping the report of 张三 has left this one running, so it can still be stopped.
  await button('停止生成').waitFor();
  service.behave({});
  await button('开始生成').click();
  await left(9);

  // One that ended while another page was shown takes further questions.
  service.behave({ only: declared.ai.chart, pauseMs: 20 });
  await begin();
  await visit('张三');
  // Back to the normal pace while the chart of 张三 is shown. The report of 李四 has to end without
  // being on display.
  service.behave({});
  await visit('李四');
  await left(9);
  await page.getByLabel('继续追问').fill('几时换工作？');
  await page.keyboard.press('Enter');
  await left(8);
});

test('a report keeps what has arrived when the application quits', async () => {
  // Opened by name without a uid, so the report must be found again although its chart was not
  // opened as one of the added clients.
  await openChart(page, { name: '王五' });
  // The rest of the report would take much longer than quitting.
  service.behave({ only: declared.ai.chart, pauseMs: 100 });
  await button('开始生成').click();
  // The table must have arrived before quitting, since the restored report is checked for it.
  await text().locator('.study-md-table').waitFor();
  await app.quit();
  service.behave({});
  await restart();
  await open('李四');
  await openList();
  await listed('解析 · 解析：王五').click();
  await text().locator('.study-md-table').waitFor();
  await text().getByText('未完成：').waitFor();
});

test('八字, 六爻 and 奇门 boards get reports, but cannot be compared', async () => {
  await setSetting(page, 'ai.channel', 'byok');
  await open('张三', 'char8');
  // The channel is set to the user's own provider, but the panel states that reports come from the
  // official service.
  await page.getByText('报告由官方服务生成').locator('visible=true').waitFor();
  expect(await mode('合盘').isDisabled()).toBe(true);
  expect(await mode('合盘').getAttribute('title')).toBe('合盘仅支持紫微命盘');
  await button('开始生成').click();
  await text().getByText('日主').first().waitFor();
  await left(9);

  await (
    await appOf(page)
  ).evaluate(({ actions }) => {
    actions.addQimenTab({ askTime: '2026-03-01 10:00' });
    actions.setPage('qimen');
  });
  await reading().click();
  await page.getByRole('region', { name: '当前盘面' }).getByText('奇门盘例').waitFor();
  // For this board the choice is absent altogether, while for 八字 it is shown but disabled.
  expect(await mode('合盘').count()).toBe(0);
  await button('开始生成').click();
  await left(9);
  const meta = await page.evaluate(async () => (await desk.chatHistory.list(1))[0]?.caseJson);
  expect(JSON.parse(meta ?? '')).toMatchObject({ cases: [{ name: '奇门盘例', qimen: true }] });
  // The board beside the report is cast again by other rules.
  for (const [dish, remarks] of [
    ['feipan', 1],
    ['zhuanpan', 0],
  ] as const) {
    await setSetting(page, 'qimen.defaultDish', dish);
    // The board is cast again by this button, so the remark is checked after the click and not
    // right after the setting.
    await button(/^应用设置（/).click();
    await expect.poll(() => page.getByText('此后改过排盘规则').count()).toBe(remarks);
  }

  await (await appOf(page)).evaluate(({ actions }) => actions.setPage('liuyao'));
  await button('＋ 添加六爻卦盘').click();
  await page.getByRole('tab', { name: '时间起卦' }).click();
  await page.getByRole('dialog').getByRole('button', { name: '排盘' }).click();
  await reading().click();
  await button('开始生成').click();
  await left(9);
  expect(await exported()).toMatch(/<img[^>]+src="data:image[^]+六爻卦盘[^]+研习对话/);
});

test('a service that refuses or is silent leaves the panel usable', async () => {
  await open();
  service.behave({ only: declared.ai.chart, refusal: '今日解析次数已用完' });
  await button('开始生成').click();
  await told('今日解析次数已用完');
  // A silent service ends nothing by itself, so the report has to be stopped before a new one can
  // begin.
  service.behave({ only: declared.ai.chart, silent: true });
  await button('开始生成').click();
  await button('停止生成').click();
  service.behave({});
  await button('开始生成').click();
  await left(9);
});

test('a half-written question stays with its client when a report on another one is opened', async () => {
  const question = page.getByLabel('追问（可选）').locator('visible=true');
  const openReport = async (name: string) => {
    await openList();
    await listed(`解析：${name}`).first().click();
    await page.getByRole('region', { name: '报告锚定' }).getByText(name).waitFor();
  };
  for (const name of ['李四', '张三']) {
    await open(name);
    // open may be content with the region of the former client. Without this wait the report could
    // be started for the wrong one.
    await page.getByRole('region', { name: '当前盘面' }).getByText(name).waitFor();
    await button('开始生成').click();
    await left(9);
  }

  await question.fill('张三几时换工作？');
  // The chart of 张三 stays open. The field follows the client of the report on display, so it
  // changes to the empty draft of 李四.
  await openReport('李四');
  expect(await question.inputValue()).toBe('');
  await question.fill('李四几时结婚？');
  await openReport('张三');
  expect(await question.inputValue()).toBe('张三几时换工作？');
  // Opening the chart instead of a report leads to the same draft, so the question belongs to the
  // client and not to one report.
  await open('李四');
  await expect.poll(() => question.inputValue()).toBe('李四几时结婚？');
});
