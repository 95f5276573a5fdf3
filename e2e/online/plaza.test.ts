import { operations } from '@vondrel/bridge';
import type { Route } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { pressForLogin, signIn } from '../harness';
import { page, restart, service, startForFile } from '../harness/forFile';
import { appOf } from '../harness/appState';
import { lineEndsOffBorders } from '../harness/boardLines';
import { measureTexts } from '../harness/boardTexts';
import { openChart } from '../harness/openChart';

const ASKER = '13800138000';
const RESEARCHER = '13900000000';

startForFile({ online: true });

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const dialog = () => page.getByRole('dialog').last();
const openSquare = async () => {
  const state = await appOf(page);
  // The square only opens with its list when another page was shown before.
  await state.evaluate(({ actions }) => actions.setPage('home'));
  await page.getByRole('heading', { name: '研习广场' }).waitFor({ state: 'detached' });
  await state.evaluate(({ actions }) => actions.setPage('plaza'));
  await page.getByRole('heading', { name: '研习广场' }).waitFor();
};
const openTopic = (title: string) => page.locator('.plaza-card', { hasText: title }).click();
const answerOf = (text: string) => page.locator('.response', { hasText: text });
const balance = () => page.evaluate(async () => (await desk.pay.balance()).balance);
const logIn = async () => {
  await dialog().getByLabel('手机号').fill(ASKER);
  await button('获取验证码').click();
  await page.getByText('验证码已发送').waitFor();
  await dialog().getByLabel('验证码', { exact: true }).fill(service.codeFor(ASKER));
  await dialog().getByRole('button', { name: '登录', exact: true }).click();
  await dialog().waitFor({ state: 'hidden' });
};

test('the lists of the square are open to everybody, but a topic needs a login', async () => {
  await openSquare();
  await button('研习者榜').click();
  await page.locator('.rank-row', { hasText: '云山' }).getByRole('button').first().click();
  await page.getByText('VDL2-000217').waitFor();
  await button('← 研习者榜').click();
  await button('← 研习广场').click();
  await page.locator('.plaza-card').first().click();
  await logIn();
  await page.locator('.plaza-card').first().click();
  await page.getByText(/^回答（/).waitFor();
  // The sidebar entry of the open page returns to its list.
  await page.getByTitle(/^广场（/).click();
  await page.getByRole('dialog', { name: '广场' }).getByText('研习广场').click();
  await page.getByRole('heading', { name: '研习广场' }).waitFor();
});

test('求测 attaches a saved chart to the new topic, and refuses an unsaved one', async () => {
  await openChart(page, { shushu: 'char8' });
  await button('求测').click();
  await dialog().getByText('当前是临时盘（还没保存进档案库），无法关联到话题。').waitFor();
  await button('确定').click();
  const uid = await page.evaluate(
    async () =>
      (await desk.db.addPerson({ name: '张三', gender: 1, bornDate: '1984-02-04 23:30' })).uid,
  );
  await openChart(page, { shushu: 'char8', uid });
  await button('求测').click();
  await dialog().getByText('已关联命盘：张三').waitFor();
  // Everybody can read the title, even without a login.
  expect(await dialog().getByLabel('标题').inputValue()).toBe('命主求测');
  await dialog().getByText('每位登录的用户都能看到「张三」的全名和出生时间').waitFor();
  expect(await dialog().getByLabel('领域').inputValue()).toBe('BAZI');
});

/** Drops pictures of these types on the dialog, as from a file manager. */
const drop = (types: string[]) =>
  page.evaluate(async (wanted) => {
    const files = new DataTransfer();
    for (const type of wanted) {
      const canvas = new OffscreenCanvas(40, 30);
      canvas.getContext('2d')!.fillRect(0, 0, 20, 30);
      const name = `pan.${type.slice('image/'.length)}`;
      files.items.add(new File([await canvas.convertToBlob({ type })], name, { type }));
    }
    const event = { dataTransfer: files, bubbles: true, cancelable: true };
    const zone = document.querySelector('.post-pictures')!;
    // The shell refuses files that no element has accepted, so drop them only if one has.
    let isTaken = false;
    document.addEventListener('dragover', (over) => (isTaken = over.defaultPrevented), {
      once: true,
    });
    zone.dispatchEvent(new DragEvent('dragover', event));
    if (isTaken) zone.dispatchEvent(new DragEvent('drop', event));
  }, types);

