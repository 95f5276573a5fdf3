/*
 * Checks `RunningStreams` against archive files on disk, with fake windows and answers that the
 * test itself speaks. `begin` starts a stream and hands back `tell`, which reports events as a
 * provider's stream would; `stored` then reads what the chat holds. The tests share one `streams`
 * and two archives, so an answer left running or a chat left behind can be seen by later tests.
 */
import { copyFileSync, renameSync } from 'node:fs';
import { join } from 'node:path';
import type { KeepIn, KeepInChat } from '@vondrel/bridge';
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { asPage, getDb } from '../db/connection';
import {
  createStudyChat,
  deleteStudyChat,
  listStudyChats,
  loadStudyChat,
  saveAnswer,
  saveStudyChatMsg,
} from '../db/dao/chats';
import { initDbAt } from '../db/opening';
import { tempStore } from '../db/tempStore';
import { keepLateAnswers } from '../kept/lateAnswers';
import { fakeWindows } from '../windows/fakeWindows';
import { createTabMerge } from '../windows/tabMerge';
import { RunningStreams } from './runningStreams';
import type { Report } from './stream';

const store = tempStore();
const own = join(store.temp, 'own.db');
const other = join(store.temp, 'other.db');
initDbAt(own);
afterAll(() => store.remove());

const streams = new RunningStreams('ai.onEvent');
let chat: ReturnType<typeof createStudyChat>;

// A test may leave `other` open, so `own` is opened again. The new chat holds one question and no
// answer.
beforeEach(() => {
  initDbAt(own);
  chat = createStudyChat('study_interpret', '问');
  saveStudyChatMsg(chat.id, 'user', '命宫？', 1, 0);
});

/** A window whose page can be reloaded. */
function openWindow() {
  const window = fakeWindows().create({ width: 1, height: 1, title: '' });
  let reload = () => {};
  // Catches the callback that `#show` registers, so that `reload` can fire it.
  const sender = { window, onPageGone: (gone: () => void) => ((reload = gone), () => {}) };
  return {
    window,
    sender,
    reload: () => reload(),
    /** The steps of all answers as the page gets them, without their ids. */
    steps: () =>
      window.pushed.map(([, payload]) => {
        const { name, data } = payload as { name: string; data: string };
        return data ? `${name} ${data}` : name;
      }),
  };
}

/** Starts an answer, of which the first words have arrived. */
async function begin(keepIn: KeepIn, sentBooks?: string[]) {
  const asker = openWindow();
  let say: Report = () => {};
  const cancel = vi.fn();
  // Without `ready`, `run` calls this at once, so `say` is set before the first `tell`.
  const { id } = await streams.run(asker.sender, keepIn, (report) => {
    say = report;
    return { cancel, done: new Promise(() => {}), sentBooks };
  });
  const tell = (name: Parameters<Report>[0]['name'], data = '') => say({ name, data });
  tell('delta', '命宫有紫微');
  return { id, ...asker, cancel, tell };
}
type Begun = Awaited<ReturnType<typeof begin>>;

const inChat = (): KeepInChat => ({
  chat,
  question: '命宫？',
  charts: [{ cited: '张三' }],
  bookNames: ['周易'],
});
const stored = (id = chat.id) => loadStudyChat(id).map(({ content, isErr }) => [content, isErr]);
/**
 * Accepts any answer, so `follow` takes the first running one that has a keeper.
 */
const isAny = (_: KeepIn): _ is KeepIn => true;

const TOLD = /^命宫有紫微\n\n声明：以上分析基于《周易》[^\n]+$/;

// Each row holds a name, what happens to the answer, the expected text and the error flag.
// Stopping leaves no note in the text, while a closed window or an error adds one.
test.each<[string, (answer: Begun) => void, ...unknown[]]>([
  ['whole', ({ tell }) => tell('done'), TOLD, 0],
  [
    'whole if its page is reloaded',
    ({ reload, tell }) => {
      reload();
      tell('done');
    },
    TOLD,
    0,
  ],
  ['as far as it has arrived if it is stopped', ({ id }) => streams.cancel(id), TOLD, 0],
  [
    'marked if its window is closed',
    ({ window }) => window.finishClosing(),
    /^命宫有紫微\n\n声明：[^\n]+\n\n> 未完成：离开时.+$/,
    0,
  ],
  ['with its error', ({ tell }) => tell('error', '断开了'), /^命宫有紫微\n\n> 未完成：断开了$/, 1],
  [
    'with everything after a chart whose end mark is not alone on its line',
    ({ tell }) => {
      // The closing mark follows `{}` on the same line. The text must stay unchanged, without a
      // second mark.
      tell('delta', '\n```chart\n{}```\n宜稳');
      tell('done');
    },
    /^命宫有紫微\n```chart\n\{\}```\n宜稳\n\n声明：/,
    0,
  ],
  [
    'with the part of a chart',
    ({ tell }) => {
      // This chart is cut off, so a closing mark has to be added; otherwise the declaration would
      // end up inside the chart block.
      tell('delta', '\n```chart\n{"type"');
      tell('done');
    },
    /^命宫有紫微\n```chart\n\{"type"\n```\n\n声明：/,
    0,
  ],
])('an answer is stored once, %s', async (_how, happen, text, isErr) => {
  const answer = await begin(inChat());
  happen(answer);
  // Nothing of this matters any more.
  streams.cancel(answer.id);
  answer.window.finishClosing();
  // Exactly two messages: `isOver` makes `#end` return at any later ending, so `keep` runs once.
  expect(stored()).toEqual([
    ['命宫？', 0],
    [expect.stringMatching(text as RegExp), isErr],
  ]);
});

