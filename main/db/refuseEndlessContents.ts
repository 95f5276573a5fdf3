import { spawnSync } from 'node:child_process';
import { statSync } from 'node:fs';
import { createRequire } from 'node:module';
import type Database from 'better-sqlite3';

const MOST_MS = 10_000;

/** The first question to a file already reads its whole table of contents. */
const READ = `
  const [driver, path, options] = process.argv.slice(1);
  new (require(driver))(path, JSON.parse(options)).prepare('select 1 from sqlite_master').get();`;

/**
 * Throws if the table of contents of a file has no end. Nothing can stop SQLite while it reads, so
 * another process tries it first. If that can't be started, the file counts as sound.
 */
export function refuseEndlessContents(path: string, options: Database.Options = {}): void {
  if (statSync(path).size === 0) return;
  const driver = createRequire(import.meta.url).resolve('better-sqlite3');
  const { error } = spawnSync(
    process.execPath,
    ['-e', READ, driver, path, JSON.stringify(options)],
    { timeout: MOST_MS, killSignal: 'SIGKILL', stdio: 'ignore', windowsHide: true },
  );
  if ((error as NodeJS.ErrnoException | undefined)?.code === 'ETIMEDOUT')
    throw new Error(
      '这个库文件的目录一直读不完，所以没有打开。文件若在网络或外接硬盘上，请稍后再试；若一直如此，请换用完好的备份',
    );
}