test('a topic is published with bounty and pictures, and failures lose no input', async () => {
  await drop(['image/png', 'image/webp', 'image/jpeg']);
  await drop(['image/png']);
  await page.getByText('最多 3 张图片', { exact: true }).waitFor();
  await button('确定').click();
  await page.getByText('上传中…').first().waitFor({ state: 'hidden' });

  await dialog().getByLabel('悬赏（Vond币）').selectOption('自定义');
  await dialog().getByLabel('自定义悬赏').fill('3001');
  await button('发布').click();
  await dialog().getByText('Vond币余额不足', { exact: true }).waitFor();
  await dialog().getByLabel('悬赏（Vond币）').selectOption('300 Vond币');
  const publish = { route: 'POST /study/consultation/{consultNo}/publish' } as const;
  service.behave({ only: publish, refusal: '发布的人太多' });
  await button('发布').click();
  await dialog().getByText('发布的人太多').waitFor();
  await dialog().getByLabel('悬赏（Vond币）').selectOption('500 Vond币');

  await page.keyboard.press('Escape');
  await page.getByText('放弃尚未发布的内容？').waitFor();
  await button('取消').last().click();

  // The topic is published, but the answer is lost. The second try must not pay again.
  service.behave({ only: publish, breaks: true });
  await button('发布').click();
  await dialog().getByText('网络异常，请检查网络后重试').waitFor();
  service.behave({});
  await button('发布').click();
  await page.getByRole('heading', { name: '命主求测' }).first().waitFor();
  expect(await page.locator('.topic-pictures img').count()).toBe(3);
  await page.getByText('甲子').first().waitFor();
  expect(await balance()).toBe(2500);
  // No draft from before the change may be left, as it could still be published and paid for.
  expect(await page.evaluate(() => desk.community.myDrafts())).toMatchObject({ total: 0 });
});

