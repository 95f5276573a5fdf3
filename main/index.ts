import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { startShell } from '@vondrel/shell';
import { userDataFolder } from '@vondrel/shell/userData';
import { PRODUCT_NAME } from './lib/product';
import { registerKbAssetScheme } from './packs/registerAssetScheme';
import { isTried } from './updater/tried';
import { readWindowColor } from './windows/windowColor';

const builtDir = fileURLToPath(new URL('..', import.meta.url));
const appDir = join(builtDir, '..');
// An installed build comes without the sources.
const packaged = !existsSync(join(appDir, 'main', 'index.ts'));

const { version } = JSON.parse(readFileSync(join(appDir, 'package.json'), 'utf8')) as {
  version: string;
};

const place = {
  name: PRODUCT_NAME,
  packaged,
  // Development must not touch the data of an installed build.
  userDataDir: packaged ? undefined : join(appDir, '.vondrel-dev'),
};

const shell = startShell({
  ...place,
  version,
  pagesDir: join(builtDir, 'pages'),
  preloadFile: join(builtDir, 'preload.js'),
  backgroundColor: readWindowColor(userDataFolder(place)),
  // On Windows the runtime alone would open a console window.
  launcher:
    packaged && process.platform === 'win32' ? join(appDir, `${PRODUCT_NAME}.exe`) : undefined,
  isTried,
});
registerKbAssetScheme(shell.schemes);

// Stack traces name source lines from here on. The shell was loaded before, without the delay.
process.setSourceMapsEnabled(true);
// The browser starts while the rest of the program is still being loaded.
const { start } = await import('./start').catch(reportMissingParts);
await start(shell);

/** Only for a failed import; `start` reports its own failures. */
function reportMissingParts(error: unknown): Promise<never> {
  console.error(error);
  const text = '程序文件不完整，应用无法启动。请重新下载并解压整个压缩包，原有数据不受影响。';
  return shell.app.fail(`${PRODUCT_NAME} · 启动失败`, text);
}
