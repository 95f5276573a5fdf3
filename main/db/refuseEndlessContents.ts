import { spawnSync } from 'node:child_process';
import { createRequire } from 'node:module';
import type Database from 'better-sqlite3';
import { isSameState, markOf } from './fileMark';
import type { FileMark } from './fileMark';

const MOST_MS = 10_000;
const REST_MS = 60_000;

/**
 * The last file that was refused. If it was put in place of the archive, every request of a page
 * would try it again, and meanwhile no window gets an answer.
 */
let refused: { mark: FileMark; until: number } | undefined;

/** The first question to a file already reads its whole table of contents. */
const READ = `
  const [driver, path, options] = process.argv.slice(1);
  const Database = require(driver);
  require('fs').writeSync(1, 'reading');
  new Database(path, JSON.parse(options)).prepare('select 1 from sqlite_master').get();`;

/**
 * Throws if the table of contents of a file has no end. Nothing can stop SQLite while it reads, so
 * another process tries it first. If that can't be started in time, the file counts as sound.
 */
export function refuseEndlessContents(path: string, options: Database.Options = {}): void {
  const mark = markOf(path);
  if (!mark?.size) return;
  const isRefused = refused && isSameState(refused.mark, mark) && Date.now() < refused.until;
  if (!isRefused && canBeRead(path, options)) return;
  if (!isRefused) refused = { mark, until: Date.now() + REST_MS };
  throw new Error(
    '这个库文件的目录一直读不完，所以没有打开。文件若在网络或外接硬盘上，请稍后再试；若一直如此，请换用完好的备份',
  );
}

function canBeRead(path: string, options: Database.Options): boolean {
  const driver = createRequire(import.meta.url).resolve('better-sqlite3');
  const { error, stdout } = spawnSync(
    process.execPath,
    ['-e', READ, driver, path, JSON.stringify(options)],
    {
      timeout: MOST_MS,
      killSignal: 'SIGKILL',
      stdio: ['ignore', 'pipe', 'ignore'],
      windowsHide: true,
    },
  );
  const isLate = (error as NodeJS.ErrnoException | undefined)?.code === 'ETIMEDOUT';
  return !isLate || stdout.length === 0;
}