test('an invited researcher answers, and gets a tip, a review and messages', async () => {
  await openSquare();
  await button('研习者榜').click();
  await page
    .locator('.rank-row', { hasText: '云山' })
    .getByRole('button', { name: '邀请话题' })
    .click();
  await dialog().getByText('云山').waitFor();
  await dialog().getByLabel('标题').fill('想请云山看看');
  await dialog().getByLabel('正文').fill('今年适合搬家吗？');
  await button('发布').click();
  await page.getByText('还没有回答').waitFor();

  await signIn(page, service, RESEARCHER);
  await openSquare();
  await openTopic('想请云山看看');
  const reply = page.getByLabel('回复', { exact: true });
  await reply.fill('适合。');
  // The researcher leaves the topic in the middle of the reply.
  await openSquare();
  await openTopic('想请云山看看');
  await reply.press('Shift+Enter');
  await reply.pressSequentially('春天更好。');
  await reply.press('Enter');
  await answerOf('春天更好').waitFor();
  expect(await reply.inputValue()).toBe('');
  // A half-written reply also keeps the answer that it belongs to.
  await answerOf('春天更好').getByRole('button', { name: '回复' }).click();
  await reply.fill('另外');
  await openSquare();
  await openTopic('想请云山看看');
  await page.getByText('回复「云山」').waitFor();
  await reply.fill('');
  await button('← 广场').click();
  await button('我的回应').click();
  await page.getByRole('tab', { name: '待确认' }).click();
  await page.locator('.mine-row', { hasText: '想请云山看看' }).waitFor();
  const earned = () =>
    page.evaluate(async () => (await desk.profile.settleBalance())?.tipBalance ?? 0);
  const earnedBefore = await earned();

  await signIn(page, service, ASKER);
  await openSquare();
  await openTopic('想请云山看看');
  await button('赞 0').click();
  await button('赞 1').waitFor();
  await button('打赏').click();
  await button('自定义').click();
  await page.getByLabel('打赏数量').fill('25');
  await button('打赏 25 Vond币').click();
  await page.getByText('已收到打赏 25 Vond币，点击查看').waitFor();
  // What was judged on another computer meanwhile stays.
  const judge = (recognition: string | null) =>
    service.db
      .prepare(`update response set recognition = ? where content like '%春天更好%'`)
      .run(recognition);
  await button('采纳').click();
  judge('PARTIAL');
  await button('确定').click();
  await dialog().getByText('这条回应已经确认过').waitFor();
  await button('确定').click();
  judge(null);
  await openSquare();
  await openTopic('想请云山看看');
  await button('采纳').click();
  await button('确定').click();
  // A postponed review can be opened from the answer, and 认可 changed to 部分认可.
  await button('取消').click();
  await button('去评价').click();
  await dialog().getByRole('button', { name: /^认可/, pressed: true }).waitFor();
  await dialog()
    .getByRole('button', { name: /^部分认可/ })
    .click();
  await button('提交评价').click();
  await dialog().getByText('请完成全部分项打分').waitFor();
  for (const name of ['学术价值', '解析深度', '表述清晰度', '经典引用准确性'])
    await button(`${name} 4 分`).click();
  await button('提交评价').click();
  await button('查看评价').click();
  await dialog().getByText('部分认可').waitFor();
  await button('收起').click();
  expect(await balance()).toBe(2500 - 500 - 25);
  await button('结束话题').click();
  await button('确定').click();
  await page.getByText('该话题已完成，不再接受新的回复').waitFor();

  await restart();
  await signIn(page, service, RESEARCHER);
  expect(await earned()).toBe(earnedBefore + 25);
  const news = await page.evaluate(async () => (await desk.message.list(null, 1, 6)).list);
  expect(news.map(({ msgTypeDesc }) => msgTypeDesc)).toEqual([
    '话题收益',
    '收到评价',
    '回应确认',
    '回应确认',
    '打赏',
    '点赞',
  ]);
});

test('before a topic ends, the question says how much is refunded', async () => {
  await signIn(page, service, ASKER);
  await openSquare();
  await openTopic('命主求测');
  await page.getByText('还没有回答').waitFor();
  await page.getByLabel('回复', { exact: true }).fill('补充：时辰是准的。');
  await button('回复').last().click();
  await answerOf('时辰是准的').waitFor();

  // Another user answers meanwhile, and deletes the answer later.
  service.db
    .prepare(
      `insert into response (consultNo, userId, content, createTime, pendingAudit)
       select consultNo, (select id from account where phone = ?), '迟来一步', createTime, 0
       from topic where title = '命主求测'`,
    )
    .run(RESEARCHER);
  for (const [ending, told] of [
    ['结束话题', '赏金 500 Vond币按平台规则结算，不一定退回'],
    ['撤回话题', '赏金的 50%（250 Vond币）退回给你'],
  ] as const) {
    await button(ending).click();
    await dialog().getByText(told).waitFor();
    await button('取消').click();
  }
  await answerOf('迟来一步').waitFor();
  service.db.prepare(`update response set deleted = 1 where content = '迟来一步'`).run();
  await button('← 广场').click();
  await button('我的咨询').click();
  await page
    .locator('.mine-row', { hasText: '命主求测' })
    .getByRole('button', { name: '撤回' })
    .click();
  await dialog().getByText('撤回后赏金 500 Vond币将全额退回').waitFor();
  // If that changes while the question is open, the user is asked again.
  service.db.prepare(`update response set deleted = 0 where content = '迟来一步'`).run();
  await button('确定').click();
  await dialog().getByText('赏金的 50%（250 Vond币）退回给你').waitFor();
  service.db.prepare(`update response set deleted = 1 where content = '迟来一步'`).run();
  await button('确定').click();
  await dialog().getByText('撤回后赏金 500 Vond币将全额退回').waitFor();
  await button('确定').click();
  await page.locator('.mine-row', { hasText: '命主求测' }).getByText('已撤销').waitFor();
  expect(await balance()).toBe(2500 - 25);
});

