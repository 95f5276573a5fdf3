/*
 * Checks which topic number is read from a message, and that other messages give an empty string.
 */
import { expect, test } from 'vitest';
import { topicOf } from './topicOf';

// The number in the JSON wins over `refId`; broken JSON falls back to it. An order gives nothing,
// even with a topic number in its JSON.
test.each([
  [{ refType: 'CONSULT', refId: '', extrasJson: '{"consultNo":"a"}' }, 'a'],
  [{ refType: 'STUDY_RESPONSE', refId: '7', extrasJson: '{"consultNo":"a"}' }, 'a'],
  [{ refType: 'STUDY_CONSULTATION', refId: 'b', extrasJson: '{' }, 'b'],
  [{ refType: 'STUDY_CONSULTATION', extrasJson: 'null' }, ''],
  [{ refType: 'ORDER', refId: 'b', extrasJson: '{"consultNo":"a"}' }, ''],
])('finds the topic of %o', (about, consultNo) => {
  const message = { id: 1, msgType: 5, msgTypeDesc: '', title: '', content: '', isRead: 0 };
  expect(topicOf({ ...message, createTime: '', ...about })).toBe(consultNo);
});
