import { build } from '../build.mjs';
import { ensureBrowser } from './browser.mjs';
import { ensurePackages } from './packages.mjs';

/** Everything that has to be there before the application can run; quick when it is. */
export async function setUp() {
  await ensurePackages();
  await build();
  await ensureBrowser();
}
