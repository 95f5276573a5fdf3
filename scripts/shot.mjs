// Opens a page of the real application and saves a screenshot. Without arguments it prints its
// usage.
import { rmSync } from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { orExplain } from './lib/explain.mjs';
import { root } from './lib/root.mjs';
import { setUp } from './lib/setUp.mjs';

await orExplain(async () => {
  await setUp();
  const { rolldown } = await import('rolldown');
  const bundle = await rolldown({
    cwd: root,
    input: 'e2e/harness/shot.ts',
    platform: 'node',
    external: ['playwright-core', 'better-sqlite3'],
  });
  const file = path.join(root, 'dist', `shot-${process.pid}.mjs`);
  await bundle.write({ file, format: 'esm' });
  process.once('exit', () => rmSync(file, { force: true }));
  await import(pathToFileURL(file).href);
});
