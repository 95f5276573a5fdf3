/*
 * Checks which drafts move into the database when their window closes or the application starts
 * again, and which remain drafts. `start` plays one run of the application with fake windows, and
 * typed texts go through the same handler that a page calls. Drafts live in the user data folder
 * and entries in a separate database, so a test can exchange the database under a running
 * application. A run has to be ended with `quit` before the next `start`, since it keeps the
 * drafts file locked.
 */
import { mkdirSync, renameSync } from 'node:fs';
import { join } from 'node:path';
import type { Shell, ShellWindow } from '@vondrel/shell';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { getLiuYaoCase, saveLiuYaoCase } from '../db/dao/cases';
import { getKbEntry, saveKbEntry } from '../db/dao/knowledge';
import { initDbAt } from '../db/opening';
import { tempStore } from '../db/tempStore';
import { fakeWindows } from '../windows/fakeWindows';
import { keptHandlers } from './handlers';

let store: ReturnType<typeof tempStore>;
/**
 * Whatever the latest `start` registered for quitting; each `start` replaces it.
 */
let quit: () => void;

beforeEach(() => {
  store = tempStore();
  mkdirSync(store.userData, { recursive: true });
  initDbAt(join(store.temp, 'a.db'));
});

afterEach(() => store.remove());

function start() {
  const { shell, create } = fakeWindows();
  const app = {
    paths: { userData: store.userData },
    onQuit: (end: () => void) => (quit = end),
  };
  const kept = keptHandlers({ ...shell, app } as unknown as Shell);
  const window = create({ width: 1, height: 1, title: '' });
  // The window is passed along with the draft, because closing a window must leave the drafts of
  // other windows alone.
  const type = async (key: string, draft: object, where: ShellWindow = window) => {
    const keep = kept.keep as { fromPage: (...args: unknown[]) => Promise<unknown> };
    await keep.fromPage({ window: where }, `draft:${key}`, JSON.stringify(draft));
  };
  // Other keys of the store are left out, so that only drafts are compared.
  const drafts = () =>
    Object.keys((kept.getAll as () => object)()).filter((key) => key.startsWith('draft:'));
  return { window, create, type, drafts };
}

test('closing a window stores what was written in it, unless that would replace a text', async () => {
  const { window, create, type, drafts } = start();
  // The first case has no 验卦 yet and can take the draft; the second has one that must not be
  // replaced.
  const cases = ['', '应了'].map((feedback) => saveLiuYaoCase({ title: '测', feedback }).uid);
  // Rows without any text, like those that 新建 makes.
  for (const id of ['new', 'empty', 'elsewhere']) saveKbEntry({ id, level: 'self' });
  saveKbEntry({ id: 'titled', level: 'self', title: '题' });
  saveKbEntry({ id: 'old', level: 'self', title: '旧题', body: '旧文' });
  saveKbEntry({ id: 'entry', level: 'official', title: '词条', body: '原文' });
  saveKbEntry({ id: 'noted', level: 'official', title: '词条', note: '旧批' });

  const other = create({ width: 1, height: 1, title: '' });
  await Promise.all([
    type('kb:new', { title: ' 新题 ', body: '正文\n' }),
    type('kb:empty', {}),
    type('kb:titled', { body: '后来补写' }),
    type('kb:old', { body: '改写', tags: '格局' }),
    type('kb:entry', { note: '批' }),
    type('kb:noted', { note: '改批' }),
    type('kb:gone', { body: '已删的笔记' }),
    ...cases.map((uid) => type(`feedback:${uid}`, { text: '三日后' })),
    type('kb:elsewhere', { body: '另一窗' }, other),
  ]);
  // Nothing is awaited here, so the texts must be in the database by the time this returns.
  window.finishClosing();

  // The title is trimmed, while the body keeps its line break.
  expect(getKbEntry('new')).toMatchObject({ title: '新题', body: '正文\n' });
  // Neither the row nor the draft has any text, so the row is deleted.
  expect(getKbEntry('empty')).toBeUndefined();
  // Only the fields named in the draft have to be empty in the row, so the existing title does not
  // matter.
  expect(getKbEntry('titled')).toMatchObject({ title: '题', body: '后来补写' });
  // A draft is stored whole or not at all: `tags` was free, but `body` was not, so neither is
  // written.
  expect(getKbEntry('old')).toMatchObject({ title: '旧题', body: '旧文', tags: '' });
  expect(getKbEntry('entry')).toMatchObject({ title: '词条', body: '原文', note: '批' });
  expect(getKbEntry('noted')).toMatchObject({ note: '旧批' });
  expect(cases.map((uid) => getLiuYaoCase(uid)!.feedback)).toEqual(['三日后', '应了']);
  // Five of the ten drafts remain: three would replace a text, one has lost its entry, and one
  // belongs to the window that is still open.
  expect(drafts()).toEqual(
    ['kb:old', 'kb:noted', 'kb:gone', `feedback:${cases[1]}`, 'kb:elsewhere'].map(
      (key) => `draft:${key}`,
    ),
  );
  quit();
});

test('after a crash, the next start stores it', async () => {
  const { type } = start();
  saveKbEntry({ id: 'new', level: 'self' });
  await type('kb:new', { body: '写到一半' });
  // The file of a killed process is no longer locked.
  quit();
  // The text is moved while the application starts, before the page asks for any drafts.
  expect(start().drafts()).toEqual([]);
  expect(getKbEntry('new')).toMatchObject({ body: '写到一半' });
  quit();
});

// The database can change in two ways: another path is opened, or another file appears at the same
// path. In the second case comparing paths would not show it.
test.each([
  ['chosen', 'backup.db'],
  ['put in place', 'a.db'],
])('a text stays a draft in a backup without one that is %s', async (_how, name) => {
  // The same entry is in both databases, but only the one in `a.db` gets a note. Judged by the
  // backup alone, the draft would look like a first remark.
  const entry = { id: 'entry', level: 'official', title: '词条' } as const;
  initDbAt(join(store.temp, 'backup.db'));
  saveKbEntry(entry);
  initDbAt(join(store.temp, 'a.db'));
  const { window, type } = start();
  saveKbEntry({ ...entry, note: '旧批' });
  await type('kb:entry', { note: '改批' });

  if (name === 'a.db') renameSync(join(store.temp, 'backup.db'), join(store.temp, name));
  initDbAt(join(store.temp, name));
  window.finishClosing();
  quit();
  // The draft has to survive the closing, the quitting and another start with the backup open.
  expect(start().drafts()).toEqual(['draft:kb:entry']);
  expect(getKbEntry('entry')?.note).toBe('');
  quit();
});
