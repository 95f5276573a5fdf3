/*
 * Follows one person's half-written questions through the life of a board, with the real app store
 * and draft storage on a faked page. Drafts are written under tab ids, and `followBoardKeys` has
 * to move them each time the board's key changes.
 */
import { expect, test } from 'vitest';
import { draftOf, keepDraft } from '../../lib/drafts';
import { fakePage } from '../../lib/fakePage';
import { createApp } from '../createApp';
import { boardKey, followBoardKeys } from './boardKey';

const person = {
  name: '张三',
  gender: 'male',
  year: 1984,
  month: 2,
  day: 4,
  hour: 23,
  minute: 30,
  dateType: 'solar',
} as const;

test('half-written questions stay with a person when the board is saved, deleted or closed', () => {
  fakePage();
  const { store, actions } = createApp(true);
  const chart = { name: '张三', person, origHour: 23 };
  const open = (shushu: 'ziwei' | 'char8', uid?: string) =>
    actions.addTab({ ...chart, shushu, uid });
  // A version before this one kept them under the id of the tab, even if the person was saved.
  const older = open('char8', 'p0');
  keepDraft(`reading:chart:${older}`, '八字如何');
  const [ziwei, char8] = [open('ziwei'), open('char8')];
  followBoardKeys(store);
  expect(draftOf('reading:chart:char8 p0')).toBe('八字如何');

  keepDraft(`question:${ziwei}:1`, '紫微如何');
  keepDraft(`question:${char8}:1`, '四柱如何');
  // Both temporary tabs match this name and birth, so their keys become `ziwei p1` and `char8 p1`.
  // The tab of `p0` already has a uid and stays.
  actions.markSaved({ uid: 'p1', name: '张三', person, opened: person });
  actions.closeTabs(ziwei, 'all');
  const later = open('ziwei', 'p1');
  expect(draftOf(`question:${boardKey(store.get(), later)}:1`)).toBe('紫微如何');
  expect(draftOf('question:char8 p1:1')).toBe('四柱如何');

  // Unlinking moves `p1` to `lostUid`, which still names the board.
  actions.setTabUid(later, undefined);
  expect(boardKey(store.get(), later)).toBe('ziwei p1');
  actions.setTabUid(later, 'p2');
  expect(draftOf('question:ziwei p2:1')).toBe('紫微如何');
});
