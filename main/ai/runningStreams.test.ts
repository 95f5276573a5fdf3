import { join } from 'node:path';
import type { KeepIn, KeepInChat } from '@vondrel/bridge';
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import {
  createStudyChat,
  listStudyChats,
  loadStudyChat,
  saveReport,
  saveStudyChatMsg,
} from '../db/dao/chats';
import { initDbAt } from '../db/opening';
import { tempStore } from '../db/tempStore';
import { fakeWindows } from '../windows/fakeWindows';
import { RunningStreams } from './runningStreams';
import type { Report } from './stream';

const store = tempStore();
initDbAt(join(store.temp, 'own.db'));
afterAll(() => store.remove());

const WHY_LEFT = '离开了';
const streams = new RunningStreams('ai.onEvent');
let chat: ReturnType<typeof createStudyChat>;

beforeEach(() => {
  chat = createStudyChat('study_interpret', '问');
});

/** Starts an answer for a page that can crash or be closed; its first words have arrived. */
function begin(keepIn: KeepIn) {
  const window = fakeWindows().create({ width: 1, height: 1, title: '' });
  let crash = () => {};
  let say: Report = () => {};
  const cancel = vi.fn();
  const sender = { window, onPageGone: (gone: () => void) => ((crash = gone), () => {}) };
  const { id } = streams.run(streams.nextId(), sender, keepIn, (report) => {
    say = report;
    return { cancel, done: new Promise(() => {}) };
  });
  const tell = (name: Parameters<Report>[0]['name'], data = '') => say({ name, data });
  tell('delta', '命宫有紫微');
  return { id, window, sender, cancel, tell, crash: () => crash() };
}
type Begun = ReturnType<typeof begin>;

const inChat = (): KeepIn => ({ chat, refChart: true, bookNames: [], whyLeft: WHY_LEFT });
const stored = () => loadStudyChat(chat.id).map(({ content, isErr }) => [content, isErr]);
const byPage = () => saveStudyChatMsg(chat.id, 'assistant', '命宫有紫微\n\n声明：仅供参考', 1, 0);

test.each<[string, (answer: Begun) => void, unknown[]]>([
  [
    'whole if the page crashes before the end',
    ({ crash, tell, window }) => {
      crash();
      tell('delta', '，宜稳。');
      tell('done');
      window.finishClosing();
    },
    [['命宫有紫微，宜稳。', 0]],
  ],
  [
    'whole if the page crashes before storing it',
    ({ crash, tell }) => {
      tell('done');
      crash();
    },
    [['命宫有紫微', 0]],
  ],
  [
    'only once if the page has stored it',
    ({ crash, tell, window }) => {
      tell('done');
      byPage();
      crash();
      window.finishClosing();
    },
    [['命宫有紫微\n\n声明：仅供参考', 0]],
  ],
  [
    'with its error if the page is gone',
    ({ crash, tell }) => {
      crash();
      tell('error', '断开了');
    },
    [['命宫有紫微\n\n> 未完成：断开了', 1]],
  ],
  [
    'as far as it has arrived if its window is closed',
    ({ window, crash, cancel }) => {
      window.finishClosing();
      crash();
      expect(cancel).toHaveBeenCalledOnce();
    },
    [['命宫有紫微\n\n> 未完成：离开了', 0]],
  ],
  [
    'as far as it has arrived if the next page stops it',
    ({ id, crash }) => {
      crash();
      streams.cancel(id);
    },
    [['命宫有紫微', 0]],
  ],
  [
    'in the chat that replaced its own',
    ({ crash, tell }) => {
      chat = createStudyChat('study_interpret', '问');
      streams.move((keepIn): keepIn is KeepInChat => 'chat' in keepIn, chat);
      crash();
      tell('done');
    },
    [['命宫有紫微', 0]],
  ],
  ['not at all if its own page stops it', ({ id }) => streams.cancel(id), []],
])('an answer is stored %s', (_how, happen, expected) => {
  happen(begin(inChat()));
  expect(stored()).toEqual(expected);
});

test('the page that replaces a crashed one gets the answer from its beginning', () => {
  const answer = begin(inChat());
  const isOurs = (keepIn: KeepIn): keepIn is KeepInChat =>
    'chat' in keepIn && keepIn.chat.id === chat.id;
  expect(streams.follow(answer.sender, isOurs)).toBeNull();
  answer.crash();
  const before = answer.window.pushed.length;
  answer.tell('disclaimer', '仅供参考');
  answer.tell('delta', '，宜稳');
  expect(answer.window.pushed).toHaveLength(before);
  expect(streams.follow(answer.sender, isOurs)).toMatchObject({ id: answer.id });
  expect(answer.window.pushed.slice(before)).toEqual([
    ['ai.onEvent', { id: answer.id, name: 'disclaimer', data: '仅供参考' }],
    ['ai.onEvent', { id: answer.id, name: 'delta', data: '命宫有紫微，宜稳' }],
  ]);
  answer.tell('done');
  expect(streams.follow(answer.sender, isOurs)).toBeNull();
});

test.each<[string, (answer: Begun) => void]>([
  ['goes on', ({ tell }) => tell('done')],
  ['is stopped in one of them', ({ id }) => streams.cancel(id)],
  ['was asked for in one that is closed', ({ window }) => window.finishClosing()],
])('each window that shows an answer is told of its end if it %s', (_how, happen) => {
  const answer = begin(inChat());
  answer.crash();
  const other = fakeWindows().create({ width: 1, height: 1, title: '' });
  const all = (_keepIn: KeepIn): _keepIn is KeepIn => true;
  streams.follow({ ...answer.sender, window: other, onPageGone: () => () => {} }, all);
  streams.follow({ ...answer.sender, onPageGone: () => () => {} }, all);
  happen(answer);
  expect(other.pushed.at(-1)).toEqual(['ai.onEvent', { id: answer.id, name: 'done', data: '' }]);
  expect(stored()).toHaveLength(1);
});

test('a further answer of a report is stored below the earlier text, in the same chat', () => {
  const round = { scene: 'fortune_chart', title: '解析：张三', caseJson: null, recordNo: '' };
  const first = saveReport({ ...round, question: '解析', text: '第一问' });
  const { tell, crash } = begin({
    round: { ...round, chat: first, question: '几时？' },
    before: '第一问\n\n---\n\n',
    whyLeft: WHY_LEFT,
  });
  tell('record_no', 'N1');
  tell('disclaimer', '仅供参考');
  crash();
  tell('done');
  expect(listStudyChats(9, 'fortune')).toMatchObject([{ id: first.id, recordNo: 'N1' }]);
  expect(loadStudyChat(first.id).map(({ content }) => content)).toEqual([
    '解析',
    '第一问',
    '几时？',
    '第一问\n\n---\n\n命宫有紫微\n\n> 仅供参考',
  ]);
});
