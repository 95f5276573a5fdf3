// Packages the application for this operating system, into `release/`.
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { orExplain } from './lib/explain.mjs';
import { ensurePackages } from './lib/packages.mjs';
import { root } from './lib/root.mjs';

await orExplain(async () => {
  await ensurePackages();
  const { makePackage } = await import('./package/makePackage.mjs');
  const feed = readFileSync(path.join(root, 'bridge/src/updateFeed.json'), 'utf8');
  const made = await makePackage(path.join(root, 'release'), JSON.parse(feed));
  console.log(made.map((file) => path.relative(root, file)).join('\n'));
});
