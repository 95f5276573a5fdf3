/*
 * Checks how the reply forms of the online operations treat incomplete replies. Each case hands a
 * raw reply straight to a `reply` form, so nothing is sent over the network. The first table holds
 * gaps that are filled with defaults or left out, the second holds gaps that have to raise an
 * error. Some forms stand in both: `community.detail` accepts null for `responses`, but not a
 * reply without `consultation`.
 */
import { expect, test } from 'vitest';
import type { Form } from '../forms';
import { service } from '../service';
import { community } from './community';
import { exam } from './exam';
import { message } from './messages';
import { pay } from './pay';
import { profile } from './profile';

/**
 * These come from `service`; the operations have a different group that is also called `sync`.
 */
const { account, ai, sync } = service;
/**
 * The smallest topic that the forms accept: its number alone is enough, both in a list and in a
 * detail.
 */
const topic = { consultNo: 'C1' };

/** Whether the service leaves something out or sends null for it, pages can do without. */
test.each<[name: string, form: Form<unknown>, sent: unknown, read: unknown]>([
  ['a sign-in', account.signIn.reply, { loginToken: 't', userInfo: null }, { userInfo: {} }],
  ['an SMS code', profile.sendSettlementVcode.reply, null, { verifyNo: '' }],
  ['an account without persons', sync.pullPersons.reply, null, { fateGroupList: [] }],
  ['a sync of notes', sync.notes.reply, null, {}],
  ['the square', community.listSquare.reply, { list: [topic] }, { list: [topic] }],
  [
    'a topic',
    community.detail.reply,
    { consultation: topic, responses: null, fateInfo: { solarDate: '1990-06-15 08:30' } },
    { consultation: topic, fateInfo: { gender: 0, dateType: 0 } },
  ],
  [
    'an answer without an author',
    community.detail.reply,
    { consultation: topic, responses: [{ responseId: 1, userId: '', children: null }] },
    { responses: [{ responseId: 1, userId: '' }] },
  ],
  ['a like', community.upvote.reply, null, {}],
  ['tips', community.tipsByResponse.reply, null, []],
  ['payments', pay.transactions.reply, { records: [{ transNo: 'T1' }] }, {}],
  [
    'a payment with an empty text for null',
    pay.transactions.reply,
    { records: [{ transNo: 'T1', amount: '' }], total: '' },
    { records: [{ amount: undefined }], total: undefined },
  ],
  [
    'unread messages',
    message.unread.reply,
    { unreadByType: { 1: 2, 2: null } },
    { unreadByType: { 1: 2, 2: 0 } },
  ],
  ['a transfer', pay.transferSettleToBalance.reply, null, {}],
  [
    'a page of the catalogue',
    pay.assetProductsPage.reply,
    null,
    { list: [], total: 0, typeTotal: 0, pageSize: 12, categories: [] },
  ],
  [
    'a table of contents',
    pay.assetBookToc.reply,
    { chapters: [{ no: '第一章' }, {}] },
    { chapters: [{ no: '第一章' }, { no: '' }] },
  ],
  [
    'an asset of a new kind',
    pay.myAssets.reply,
    [{ assetId: 'A1', assetType: 'VIDEO' }],
    [{ assetId: 'A1' }],
  ],
  ['saved answers', exam.sessionProgress.reply, { q_1: 'A', q_2: null }, { q_1: 'A', q_2: '' }],
  [
    'certificates',
    exam.certHistory.reply,
    { records: [{ status: 1 }] },
    { records: [{ certNo: '' }] },
  ],
  ['a skill', ai.skillBundle.reply, { files: [{ path: 'a.md' }] }, { files: [{ content: '' }] }],
])('%s may lack parts', (_name, form, sent, read) => {
  // `toMatchObject` compares just the fields named in `read`, so a form may add further defaults.
  // An expected `{}` therefore shows merely that the form gives an object and does not throw.
  // Arrays have to agree in length: null for the tips must become exactly `[]`. For the catalogue,
  // null becomes a complete first page with `total` 0 and `pageSize` 12.
  expect(form(sent)).toMatchObject(read as object);
});

/** Here pages would say something wrong, for example that nothing was earned. */
test.each([
  ['the earnings', profile.settleBalance.reply, null],
  ['whether the login is valid', account.userInfo.reply, null],
  ['the coins', pay.balance.reply, {}],
  ['a topic', community.detail.reply, { responses: [] }],
  ['a saved draft', community.saveDraft.reply, null],
  ['an attempt at an exam', exam.start.reply, { questions: [] }],
  ['the result of an exam', exam.submit.reply, null],
])('%s must be told', (_name, form, sent) => {
  // The form throws at once, so the call has to be wrapped in a function for `expect` to catch the
  // error. The text is matched as a part of the error message; a form that fails with other words
  // breaks these cases.
  expect(() => form(sent)).toThrow('不是');
});