test('a topic, a response and a user can be reported', async () => {
  const report = async (reason: string) => {
    await button('提交举报').click();
    await dialog().getByText('请选择举报原因', { exact: true }).waitFor();
    await button(reason).click();
    await button('提交举报').click();
    await dialog().getByText('举报已提交，我们会在48小时内处理').waitFor();
    await button('确定').click();
  };
  await openSquare();
  await page.locator('.plaza-card', { hasText: '已完成' }).last().click();
  await page.getByTitle('举报该话题').click();
  await report('抄袭');
  await page.locator('.response').first().getByRole('button', { name: '举报' }).click();
  await report('虚假信息');
  await button('← 广场').click();
  await button('研习者榜').click();
  await page.locator('.rank-row').first().getByRole('button').first().click();
  await page.getByTitle('举报该用户').click();
  await report('其他');
  const stored = service.db.prepare('select targetType, reasonType from report').raw().all();
  expect(stored).toEqual([
    ['CONSULTATION', 'PLAGIARISM'],
    ['RESPONSE', 'FALSE_INFO'],
    ['USER', 'OTHER'],
  ]);
});

test('users can delete their reply deep in a thread; the replies below it stay', async () => {
  await signIn(page, service, RESEARCHER);
  await page.evaluate(async () => {
    const { list } = await desk.community.listSquare({ page: 1, pageSize: 50 });
    const { consultNo } = list.find(({ consultMode }) => consultMode === 'FREE_DISCUSSION')!;
    let parentResponseId: number | string | null = null;
    for (const content of ['第一层', '第二层', '第三层', '第四层', '第五层']) {
      await desk.community.respond({ consultNo, content, parentResponseId });
      let rows = (await desk.community.detail(consultNo)).responses;
      while (rows?.length) {
        const last = rows.at(-1)!;
        parentResponseId = last.responseId;
        rows = last.children;
      }
    }
  });
  await openSquare();
  await page.locator('.plaza-card', { hasText: '免费讨论' }).first().click();
  const left = async (text: string) => (await answerOf(text).boundingBox())!.x;
  expect((await left('第五层')) - (await left('第一层'))).toBe(72);
  await answerOf('第三层').getByRole('button').click();
  await dialog().getByText('其下的回复仍会保留').waitFor();
  await button('确定').click();
  await answerOf('第三层').waitFor({ state: 'detached' });
  const texts = await page.locator('.response-text').allTextContents();
  expect(texts.slice(-5)).toEqual(['第一层', '第二层', '该评论已删除', '第四层', '第五层']);
});

