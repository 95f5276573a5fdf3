import { beforeEach, expect, test } from 'vitest';
import { keepDraft, moveDrafts } from '../../lib/drafts';
import { fakePage } from '../../lib/fakePage';
import {
  createDraft,
  keptQuestion,
  lastQuestion,
  questionIn,
  takeOverQuestions,
} from './useKeptDraft';

beforeEach(() => void fakePage());

test('a question stays a draft until it is sent, and does not replace the next one', () => {
  const draft = createDraft('question');
  draft.set({ text: '事业如何？' });
  const sent = draft.take();
  expect([draft.get().text, keptQuestion('question')]).toEqual(['', '事业如何？']);
  // The chat is stored meanwhile, and another panel shows it.
  draft.moveTo('chat');
  const other = createDraft('chat');
  other.follow();
  sent();
  expect([keptQuestion('question'), keptQuestion('chat'), other.get().text]).toEqual(['', '', '']);

  draft.set({ text: '财运如何？' });
  const sentLate = draft.take();
  draft.set({ text: '再' });
  sentLate();
  expect(keptQuestion('chat')).toBe('再');
});

test('each chat has its own question, and one from another page takes no place until it is changed', () => {
  keepDraft('question:a:1', '写到一半');
  const draft = createDraft('question:a:2', '请讲解「化忌」');
  expect(lastQuestion('question:a')).toBe('question:a:1');
  draft.set({ text: '请讲解「化忌」入命' });
  draft.turnTo('chat');
  expect(draft.get().text).toBe('');
  draft.set({ text: '那明年呢？' });
  draft.turnTo('question:a:2');
  expect(draft.get().text).toBe('请讲解「化忌」入命');
  expect(lastQuestion('question:a')).toBe('question:a:2');
  expect(lastQuestion('question:a', 'question:a:2')).toBe('question:a:1');
  expect(keptQuestion('chat')).toBe('那明年呢？');
});

test('a question stays in its field when its board is saved', () => {
  const draft = createDraft('question:t1:1');
  draft.follow();
  draft.set({ text: '写到一半' });
  moveDrafts('question:t1', 'question:ziwei p1');
  draft.moveTo('question:ziwei p1:1');
  expect(draft.get().text).toBe('写到一半');
  draft.set({ text: '写到一半，写完了' });
  expect(keptQuestion('question:ziwei p1:1')).toBe('写到一半，写完了');
});

test('a question of an older version never gets into a chat that is opened beside its board later', () => {
  const chat = { id: 1, createTime: '2027-01-02 13:34:16' };
  keepDraft('question:t1', '甲还');
  keepDraft('question:t2', '乙还');
  keepDraft('question:t2:chat', chat);
  keepDraft('question:new', '学问');
  takeOverQuestions();
  // The same person was open in two windows.
  moveDrafts('t2', 't1');
  takeOverQuestions();
  expect(keptQuestion(questionIn(chat))).toBe('乙还');
  expect(keptQuestion(lastQuestion('question:t1')!)).toBe('甲还');
  expect(keptQuestion('question:new')).toBe('学问');
});
