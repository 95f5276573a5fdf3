import { build } from '../build.mjs';
import { ensureBrowser } from './browser.mjs';
import { ensurePackages } from './packages.mjs';

/**
 * Installs and builds everything that the application needs to run. It is quick if nothing has
 * changed.
 */
export async function setUp() {
  await ensurePackages();
  await build();
  await ensureBrowser();
}
