import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync } from 'node:fs';
import { createInterface } from 'node:readline';
import { fileURLToPath } from 'node:url';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getDb } from './connection';
import { getAllSettings } from './dao/settings';
import { initDb } from './dataPath';

import { tempStore } from './tempStore';

const LOAD = "import { runnerImport } from 'vite'; await runnerImport(process.argv[1]);";

let store: ReturnType<typeof tempStore>;

beforeEach(() => {
  store = tempStore();
  vi.spyOn(console, 'info').mockReturnValue();
});

afterEach(() => {
  vi.restoreAllMocks();
  store.remove();
});

test('every write that has returned survives when the process is killed', async () => {
  mkdirSync(store.userData);
  const entry = fileURLToPath(new URL('./endlessWriter.ts', import.meta.url));
  const args = ['--input-type=module', '-e', LOAD, entry, store.userData];
  const writer = spawn(process.execPath, args, {
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const answered: string[] = [];
  for await (const line of createInterface(writer.stdout)) {
    answered.push(`note ${line}`);
    if (answered.length === 500) writer.kill('SIGKILL');
  }
  if (writer.signalCode === null) await once(writer, 'exit');
  expect(writer.signalCode).toBe('SIGKILL');

  initDb();
  expect(getDb().pragma('integrity_check', { simple: true })).toBe('ok');
  const notes = getDb()
    .prepare<[], string>('select note from mingpan_note order by id')
    .pluck()
    .all();
  expect(notes.slice(0, answered.length)).toEqual(answered);
  expect(notes.length - answered.length).toBeLessThanOrEqual(1);
  expect(new Set(Object.values(getAllSettings())).size).toBe(1);
});
