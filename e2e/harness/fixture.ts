/*
 * Bundles the fixture's main script, its preload script and its page into a fresh folder under
 * `dist`, in the layout of a built application.
 */
import { copyFile, mkdir, mkdtemp, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { rolldown } from 'rolldown';
import { afterAll } from 'vitest';
import { buildPreload } from '../../scripts/build.mjs';
import { removeFolder } from './removeFolder';

/** Builds a tiny application on top of the shell, for all tests of a file. Returns its entry. */
export async function buildFixture(): Promise<string> {
  await mkdir('dist', { recursive: true });
  // mkdtemp creates only the last folder and adds random characters to its name, so `dist` must
  // exist, and test files that build at once don't share one.
  const folder = await mkdtemp(path.resolve('dist/fixture-'));
  afterAll(() => removeFolder(folder));
  const entry = path.join(folder, 'main.js');
  const bundle = await rolldown({
    input: 'e2e/fixture/main.ts',
    platform: 'node',
    external: ['sharp', '@napi-rs/keyring'],
  });
  await bundle.write({ file: entry, format: 'esm', codeSplitting: false });
  await writeFile(path.join(folder, 'preload.js'), await buildPreload('e2e/fixture/preload.ts'));
  await mkdir(path.join(folder, 'pages'));
  await copyFile('e2e/fixture/index.html', path.join(folder, 'pages/index.html'));
  return entry;
}
