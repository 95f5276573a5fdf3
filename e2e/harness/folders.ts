import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, onTestFinished } from 'vitest';
import { removeFolder } from './removeFolder';

export const newFolder = () => mkdtempSync(path.join(tmpdir(), 'vondrel-'));

/** A folder for all tests of a file, removed after the last one. */
export function folderOfFile(): string {
  const folder = newFolder();
  afterAll(() => removeFolder(folder));
  return folder;
}

/** A folder for the running test, removed after it. */
export function folderOfTest(): string {
  const folder = newFolder();
  onTestFinished(() => removeFolder(folder));
  return folder;
}