test('an answer names only the books whose text was sent', async () => {
  const chosen = { ...inChat(), bookNames: ['周易', '佚书'] };
  // The chosen but unsent `佚书` must not be named; with nothing sent, the declaration is missing
  // altogether.
  (await begin(chosen, ['《周易》'])).tell('done');
  (await begin(chosen, [])).tell('done');
  expect(stored().slice(1)).toEqual([
    [expect.stringMatching(TOLD), 0],
    ['命宫有紫微', 0],
  ]);
});

test('an answer goes on if its window closes because its tab was moved to the main one', async () => {
  const { window, tell } = await begin(inChat());
  const main = openWindow();
  const tabs = createTabMerge(() => main.window);
  tabs.reportTabRect({ x: 60, y: 8, width: 900, height: 36 });
  // Reaches the `onTabMerged` listener of `streams`, which sets `askedIn` to the main window.
  await tabs.mergeTab({ tab: {}, screenX: 250 }, window);
  // The listener on the old window still fires, but `askedIn` is no longer that window, so it ends
  // nothing.
  window.finishClosing();
  tell('delta', '，宜稳');
  main.window.finishClosing();
  expect(stored()[1]?.[0]).toMatch(/^命宫有紫微，宜稳\n\n声明：[^\n]+\n\n> 未完成：离开时.+$/);
});

test('an answer without any text is an error, unless it was stopped', async () => {
  let end = () => {};
  const ask = () =>
    streams.run(openWindow().sender, inChat(), (report) => {
      end = () => report({ name: 'done', data: '' });
      return { cancel: () => {}, done: new Promise(() => {}) };
    });
  // Stopped before any text, so nothing is stored and only the question remains.
  streams.cancel((await ask()).id);
  expect(stored()).toHaveLength(1);
  await ask();
  // `#hear` turns a `done` without text into an error, whose sentence is stored as the answer.
  end();
  expect(stored()).toEqual([
    ['命宫？', 0],
    ['这次没有收到任何内容，请再试一次', 1],
  ]);
});

test('a question that waits for its books can be stopped, and never goes to the provider of another archive', async () => {
  let haveBooks = () => {};
  const books = new Promise<void>((resolve) => (haveBooks = resolve));
  const sent: string[] = [];
  const ask = (name: string) => {
    const { sender } = openWindow();
    // Runs only after the switch to `other`, yet still on behalf of the page that asked under
    // `own`, so `getDb` throws instead of handing out the new archive.
    const start = () => {
      // The archive says where the question goes.
      expect(getDb).toThrow('库文件已更换');
      sent.push(name);
      return { cancel: () => {}, done: new Promise<never>(() => {}) };
    };
    return asPage(sender, () => streams.run(sender, inChat(), start, books));
  };
  const { id } = await ask('甲');
  // `cancel` works before the stream exists: it sets `isOver`, and `begin` then skips `start`.
  streams.cancel((await ask('乙')).id);
  initDbAt(other);
  haveBooks();
  await books;
  expect(sent).toEqual(['甲']);
  // Left running, `甲` would be the first answer that `follow` finds in the next test.
  streams.cancel(id);
});

test('each page that shows an answer gets it from its beginning, and its end', async () => {
  const answer = await begin(inChat());
  answer.tell('disclaimer', '仅供参考');
  const next = openWindow();
  // The new page gets the disclaimers first and then all text so far in one piece, whatever order
  // they arrived in.
  expect(streams.follow(next.sender, isAny)).toMatchObject({ question: '命宫？' });
  answer.tell('delta', '，宜稳');
  // The reloaded page drops out of `shownIn` and misses `。`, though closing its window still ends
  // the answer.
  answer.reload();
  answer.tell('delta', '。');
  expect(answer.steps()).toEqual(['delta 命宫有紫微', 'disclaimer 仅供参考', 'delta ，宜稳']);
  answer.window.finishClosing();
  expect(next.steps()).toEqual([
    'disclaimer 仅供参考',
    'delta 命宫有紫微',
    'delta ，宜稳',
    'delta 。',
    'stopped',
  ]);
  const [, message] = loadStudyChat(chat.id);
  expect(next.window.pushed.at(-1)?.[1]).toMatchObject({ stored: { chat, answer: message } });
  expect(streams.follow(next.sender, isAny)).toBeNull();
});

