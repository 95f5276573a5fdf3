/*
 * Checks the rules for a new topic: what refuses it, which bounty counts, which title is proposed,
 * and what is sent about a person. The tests share one form, one person and one state, and spread
 * their changes into copies, so no test affects another.
 */
import type { PersonRow } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { birthOfRow } from '../../../birth/personInput';
import {
  chosenNow,
  draftOf,
  finalFee,
  newPost,
  type PostForm,
  refusalOf,
  withoutName,
} from './draft';

/**
 * The spaces around the texts are intended: the tests of the sent draft expect them trimmed.
 */
const FORM: PostForm = { ...newPost(), title: ' 事业 ', body: ' 想看看今年。 ' };
/**
 * The remark is a private note, there so that a test below can check that it isn't sent.
 */
const PERSON = {
  uid: 'p1',
  name: '小满',
  gender: 0,
  bornDate: '1990-05-03 08:30',
  dateType: 'CN',
  monthType: 'RUN',
  bazi: null,
  remark: '前妻的妹妹',
} as PersonRow;
const NOW = { balance: 3000, isUploading: false };

// Each case holds changes to the form, changes to the state, and the expected message, or
// undefined if the topic may be sent. The amounts sit at the limits: 99 is one too low, 3001 one
// above the balance, and 3000 spends it all. A free discussion ignores its bounty but still needs
// a body.
test.each<[Partial<PostForm>, Partial<typeof NOW>, string | undefined]>([
  [{}, {}, undefined],
  [{ title: ' ', body: '' }, {}, '请填写标题'],
  [{ isCustomFee: true, customFee: '99' }, {}, '话题费不能低于 100 Vond币'],
  [{ isCustomFee: true, customFee: '一百' }, {}, '话题费不能低于 100 Vond币'],
  [{ isCustomFee: true, customFee: '3001' }, {}, 'Vond币余额不足'],
  [{ isCustomFee: true, customFee: '3000' }, {}, undefined],
  [{ isCustomFee: true, customFee: '1', mode: 'FREE_DISCUSSION' }, {}, undefined],
  [{ body: ' ', mode: 'FREE_DISCUSSION' }, {}, '请填写正文'],
  [{}, { isUploading: true }, '图片还在上传，请稍候再发布'],
])('a topic with %o, %o', (form, now, error) => {
  expect(refusalOf({ ...FORM, ...form }, { ...NOW, ...now })?.error).toBe(error);
});

test('uses the custom bounty only if it is chosen', () => {
  // The custom amount loses its fraction, and it has no effect while a listed bounty is chosen,
  // though its text stays in the form.
  const custom = { ...FORM, customFee: '150.5' };
  expect([finalFee({ ...custom, isCustomFee: true }), finalFee({ ...custom, fee: 300 })]).toEqual([
    150, 300,
  ]);
});

test('sends the birth of a stepped board until the birth in the archive is corrected', () => {
  // The archive says 08:30 and the board was moved to 10:30, so the hour shows which of the two
  // was sent.
  const boardBirth = { ...birthOfRow(PERSON)!, hour: 10 };
  const form = { ...FORM, person: PERSON, boardBirth };
  const born = (now: PostForm) => draftOf(now, [], {}).fateInfo?._bornDate;
  expect(draftOf(form, [], {}).fateInfo).toMatchObject({
    _bornDate: '1990-05-03 10:30',
    leapMonth: 1,
    eightChar: '庚午壬午辛酉癸巳',
  });
  // chosenNow takes the row as it is now. A new name leaves the birth of the board in place, while
  // a new birth date replaces it.
  const renamed = { ...form, ...chosenNow(form, { ...PERSON, name: '大满' }) };
  expect(born(renamed)).toBe('1990-05-03 10:30');
  const corrected = { ...form, ...chosenNow(form, { ...PERSON, bornDate: '1990-05-04 08:30' }) };
  expect(born(corrected)).toBe('1990-05-04 08:30');
});

test('proposes a title without a name, also in a draft from before 1.0.0', () => {
  const { title } = newPost({ chart: { system: 'ziwei', personUid: PERSON.uid } });
  expect(title).toBe('命主求测');
  // Only a title that matches the old proposal exactly is replaced. One that the user wrote stays,
  // even with the name in it.
  const kept = (typed: string) => withoutName({ ...FORM, person: PERSON, title: typed }).title;
  expect([kept('小满求测'), kept('小满今年如何')]).toEqual([title, '小满今年如何']);
});

// A missing or partial date leaves out fateInfo as a whole.
test.each(['', '1990-05'])('sends no person with the birth date %j', (bornDate) => {
  const person = { ...PERSON, bornDate };
  expect(draftOf({ ...FORM, person }, [], {})).not.toHaveProperty('fateInfo');
});

test('sends the chart without the remark, and no chart with a free discussion', () => {
  const form = { ...FORM, person: PERSON, researcher: { userId: 7, nickname: '云山' } };
  const paid = draftOf(form, ['a', 'b'], {});
  expect(paid).toMatchObject({
    title: '事业',
    images: '["a","b"]',
    consultType: 'DIRECT',
    targetUserId: 7,
    fateInfo: { dateType: 1, leapMonth: 1, _bornDate: '1990-05-03 08:30', eightChar: '' },
  });
  // Searches the whole text, so the remark would be found in any field.
  expect(JSON.stringify(paid)).not.toContain(PERSON.remark);
  // toEqual compares the complete draft, so a bounty, chart or researcher left over from the paid
  // form would fail here.
  expect(draftOf({ ...form, mode: 'FREE_DISCUSSION' }, [], {})).toEqual({
    title: '事业',
    description: '想看看今年。',
    consultMode: 'FREE_DISCUSSION',
    studyField: 'ZIWEI',
  });
});
