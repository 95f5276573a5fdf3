import { spawnSync } from 'node:child_process';
import { createRequire } from 'node:module';
import type Database from 'better-sqlite3';
import { isSameState, markOf } from './fileMark';
import type { FileMark } from './fileMark';

/** A disk that has to start up first, or a slow network, may need many seconds. */
const MOST_MS = 60_000;
const START_MS = 10_000;

/**
 * Files that were refused. If one was put in place of the archive, every request of a page would try
 * it again, and meanwhile no window gets an answer.
 */
const refused: FileMark[] = [];

/**
 * The first question to a file already reads its whole table of contents. The process then ends at
 * once, because SQLite would first write the log into the file, which can take long.
 */
const READ = `
  const [driver, path, options, most, watch] = process.argv.slice(1);
  const Database = require(driver);
  const { writeSync } = require('fs');
  new (require('worker_threads').Worker)(watch, { eval: true, workerData: Number(most) });
  writeSync(1, 'reading');
  try {
    new Database(path, JSON.parse(options)).prepare('select 1 from sqlite_master').get();
  } catch {}
  try {
    writeSync(1, ', done');
  } finally {
    process.kill(process.pid, 'SIGKILL');
  }`;

/** Runs in a thread of its own. It ends the process in time even if the application has ended. */
const WATCH = `
  setTimeout(() => process.kill(process.pid, 'SIGKILL'), require('worker_threads').workerData);`;

/**
 * Throws if the table of contents of a file has no end. Nothing can stop SQLite while it reads, so
 * another process tries it first. If that can't be started in time, the file counts as sound.
 */
export function refuseEndlessContents(
  path: string,
  options: Database.Options = {},
  most = MOST_MS,
): void {
  const mark = markOf(path);
  if (!mark?.size) return;
  const isRefused = refused.some((other) => isSameState(other, mark));
  if (!isRefused && canBeRead(path, options, most)) return;
  if (!isRefused) refused.push(mark);
  throw new Error(
    '这个库文件的目录一直读不完，所以没有打开。文件若在网络或外接硬盘上，请等它恢复正常后重新启动应用，文件没有变动时在此之前不会再次尝试；若一直如此，请换用完好的备份',
  );
}

function canBeRead(path: string, options: Database.Options, most: number): boolean {
  const driver = createRequire(import.meta.url).resolve('better-sqlite3');
  const begun = performance.now();
  const { stdout } = spawnSync(
    process.execPath,
    ['-e', READ, driver, path, JSON.stringify(options), String(most), WATCH],
    {
      timeout: most + START_MS,
      killSignal: 'SIGKILL',
      encoding: 'utf8',
      stdio: ['ignore', 'pipe', 'ignore'],
      windowsHide: true,
    },
  );
  // If something else has ended it, nobody knows.
  return stdout !== 'reading' || performance.now() - begun < most;
}
