import { copyFileSync, mkdirSync, renameSync } from 'node:fs';
import { join } from 'node:path';
import { setImmediate as nextTurn } from 'node:timers/promises';
import type { Sender, ShellMessages } from '@vondrel/shell';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { settingHandlers } from './agreed/settingHandlers';
import { bindHandlers } from './bind';
import { asNobody, getDb } from './db/connection';
import { noteHandlers } from './db/dao/notes';
import { initDb, setDataPath } from './db/dataPath';
import { tempStore } from './db/tempStore';
import type { AllHandlers } from './lib/handlersOf';

let store: ReturnType<typeof tempStore>;
let ask: (name: string, ...args: unknown[]) => Promise<unknown>;
let askFrom: (page: Sender, ...question: Parameters<typeof ask>) => Promise<unknown>;
const newPage = (): Sender => ({ window: undefined, onPageGone: () => () => {} });
let waiting: Promise<unknown>;

beforeEach(() => {
  store = tempStore();
  mkdirSync(store.userData);
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  initDb();
  const handlers = new Map<string, (sender: Sender, ...args: unknown[]) => unknown>();
  const messages: ShellMessages = {
    handle: (name, handler) => void handlers.set(name, handler),
    listen: () => {},
  };
  const careless = {
    deleteNumber: (id: number) =>
      getDb().prepare('delete from mingpan_note where id = ?').run(id).changes,
    deleteLater: (id: number) => waiting.then(() => careless.deleteNumber(id)),
    deleteAsNobody: (id: number) => asNobody(() => careless.deleteLater(id)),
  };
  const db = { ...noteHandlers, ...settingHandlers, ...careless };
  bindHandlers(messages, { db: db as unknown as AllHandlers['db'] });
  askFrom = async (page, name, ...args) => handlers.get(name)?.(page, ...args);
  ask = (...question) => askFrom(newPage(), ...question);
});

afterEach(() => {
  vi.restoreAllMocks();
  store.remove();
});

test('a full disk gives a message for the user, and existing data can still be read', async () => {
  await ask('db.saveNote', 'u_1', '旧批注');
  getDb().pragma('max_page_count = 1');
  await expect(ask('db.saveNote', 'u_1', '新批注'.repeat(100_000))).rejects.toThrow(
    /^磁盘空间不足，没有保存/,
  );
  expect(await ask('db.listNotes', 'u_1')).toMatchObject([{ note: '旧批注' }]);
});

test('a file that another program has locked is reported soon, and can be written again afterwards', async () => {
  const other = new Database(join(store.userData, 'tarnel.db'));
  other.exec('begin immediate');
  const waits: number[] = [];
  for (let turn = 0; turn < 3; turn++) {
    const start = performance.now();
    await expect(ask('db.setSetting', 'app.skin', 'ink')).rejects.toThrow(/^文件正被其他程序占用/);
    waits.push(performance.now() - start);
  }
  // The shortest time counts, because a busy machine can only make it longer.
  expect(Math.min(...waits)).toBeLessThan(1000);
  expect(await ask('db.getSetting', 'app.skin')).toBeUndefined();
  other.exec('rollback');
  other.close();
  await ask('db.setSetting', 'app.skin', 'ink');
  expect(await ask('db.getSetting', 'app.skin')).toBe('ink');
});

test.each<[how: string, openOther: (backup: string, file: string) => unknown]>([
  ['chosen', (backup) => setDataPath(backup)],
  ['renamed over the open one', renameSync],
  ['copied over the open one', copyFileSync],
])(
  'a page can change nothing in another file that was %s, however careless the request',
  async (_, openOther) => {
    vi.spyOn(console, 'warn').mockReturnValue();
    const file = join(store.userData, 'tarnel.db');
    const backup = join(store.temp, 'backup.db');
    const page = newPage();
    await askFrom(page, 'db.saveNote', 'u_1', '甲');
    await nextTurn();
    copyFileSync(file, backup);
    await askFrom(page, 'db.saveNote', 'u_1', '乙');
    let reply = () => {};
    waiting = new Promise<void>((resolve) => (reply = resolve));
    const later = askFrom(page, 'db.deleteLater', 1);
    const byNobody = askFrom(page, 'db.deleteAsNobody', 2);
    await nextTurn();

    openOther(backup, file);
    await expect(askFrom(page, 'db.deleteNumber', 1)).rejects.toThrow('库文件已更换，请再试一次');
    reply();
    await expect(later).rejects.toThrow('库文件已更换，请再试一次');
    expect(await byNobody).toBe(0);
    expect(await ask('db.listNotes', 'u_1')).toMatchObject([{ note: '甲' }]);
    expect(await ask('db.deleteNumber', 1)).toBe(1);
  },
);
