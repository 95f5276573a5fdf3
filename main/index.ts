import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { startShell } from '@vondrel/shell';
import { version } from '../package.json';
import { registerKbAssetScheme } from './packs/registerAssetScheme';
import { PRODUCT_NAME } from './product';

const builtDir = fileURLToPath(new URL('..', import.meta.url));
const appDir = join(builtDir, '..');
// An installed build comes without the sources.
const packaged = !existsSync(join(appDir, 'main', 'index.ts'));

const shell = startShell({
  name: PRODUCT_NAME,
  version,
  pagesDir: join(builtDir, 'pages'),
  preloadFile: join(builtDir, 'preload.js'),
  packaged,
  // What is tried out here must not touch the data of an installed build.
  userDataDir: packaged ? undefined : join(appDir, '.vondrel-dev'),
});
registerKbAssetScheme(shell.schemes);

// From here on a trace names the lines of the sources. Reading them would hold up the web engine.
process.setSourceMapsEnabled(true);
// The web engine comes up while the rest of the program is still being read.
const { start } = await import('./start');
await start(shell);
