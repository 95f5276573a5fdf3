import type { ConsultResponse, Recognition } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { accountOf, addAccount, RESEARCHER } from '../people';
import { contentOf } from '../purses';
import { SmsCodes } from '../smsCodes';
import { openStore } from '../store';
import { localTime } from '../times';
import { closeTopic, endExpired, withdrawTopic } from './ending';
import { judge } from './judging';
import { publishTopic, saveDraft } from './publishing';
import { detailOf } from './reading';
import { deleteResponse, respond, toggleLike } from './responding';
import { topicOf } from './tables';
import { tip, tipsOfResponse, tipsOfTopic } from './tipping';

const state = openStore(undefined, { codes: new SmsCodes(() => {}), print: () => {} });
const { db } = state;
const researcher = accountOf(db, RESEARCHER)!;
const other = { ...addAccount(state, { phone: '13700000001' }), certLevel: 'L1' };
let people = 0;
const newAsker = () => addAccount(state, { phone: `136${String(++people).padStart(8, '0')}` });

const ask = (askerId: number, part = {}) => {
  const { consultNo } = saveDraft(db, askerId, {
    title: '事业',
    description: '想看看今年。',
    consultMode: 'PAID_CONSULT',
    studyField: 'ZIWEI',
    consultFee: 500,
    ...part,
  });
  publishTopic(db, askerId, consultNo);
  return consultNo;
};
const coinsOf = (id: number) => contentOf(db, id, 'COIN').total;
const earningsOf = (id: number) => contentOf(db, id, 'EARNED').total;
/** The coins in all purses and in the bounties of open topics. */
const allCoins = () =>
  db
    .prepare<[], number>(
      `select (select sum(amount) from coin_move)
         + (select sum(consultFee) from topic where status in (2, 3))`,
    )
    .pluck()
    .get();

test('the sample topics cover all states, and the sample researcher has the planned earnings', () => {
  const titles = db
    .prepare<[], { title: string; status: number }>('select title, status from topic')
    .all();
  expect(new Set(titles.map(({ status }) => status))).toEqual(new Set([2, 3, 4, 5]));
  const earned = contentOf(db, researcher.id, 'EARNED');
  expect(earned).toEqual({ total: 25_000, tips: 5000 });
});

type End = (asker: number, consultNo: string) => void;
const withdraw: End = (asker, consultNo) => withdrawTopic(db, asker, consultNo);
const close: End = (asker, consultNo) => closeTopic(db, asker, consultNo);
const expire: End = () => endExpired(db, localTime(new Date(Date.now() + 8 * 24 * 3600_000)));

test.each<[string, End, (Recognition | null)[], number, number[]]>([
  ['withdrawn without an answer', withdraw, [], 500, [0, 0]],
  [
    'withdrawn with two answers that the asker has not judged',
    withdraw,
    [null, null],
    250,
    [100, 100],
  ],
  ['expired with an answer that the asker has not judged', expire, [null], 250, [200, 0]],
  ['ended with an answer that was not approved', close, ['NOT_APPROVED'], 250, [200, 0]],
  [
    'ended with one approved and one partly approved answer',
    close,
    ['APPROVED', 'PARTIAL'],
    0,
    [333, 167],
  ],
  ['withdrawn with one approved answer', withdraw, ['APPROVED', null], 0, [500, 0]],
])('a bounty of 500, %s', (_, end, recognitions, refund, shares) => {
  const asker = newAsker().id;
  // Ends the open topics of other tests, which would otherwise end together with this one.
  expire(asker, '');
  const answerers = [researcher, other];
  const earned = answerers.map(({ id }) => earningsOf(id));
  const before = allCoins();
  const consultNo = ask(asker);
  expect(coinsOf(asker)).toBe(2500);
  recognitions.forEach((recognition, i) => {
    const responseId = respond(db, answerers[i]!, { consultNo, content: '可以。' });
    if (recognition) judge(db, asker, { consultNo, responseId, recognition });
  });
  end(asker, consultNo);
  expect(coinsOf(asker)).toBe(2500 + refund);
  expect(answerers.map(({ id }, i) => earningsOf(id) - earned[i]!)).toEqual(shares);
  expect(allCoins()).toBe(before);
  expect(() => withdraw(asker, consultNo)).toThrow('不能撤回');
});