test.each(['in its conversation', 'in a new one'])(
  'a question that could not be stored before its answer is stored with it, %s',
  async (where) => {
    const unstored = { scene: 'study_interpret', title: '田宅', caseJson: '张三' };
    const isNew = where === 'in a new one';
    const asked = { ...inChat(), question: '田宅？', unstored, ...(isNew && { chat: undefined }) };
    (await begin(asked)).tell('done');
    const [latest] = listStudyChats();
    expect(latest).toMatchObject(isNew ? unstored : { id: chat.id });
    // Only the last two, because the existing conversation already begins with `命宫？`.
    expect(stored(latest!.id).slice(-2)).toEqual([
      ['田宅？', 0],
      [expect.stringMatching(TOLD), 0],
    ]);
  },
);

test.each([
  ['', undefined],
  [', even if it lacks the question', { scene: 'study_interpret', title: '命宫', caseJson: null }],
])(
  'an answer does not bring back a conversation that was deleted meanwhile%s',
  async (_, unstored) => {
    const { tell } = await begin({ ...inChat(), ...(unstored && { unstored }) });
    // The count is compared with this one, since `own` still holds chats of earlier tests.
    const before = listStudyChats().length;
    deleteStudyChat(chat.id);
    tell('done');
    expect(listStudyChats()).toHaveLength(before - 1);
  },
);

test('an answer is stored in the archive of its question, though another is open', async () => {
  const { tell } = await begin(inChat());
  initDbAt(other);
  const stranger = createStudyChat('study_interpret', '别人');
  tell('done');
  // Matching an array also checks its length, so this fails if the answer made a chat here or an
  // earlier test left one.
  expect(listStudyChats()).toMatchObject([{ id: stranger.id, msgCount: 0 }]);
  initDbAt(own);
  expect(stored()).toHaveLength(2);
});

test('an answer waits until its archive is back, where it may need a conversation of its own', async () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockReturnValue();
  const kept = new Map<string, string>();
  keepLateAnswers({
    all: () => Object.fromEntries(kept),
    async keep(key, text) {
      if (text === null) kept.delete(key);
      else kept.set(key, text);
    },
  });
  initDbAt(other);
  // Copied before `newer` is saved, so the backup has `chat` but lacks `newer`.
  copyFileSync(own, `${own}.backup`);
  initDbAt(own);
  const earlier = { recordNo: '', isAsked: false, isErr: false };
  const asked = { scene: 'study_interpret', title: '财帛', caseJson: '李四', question: '问' };
  const newer = saveAnswer({ ...earlier, ...asked, text: '答' }).chat;
  const answers = [
    await begin(inChat()),
    await begin({ ...inChat(), chat: newer, question: '财帛？' }),
  ];
  initDbAt(other);
  // With the file gone, neither answer can be stored in it, so both go to `kept` and the page is
  // told `late`.
  renameSync(own, `${own}.away`);
  for (const { tell } of answers) tell('done');
  expect(answers[0]!.window.pushed.at(-1)?.[1]).toMatchObject({ name: 'done', stored: 'late' });
  vi.advanceTimersByTime(10_000);
  expect(kept.size).toBe(2);
  renameSync(`${own}.backup`, own);
  // The archive is back, so both are stored: one in `chat`, the other in a conversation made anew
  // with the title and case of the missing one.
  vi.advanceTimersByTime(10_000);
  vi.useRealTimers();
  expect(kept.size).toBe(0);
  initDbAt(own);
  expect(stored()).toHaveLength(2);
  const [latest] = listStudyChats();
  expect(latest).toMatchObject({ title: '财帛', caseJson: '李四' });
  expect(stored(latest!.id)).toEqual([
    ['财帛？', 0],
    [expect.stringMatching(TOLD), 0],
  ]);
});

test('a further answer of a report is stored below the earlier text, in the same chat', async () => {
  const round = {
    place: 'chart:t1',
    scene: 'fortune_chart',
    title: '解析：张三',
    caseJson: '张三',
  };
  const first = await begin({ ...round, question: '解析', before: '' });
  first.tell('record_no', 'N1');
  first.tell('disclaimer', '仅供参考');
  first.tell('done');
  const [report] = listStudyChats(9, 'fortune');
  expect(report).toMatchObject({ recordNo: 'N1', caseJson: '张三' });
  const [, answer] = loadStudyChat(report!.id);
  // The second answer is stored as this text plus its own, so the last message repeats the first
  // answer.
  const before = `${answer!.content}\n\n---\n\n`;
  const { id, tell } = await begin({ ...round, chat: report!, question: '几时？', before });
  expect(streams.followReport(openWindow().sender, 'chart:t2')).toBeNull();
  expect(streams.followReport(openWindow().sender, 'chart:t1')).toMatchObject({ before });
  initDbAt(other);
  // The place matches, but the answer belongs to `own` while `other` is open.
  expect(streams.followReport(openWindow().sender, 'chart:t1')).toBeNull();
  initDbAt(own);
  streams.cancel(id);
  // Comes after the end and changes nothing, so the chat has four messages.
  tell('done');
  expect(listStudyChats(9, 'fortune')).toHaveLength(1);
  expect(stored(report!.id).map(([text]) => text)).toEqual([
    '解析',
    '命宫有紫微\n\n> 仅供参考',
    '几时？',
    '命宫有紫微\n\n> 仅供参考\n\n---\n\n命宫有紫微',
  ]);
});