test('the chart of a topic can be moved, widened, maximised and folded', async () => {
  await signIn(page, service, ASKER);
  await openSquare();
  await button('我的咨询').click();
  await page.getByText('命主求测').click();
  await page.locator('.mp-palace').first().waitFor();
  const pane = page.locator('.study-pane');
  const box = async () => (await pane.boundingBox())!;
  const drag = async (from: { x: number; y: number }, x: number, y: number) => {
    await page.mouse.move(from.x, from.y);
    await page.mouse.down();
    await page.mouse.move(from.x + x, from.y + y, { steps: 4 });
    await page.mouse.up();
  };
  const start = await box();
  const besideQuestion = async () => {
    const question = (await page.locator('.topic-main').boundingBox())!;
    return (await box()).x - question.x - question.width;
  };
  const figures = (await page.locator('.topic-side').boundingBox())!;
  expect(await besideQuestion()).toBeGreaterThan(0);
  expect(start.x + start.width).toBeLessThan(figures.x);
  const window = await page.evaluate(() => ({ width: innerWidth, height: innerHeight }));
  await page.setViewportSize({ width: 1024, height: 700 });
  await expect.poll(besideQuestion).toBeGreaterThan(0);
  await page.setViewportSize(window);
  await expect.poll(box).toEqual(start);
  // 三合 has the smallest texts.
  await page.getByRole('tab', { name: '三合' }).click();
  await expect
    .poll(() => measureTexts(page, '.mp-board', '[data-dizhi]'))
    .toMatchObject({ faults: [] });
  expect((await measureTexts(page, '.mp-board', '[data-dizhi]')).smallest).toBeGreaterThan(9.5);
  await drag({ x: start.x + 20, y: start.y + 12 }, -120, 30);
  const moved = await box();
  expect([moved.x - start.x, moved.y - start.y]).toEqual([-120, 30]);
  await drag({ x: moved.x + moved.width, y: moved.y + 200 }, 480 - moved.width, 0);
  expect((await box()).width).toBe(480);

  const offBorders = () => lineEndsOffBorders(page, '.fg-long-inner polyline');
  for (const [style, cell] of [
    ['飞星', '.mp-feixing'],
    ['三合', '.mp-sanhe'],
    ['四化', '.mp-sihua'],
  ] as const) {
    await page.getByRole('tab', { name: style }).click();
    await expect.poll(() => page.locator(cell).count()).toBe(12);
  }
  await expect.poll(offBorders).toBeLessThan(1);
  await button('全屏').click();
  await expect.poll(offBorders).toBeLessThan(1);
  await button('还原').click();
  expect([(await box()).x, (await box()).width]).toEqual([moved.x, 480]);
  await button('缩小').click();
  const launcher = page.getByTitle('展开关联盘面（可拖动）');
  const place = (await launcher.boundingBox())!;
  await drag({ x: place.x + 20, y: place.y + 20 }, -40, -40);
  expect(await pane.count()).toBe(0);
  await launcher.click();
  expect((await box()).x).toBe(moved.x);
});

test('an outage loses no typed reply, and each list can be loaded again afterwards', async () => {
  await openSquare();
  await page.locator('.plaza-card', { hasText: '免费讨论' }).first().click();
  const reply = page.getByLabel('回复', { exact: true });
  await reply.waitFor();
  service.behave({ breaks: true });
  await reply.fill('还在。');
  await reply.press('Enter');
  await dialog().getByText('网络异常，请检查网络后重试').waitFor();
  await button('确定').click();
  expect(await reply.inputValue()).toBe('还在。');
  await button('← 广场').click();
  await page.getByText('网络异常，请检查网络后重试').waitFor();
  expect(await page.locator('.plaza-card').count()).toBeGreaterThan(0);
  for (const list of ['我的咨询', '我的回应', '研习者榜']) {
    await button(list).click();
    await page.getByText('网络异常，请检查网络后重试').waitFor();
    service.behave({});
    await button('重试').click();
    await page.locator('.growing article').first().waitFor();
    service.behave({ breaks: true });
    await button(/^← (研习)?广场$/).click();
  }
  service.behave({});
});

test('a reply is sent once, even if its author leaves the topic and comes back', async () => {
  await signIn(page, service, ASKER);
  await openSquare();
  await openTopic('你第一次觉得');
  const reply = page.getByLabel('回复', { exact: true });
  await reply.fill('看到迁移宫。');
  const held = service.hold(operations.community.respond);
  await reply.press('Enter');
  await held.arrived;
  await openSquare();
  await openTopic('你第一次觉得');
  await button('发送中…').waitFor();
  held.release();
  await answerOf('看到迁移宫').waitFor();
  expect(await reply.inputValue()).toBe('');
  expect(await answerOf('看到迁移宫').count()).toBe(1);
});