test('what the service refuses', () => {
  const asker = newAsker();
  const free = { consultMode: 'FREE_DISCUSSION' };
  const consultNo = ask(asker.id, { targetUserId: researcher.id, visibility: 'PRIVATE' });
  publishTopic(db, asker.id, consultNo);
  expect(coinsOf(asker.id)).toBe(2500);
  const answer = respond(db, researcher, { consultNo, content: '可以。' });
  const guest = newAsker();
  const refused: [string, () => unknown][] = [
    ['只有话题发起人', () => close(guest.id, consultNo)],
    [
      '只有话题发起人',
      () => judge(db, guest.id, { consultNo, responseId: answer, recognition: 'APPROVED' }),
    ],
    ['余额不足', () => ask(asker.id, { consultFee: 2501 })],
    ['不能低于 100', () => ask(asker.id, { consultFee: 99 })],
    ['不能指定自己', () => ask(asker.id, { targetUserId: asker.id })],
    ['私密话题', () => respond(db, other, { consultNo, content: '我也来。' })],
    ['私密话题', () => toggleLike(db, other.id, answer)],
    ['私密话题', () => tipsOfTopic(db, other.id, consultNo)],
    ['私密话题', () => tipsOfResponse(db, other.id, answer)],
    ['初级以上研习者', () => respond(db, guest, { consultNo: ask(asker.id), content: '我来。' })],
    ['不能打赏自己', () => tip(db, researcher.id, { responseId: answer, amount: 10 })],
    ['最低打赏', () => tip(db, asker.id, { responseId: answer, amount: 9 })],
    ['只能删除自己的', () => deleteResponse(db, asker.id, answer)],
  ];
  for (const [sentence, act] of refused) expect(db.transaction(act)).toThrow(sentence);
  expect(detailOf(db, consultNo, other)).toMatchObject({ canViewResponses: false, responses: [] });
  expect(respond(db, guest, { consultNo: ask(asker.id, free), content: '我来。' })).toBeGreaterThan(
    0,
  );
});

test('a deleted answer earns nothing, and the asker gets the whole bounty back', () => {
  const asker = newAsker().id;
  const before = earningsOf(researcher.id);
  const consultNo = ask(asker);
  deleteResponse(db, researcher.id, respond(db, researcher, { consultNo, content: '可以。' }));
  withdraw(asker, consultNo);
  expect([coinsOf(asker), earningsOf(researcher.id)]).toEqual([3000, before]);
});

test('a deleted reply keeps its place and its replies', () => {
  const asker = newAsker();
  const consultNo = ask(asker.id);
  const first = respond(db, researcher, { consultNo, content: '一' });
  const second = respond(db, asker, { consultNo, content: '二', parentResponseId: first });
  respond(db, researcher, { consultNo, content: '三', parentResponseId: second });
  respond(db, other, { consultNo, content: '审核中', isInAudit: true });
  deleteResponse(db, asker.id, second);
  const [thread, ...others] = detailOf(db, consultNo, asker).responses!;
  const shape = ({ content, deleted, children = [] }: ConsultResponse): unknown => [
    content,
    deleted,
    children.map(shape),
  ];
  expect(shape(thread!)).toEqual(['一', false, [['', true, [['三', false, []]]]]]);
  expect(others).toEqual([]);
  expect(detailOf(db, consultNo, other).responses).toHaveLength(2);
  expect(topicOf(db, consultNo).status).toBe(3);
});

test('only its author can open a draft, and replies are nested 50 levels deep at most', () => {
  const asker = newAsker();
  const title = { title: '草稿', description: '还没想好。', studyField: 'ZIWEI' };
  const draft = saveDraft(db, asker.id, { ...title, consultMode: 'FREE_DISCUSSION' });
  expect(detailOf(db, draft.consultNo, asker).consultation?.title).toBe('草稿');
  expect(() => detailOf(db, draft.consultNo, researcher)).toThrow('话题不存在');

  const consultNo = ask(asker.id);
  let parentResponseId: number | null = null;
  for (let i = 0; i < 60; i++)
    parentResponseId = respond(db, researcher, { consultNo, content: `${i}`, parentResponseId });
  const depthOf = ({ children = [] }: ConsultResponse): number =>
    1 + Math.max(0, ...children.map(depthOf));
  expect(detailOf(db, consultNo, asker).responses?.map(depthOf)).toEqual([50]);
});

test('an SMS code is invalid after five wrong tries', () => {
  const codes = new SmsCodes(() => {});
  const { verifyNo } = codes.send('13700000002');
  const code = codes.latest('13700000002');
  for (let i = 0; i < 5; i++)
    expect(() => codes.take('13700000002', verifyNo, 'wrong')).toThrow('验证码错误');
  expect(() => codes.take('13700000002', verifyNo, code)).toThrow('验证码已失效');
});
