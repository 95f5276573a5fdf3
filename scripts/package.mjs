// Packages the application for this operating system, into `release/`.
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { orExplain } from './lib/explain.mjs';
import { ensurePackages } from './lib/packages.mjs';
import { root } from './lib/root.mjs';

await orExplain(async () => {
  const feed = JSON.parse(readFileSync(path.join(root, 'bridge/src/updateFeed.json'), 'utf8'));
  // A key is for releases, and a release without the address could never be updated.
  if (process.env.VONDREL_UPDATE_KEY && !feed.url)
    throw new Error(
      'VONDREL_UPDATE_KEY is set, but bridge/src/updateFeed.json has no address, so this version would never look for updates. Put the address there, or unset the key.',
    );
  await ensurePackages();
  const { makePackage } = await import('./package/makePackage.mjs');
  const made = await makePackage(path.join(root, 'release'), feed);
  console.log(made.map((file) => path.relative(root, file)).join('\n'));
});
