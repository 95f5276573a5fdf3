import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Sender, ShellMessages } from '@vondrel/shell';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getDb } from '../db/connection';
import { noteHandlers } from '../db/dao/notes';
import { settingHandlers } from '../db/dao/settings';
import { initDb } from '../db/dataPath';
import { tempStore } from '../db/tempStore';
import { bindHandlers } from './bind';
import type { AllHandlers } from './bind';

let store: ReturnType<typeof tempStore>;
let ask: (name: string, ...args: unknown[]) => Promise<unknown>;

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
  bindHandlers(messages, { db: { ...noteHandlers, ...settingHandlers } as AllHandlers['db'] });
  // Being async, it turns an error that a handler throws directly into a rejection, which
  // `rejects` needs.
  ask = async (name, ...args) =>
    handlers.get(name)?.({ window: undefined, onPageGone: () => () => {} }, ...args);
});

afterEach(() => {
  vi.restoreAllMocks();
  store.remove();
});

test('a full disk gives a message for the user, and existing data can still be read', async () => {
  await ask('db.saveNote', 'u_1', '旧批注');
  // SQLite doesn't set this limit below the present size, so 1 means that the file can't grow any
  // more. The 300,000 characters of the next note need new pages and fail as on a full disk.
  getDb().pragma('max_page_count = 1');
  await expect(ask('db.saveNote', 'u_1', '新批注'.repeat(100_000))).rejects.toThrow(
    /^磁盘空间不足，没有保存/,
  );
  expect(await ask('db.listNotes', 'u_1')).toMatchObject([{ note: '旧批注' }]);
});

test('a file that another program has locked is reported soon, and can be written again afterwards', async () => {
  const other = new Database(join(store.userData, 'tarnel.db'));
  // Takes the write lock at once and holds it until the rollback; reading stays possible.
  other.exec('begin immediate');
  const waits: number[] = [];
  // Each attempt has to wait for the lock and fail, so the times show how long a user would wait.
  for (let turn = 0; turn < 3; turn++) {
    const start = performance.now();
    await expect(ask('db.setSetting', 'app.skin', 'ink')).rejects.toThrow(/^文件正被其他程序占用/);
    waits.push(performance.now() - start);
  }
  // The shortest time counts, because a busy machine can only make it longer.
  expect(Math.min(...waits)).toBeLessThan(1000);
  // Read while the lock is still held: none of the three attempts has left a value.
  expect(await ask('db.getSetting', 'app.skin')).toBeUndefined();
  other.exec('rollback');
  other.close();
  await ask('db.setSetting', 'app.skin', 'ink');
  expect(await ask('db.getSetting', 'app.skin')).toBe('ink');
});
