import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, onTestFinished } from 'vitest';
import { removeFolder } from './removeFolder';

export const newFolder = () => mkdtempSync(path.join(tmpdir(), 'vondrel-'));

/** For all tests of a file; gone after them. */
export function folderOfFile(): string {
  const folder = newFolder();
  afterAll(() => removeFolder(folder));
  return folder;
}

/** For the running test. */
export function folderOfTest(): string {
  const folder = newFolder();
  onTestFinished(() => removeFolder(folder));
  return folder;
}