test('topic, reply and tip are not repeated after their answer was lost', async () => {
  await signIn(page, service, ASKER);
  const loseAnswer = async (only: { route: Route }, press: () => Promise<void>) => {
    service.behave({ only, breaks: true });
    await press();
    await page.getByText('网络异常').waitFor();
    service.behave({});
  };
  await openSquare();
  await button('发布话题').click();
  await dialog().getByRole('tab', { name: '免费讨论' }).click();
  await dialog().getByLabel('标题').fill('命宫无主星');
  await dialog().getByLabel('正文').fill('借对宫吗？');
  await loseAnswer({ route: 'POST /study/consultation/{consultNo}/publish' }, () =>
    button('发布').click(),
  );
  await dialog().getByLabel('标题').fill('命宫无主星，怎么看');
  await button('发布').click();
  await dialog().getByText('话题在改动前已经发布').waitFor();
  // The login ends, and the typed text stays.
  await page.evaluate(() => desk.auth.logout());
  await pressForLogin(page, button('发布'));
  await page.keyboard.press('Escape');
  expect(await dialog().getByLabel('标题').inputValue()).toBe('命宫无主星，怎么看');
  // A reload keeps the text as well, until the user closes the dialog with 取消.
  await signIn(page, service, ASKER);
  await openSquare();
  for (const kept of ['命宫无主星，怎么看', '']) {
    await button('发布话题').click();
    expect(await dialog().getByLabel('标题').inputValue()).toBe(kept);
    await button('取消').click();
  }

  await openTopic('你第一次觉得');
  const reply = page.getByLabel('回复', { exact: true });
  await reply.fill('看到财帛宫。');
  await loseAnswer(operations.community.respond, () => reply.press('Enter'));
  await button('确定').click();
  await reply.press('Enter');
  await expect.poll(() => reply.inputValue()).toBe('');
  await expect.poll(() => answerOf('看到财帛宫').count()).toBe(1);

  const before = await balance();
  await button('打赏').first().click();
  await button('10').click();
  await loseAnswer(operations.community.tip, () => button('打赏 10 Vond币').click());
  await button('打赏 10 Vond币').click();
  await page.getByText('上一次的打赏已经到账').waitFor();
  await button('确定').click();
  await button('打赏 10 Vond币').waitFor({ state: 'detached' });
  expect(await balance()).toBe(before - 10);

  // A tip that arrives late must not close the panel, which is open for another answer by now.
  const got = () => page.getByText(/^已收到打赏/).allTextContents();
  const gotBefore = await got();
  const held = service.hold(operations.community.tip);
  await button('打赏').first().click();
  await button('打赏 100 Vond币').click();
  await button('打赏').nth(1).click();
  await held.arrived;
  held.release();
  await expect.poll(got).not.toEqual(gotBefore);
  await button('打赏 100 Vond币').click();
  await expect.poll(balance).toBe(before - 210);
});

test('an expired login opens the login dialog once, and the typed reply is kept', async () => {
  await openSquare();
  await openTopic('你第一次觉得');
  const reply = page.getByLabel('回复', { exact: true });
  await reply.fill('还没寄出');
  service.db.exec('delete from session');
  await reply.press('Enter');
  await logIn();
  // No other message about the login is left behind the dialog, and the topic is still open.
  expect(await dialog().count()).toBe(0);
  await expect.poll(() => reply.inputValue()).toBe('还没寄出');
  // Another account does not get the reply.
  await signIn(page, service, RESEARCHER);
  await openSquare();
  await openTopic('你第一次觉得');
  await expect.poll(() => reply.inputValue()).toBe('');

  // Without a login the page must ask for one, and not say that there are no answers.
  await button('← 广场').click();
  await button('我的回应').click();
  await page.locator('.mine-row').first().waitFor();
  service.db.exec('delete from session');
  await page.getByRole('tab', { name: '待确认' }).click();
  await page.getByText('登录后可查看').waitFor();
  await button('登录').last().click();
  await logIn();
});

