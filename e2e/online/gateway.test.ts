import { createServer } from 'node:http';
import type { ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { operations } from '@vondrel/bridge';
import { afterAll, beforeEach, expect, test } from 'vitest';
import type { PageKey } from '../../renderer/src/app/pageKeys';
import { moveCoins } from '../../service/purses';
import { signIn, unanswered } from '../harness';
import { page, service, startForFile } from '../harness/forFile';
import { appOf } from '../harness/appState';

const ASKER = '13800138000';
const RESEARCHER = '13900000000';

/** The gateway passes requests for these paths on, but then sends an answer of its own. */
let outage: { path: string; answer: (response: ServerResponse) => void } | undefined;

const gateway = createServer(async (request, response) => {
  const { url = '', method, headers } = request;
  const body = method === 'GET' ? undefined : Buffer.concat(await request.toArray());
  const sent = { client: 'PC', 'X-Login-Token': String(headers['x-login-token'] ?? '') };
  const reply = await fetch(`http://127.0.0.1:${service.port}${url}`, {
    method,
    headers: sent,
    body,
  });
  const text = await reply.text();
  if (outage && url.startsWith(outage.path)) outage.answer(response);
  else response.end(text);
});
await new Promise<void>((resolve) => gateway.listen(0, '127.0.0.1', resolve));
afterAll(() => {
  gateway.closeAllConnections();
  gateway.close();
});
const { port } = gateway.address() as AddressInfo;
startForFile({ online: true, env: { VONDREL_SERVICE_PORT: String(port) } });
beforeEach(() => {
  outage = undefined;
});

const button = (name: string) => page.getByRole('button', { name, exact: true });
const open = async (key: PageKey) =>
  (await appOf(page)).evaluate(({ actions }, next) => actions.setPage(next), key);

const OUTAGES: [name: string, answer: (response: ServerResponse) => void, told: string][] = [
  [
    'a page',
    (response) => response.writeHead(502).end('<html>502 Bad Gateway</html>'),
    '在线服务暂时不可用（HTTP 502），请稍后重试',
  ],
  [
    'JSON',
    (response) => response.writeHead(502).end('{"code":502,"msg":"Bad Gateway"}'),
    '在线服务暂时不可用（HTTP 502），请稍后重试',
  ],
  ['nothing', (response) => response.destroy(), '网络异常，请检查网络后重试'],
];

test.each(OUTAGES)(
  'reply, tip and payout are not repeated if the gateway loses the answer and sends %s',
  async (name, answer, told) => {
    const pressTwice = async (route: string, press: () => Promise<void>) => {
      outage = { path: route.slice(route.indexOf('/')), answer };
      await press();
      await page.getByText(told).waitFor();
      outage = undefined;
      if (await button('确定').count()) await button('确定').click();
      await press();
      // The next login reloads the page.
      await expect.poll(() => unanswered(page)).toBe(0);
    };

    await signIn(page, service, ASKER);
    await open('plaza');
    await page.locator('.plaza-card', { hasText: '你第一次觉得' }).click();
    const reply = page.getByLabel('回复', { exact: true });
    await reply.fill(`看到${name}。`);
    await pressTwice(operations.community.respond.route, () => reply.press('Enter'));
    await expect.poll(() => reply.inputValue()).toBe('');
    await expect
      .poll(() => page.locator('.response', { hasText: `看到${name}。` }).count())
      .toBe(1);

    // The nickname was changed on another computer, and this one does not know yet.
    service.db.prepare('update account set nickname = ? where phone = ?').run(`改名${name}`, ASKER);
    const balance = () => page.evaluate(async () => (await desk.pay.balance()).balance);
    const before = await balance();
    await button('打赏').first().click();
    await button('10').click();
    await pressTwice(operations.community.tip.route, () => button('打赏 10 Vond币').click());
    await button('打赏 10 Vond币').waitFor({ state: 'detached' });
    expect(await balance()).toBe(before - 10);

    await signIn(page, service, RESEARCHER);
    const { accountId } = service.db
      .prepare<[string], { accountId: number }>('select id accountId from account where phone = ?')
      .get(RESEARCHER)!;
    moveCoins(service.db, {
      accountId,
      purse: 'EARNED',
      transType: 'EARN_CONSULT',
      amount: 20_000,
      remark: '',
    });
    const earned = () =>
      page.evaluate(async () => (await desk.profile.settleBalance())?.approxYuan ?? 0);
    const yuan = await earned();
    await open('profile');
    await page.getByRole('tab', { name: /^收益结算/ }).click();
    await button('申请结算').click();
    await page.getByLabel('输入Vond币数量').fill('10000');
    await button('获取验证码').click();
    await page.getByText(/^\d+s后重发$/).waitFor();
    await page.getByLabel('短信验证码').fill(service.codeFor(RESEARCHER));
    await pressTwice(operations.profile.settleApply.route, () => button('确认结算').click());
    await page.getByText('上一次的结算申请已经提交').waitFor();
    expect(await earned()).toBe(yuan - 100);
  },
);

/** The service says that all went well, but not what. */
const EMPTY = (response: ServerResponse) => response.end('{"code":200,"data":null}');
/** Null may mean that a list is empty. A text in its place means nothing. */
const ODD = (response: ServerResponse) => response.end('{"code":200,"data":"ok"}');
const UNREADABLE = '在线服务返回的数据有误，请稍后重试';

test('earnings are turned into coins once, even if the first answer is unreadable', async () => {
  await signIn(page, service, RESEARCHER);
  await open('profile');
  await page.getByRole('tab', { name: /^收益结算/ }).click();
  await button('转入Vond币余额').click();
  await page.getByLabel('输入转入Vond币数量').fill('1000');
  const { route } = operations.pay.transferSettleToBalance;
  outage = { path: route.slice(route.indexOf('/')), answer: ODD };
  await button('确认转入').click();
  await page.getByText(UNREADABLE).waitFor();
  outage = undefined;
  await button('确定').click();
  await button('确认转入').click();
  await page.getByText('上一次的转入（1,000 Vond币）已经完成，这次没有再转').waitFor();
  await button('确定').click();
  expect(service.db.prepare('select count(*) from transfer').pluck().get()).toBe(1);
});

test('if a topic cannot be read again after an answer, the page says so', async () => {
  await signIn(page, service, RESEARCHER);
  await open('plaza');
  await page.locator('.plaza-card', { hasText: '你第一次觉得' }).click();
  const reply = page.getByLabel('回复', { exact: true });
  await reply.fill('先看福德宫。');
  const { route } = operations.community.detail;
  outage = { path: route.slice(route.indexOf('/')), answer: EMPTY };
  await reply.press('Enter');
  await page.getByText(`没有读到最新的内容：${UNREADABLE}`).waitFor();
  outage = undefined;
  await button('重试').click();
  await page.locator('.response', { hasText: '先看福德宫' }).waitFor();
});

test('every page says if the service sends something unreadable, and offers a new try', async () => {
  await signIn(page, service, RESEARCHER);
  const press = (name: string) => async () => {
    await open('plaza');
    await button(name).click();
  };
  const tab = (name: RegExp) => async () => {
    await open('profile');
    await page.getByRole('tab', { name }).click();
  };
  const visits = [
    () => open('plaza'),
    press('我的咨询'),
    press('我的回应'),
    press('研习者榜'),
    tab(/^账户信息/),
    tab(/^收益结算/),
    () => open('message'),
    () => open('certification'),
    () => open('market'),
    () => open('myassets'),
  ];
  for (const visit of visits) {
    await open('home');
    // The page before it stays until this one is loaded.
    await page.getByText('命盘总数').waitFor();
    await expect.poll(() => page.getByText(UNREADABLE).count()).toBe(0);
    outage = { path: '/', answer: ODD };
    await visit();
    await page.getByText(UNREADABLE).first().waitFor();
    outage = undefined;
    // Some pages load several things, and each of them has its own button.
    const retry = async () => {
      await button('重试').evaluateAll((all: HTMLElement[]) => all.forEach((each) => each.click()));
      return page.getByText(UNREADABLE).count();
    };
    await expect.poll(retry).toBe(0);
  }
});

let phones = 13_700_000_000;
/** Of somebody who has never taken an exam. */
const newPhone = () => String(++phones);

/** What the service has of the answers of the latest attempt, as a JSON text. */
const savedText = () =>
  service.db
    .prepare<[], string>('select answers from exam_attempt order by id desc')
    .pluck()
    .get()!;
const ok = (data: unknown) => (response: ServerResponse) =>
  response.end(JSON.stringify({ code: 200, data }));
const letter = (name: string) => page.getByRole('button', { name: new RegExp(`^${name}[^O]`) });

/** Begins an exam, answers its first question and leaves. */
async function answerOne(): Promise<void> {
  await open('certification');
  await button('报名考试').first().click();
  await letter('A').click();
  await button('退出考试（进度保留）').click();
  await button('确定').click();
  await expect.poll(savedText).toBe('{"q_1":"A"}');
}

/** The answers that another computer has saved are only there if the reply tells them. */
test.each<[name: string, count: number, answer: (response: ServerResponse) => void]>([
  ['a record', 2, (response) => ok(JSON.parse(savedText()))(response)],
  ['null', 1, ok(null)],
  ['a refusal', 1, (response) => response.end('{"code":500,"msg":"暂无进度"}')],
  ['the JSON text', 2, (response) => ok(savedText())(response)],
  ['a list', 1, ok([{ index: 1, answer: 'A' }])],
  ['404', 1, (response) => response.writeHead(404).end('<html>404 Not Found</html>')],
  ['403', 1, (response) => response.writeHead(403).end('{"code":403,"msg":"Forbidden"}')],
  [
    'a record with the answers',
    2,
    (response) => ok({ sessionNo: 'S1', answers: JSON.parse(savedText()) })(response),
  ],
  ['a record with the JSON text', 2, (response) => ok({ answers: savedText() })(response)],
  ['nothing', 1, (response) => response.end()],
])('an exam is begun, saved and handed in if its saved answers come as %s', async (...given) => {
  const [, count, answer] = given;
  await signIn(page, service, newPhone());
  outage = { path: '/exam/progress/', answer };
  await answerOne();
  service.db.exec(`update exam_attempt set answers = '{"q_1":"A","q_2":"C"}'`);
  await button('继续考试').click();
  await button('确定').click();
  await page.getByText(`已答 ${count}/`).waitFor();
  await button('交卷').click();
  await button('确定').click();
  await page.getByText('未通过').waitFor();
  expect(Object.keys(JSON.parse(savedText()) as object)).toHaveLength(count);
});

test('saved answers are asked for again if there was no reply, and not overwritten', async () => {
  await signIn(page, service, newPhone());
  await answerOne();
  const elsewhere = '{"q_1":"A","q_2":"C"}';
  service.db.prepare('update exam_attempt set answers = ?').run(elsewhere);
  outage = { path: '/exam/progress/', answer: (response) => response.destroy() };
  await button('继续考试').click();
  await button('确定').click();
  await page.getByText('网络异常').waitFor();
  expect(savedText()).toBe(elsewhere);
  outage = undefined;
  await button('重试').click();
  await page.getByText('已答 2/').waitFor();
  await button('退出考试（进度保留）').click();
  await button('确定').click();
});