test('no topic is listed twice when others are published while the user scrolls', async () => {
  await signIn(page, service, RESEARCHER);
  const publish = (count: number) =>
    page.evaluate(async (topics) => {
      for (let i = 0; i < topics; i++) {
        const { consultNo } = await desk.community.saveDraft({
          title: `第 ${topics}-${i} 题`,
          description: '一问',
          consultMode: 'FREE_DISCUSSION',
          studyField: 'OTHER',
        });
        await desk.community.publish(consultNo);
      }
    }, count);
  await publish(25);
  await openSquare();
  const titles = page.locator('.plaza-title');
  await expect.poll(() => titles.count()).toBe(20);
  await publish(2);
  await page.locator('.plaza-card').last().scrollIntoViewIfNeeded();
  await expect.poll(() => titles.count()).toBeGreaterThan(20);
  const shown = await titles.allTextContents();
  expect(new Set(shown).size).toBe(shown.length);
});

test('among their responses, users find those that still wait, and the coins of the others', async () => {
  await signIn(page, service, ASKER);
  const consultNo = await page.evaluate(async () => {
    const topic = { title: '一题多答', description: '一问', studyField: 'OTHER', consultFee: 100 };
    const draft = await desk.community.saveDraft({ ...topic, consultMode: 'PAID_CONSULT' });
    await desk.community.publish(draft.consultNo);
    return draft.consultNo;
  });
  const answer = service.db.prepare(
    `insert into response (consultNo, userId, content, createTime, recognition, earnAmount)
     select ?, id, '答', ?, ?, ? from account where phone = ${RESEARCHER}`,
  );
  answer.run(consultNo, '2040-01-01 08:00:00', null, 0);
  for (let i = 10; i < 35; i++)
    answer.run(consultNo, `2040-01-02 08:00:${i}`, 'APPROVED', i === 34 ? 30 : 0);

  await signIn(page, service, RESEARCHER);
  await openSquare();
  await button('我的回应').click();
  const rows = page.locator('.mine-row', { hasText: '一题多答' });
  const earned = rows.locator('.mine-earned');
  await expect.poll(() => earned.first().innerText()).toBe('收益 +\u00A030 Vond币');
  expect(await earned.nth(1).innerText()).toBe('收益 待结算');
  await page.getByRole('tab', { name: '待确认' }).click();
  await expect.poll(() => rows.count()).toBe(1);
  await page.getByText('没有更多了').waitFor();
  expect(await rows.innerText()).toContain('待确认');
});

test('a topic has the birth that the board shows, and the current name of the person', async () => {
  const { uid } = await page.evaluate(() =>
    desk.db.addPerson({ name: '张三', gender: 1, bornDate: '1984-02-04 23:30' }),
  );
  await openChart(page, { uid });
  await (await appOf(page)).evaluate(({ actions }) => actions.adjustActiveHour(-2));
  await button('求测').click();
  await dialog().getByText('已关联命盘：张三，按盘上的 1984-02-04 21:30').waitFor();
  await dialog().getByLabel('标题').fill('时辰拨过的盘');
  await dialog().getByLabel('悬赏（Vond币）').selectOption('100 Vond币');
  await page.evaluate((id) => desk.db.updatePerson(id, { name: '张三丰' }), uid);
  await dialog().getByText('已关联命盘：张三丰').waitFor();
  await button('发布').click();
  await page.getByRole('heading', { name: '时辰拨过的盘' }).first().waitFor();
  const received = await page.evaluate(async () => {
    const { list } = await desk.community.myAsked(1, 40);
    const { consultNo } = list.find(({ title }) => title === '时辰拨过的盘')!;
    return (await desk.community.detail(consultNo)).fateInfo;
  });
  expect(received).toMatchObject({ fateName: '张三丰', solarDate: '1984-02-04 21:30' });
});
