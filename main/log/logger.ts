import {
  appendFileSync,
  existsSync,
  mkdirSync,
  readdirSync,
  renameSync,
  rmSync,
  statSync,
} from 'node:fs';
import { join } from 'node:path';
import type { LogLevel } from '@vondrel/bridge';
import { twoDigits } from '@vondrel/bridge';
import { storeHost } from '../lib/host';
import { installConsoleCapture } from './installConsoleCapture';

const MAX_FILE = 1024 * 1024;
const MAX_FILES = 4;
const KEEP_DAYS = 7;
const MEM_MAX = 200;
const ERR_MAX = 120;
const STARTUP_MAX = 100;
const FLUSH_INTERVAL = 2000;
const FLUSH_BATCH = 50;
const PAGE_TEXT_MAX = 8000;
const LEVELS: readonly unknown[] = ['error', 'warn', 'info', 'debug'] satisfies LogLevel[];

/** These lines come every minute and would fill the record of the start. */
const ROUTINE = /\[cloud\] (GET )?\/user\/(manage\/queryUserInfo|notification\/unread) code= 200/;

export interface LogEntry {
  t: string;
  level: LogLevel;
  msg: string;
}

let enabled = false;
let dir = '';
let logPath = '';
let buffer: string[] = [];
let timer: NodeJS.Timeout | undefined;
const memRing: LogEntry[] = [];
const errRing: LogEntry[] = [];
const startupRing: string[] = [];

/** For the diagnostics report. */
export function logState() {
  return { enabled, dir, logPath, memRing, errRing, startupRing };
}

export function initLogger(): void {
  try {
    const folder = join(storeHost().app.paths.userData, 'logs');
    mkdirSync(folder, { recursive: true });
    dir = folder;
    logPath = join(folder, 'vdl.log');
    cleanup();
  } catch {
    // Without a folder, lines are kept in memory only.
  }
  installConsoleCapture((level, text) => {
    if (startupRing.length < STARTUP_MAX && !ROUTINE.test(text))
      startupRing.push(line(level, text));
    log(level, text);
  });
  timer = setInterval(flush, FLUSH_INTERVAL).unref();
}

/**
 * Deletes files older than a week, then the oldest ones while all together are too large. The
 * current file is deleted only for its age.
 */
function cleanup(): void {
  const files = readdirSync(dir)
    .filter((name) => /^vdl\.log(\.\d+)?$/.test(name))
    .map((name) => {
      const path = join(dir, name);
      const { size, mtimeMs } = statSync(path, { throwIfNoEntry: false }) ?? {
        size: 0,
        mtimeMs: 0,
      };
      return { path, size, mtimeMs };
    })
    .sort((a, b) => a.mtimeMs - b.mtimeMs);
  const oldest = Date.now() - KEEP_DAYS * 24 * 3600 * 1000;
  let total = files.reduce((sum, { size }) => sum + size, 0);
  for (const { path, size, mtimeMs } of files) {
    const expired = mtimeMs > 0 && mtimeMs < oldest;
    const tooMuch = total > MAX_FILE * MAX_FILES && path !== logPath;
    if (!expired && !tooMuch) continue;
    rmSync(path);
    total -= size;
  }
}

export function ts(): string {
  const now = new Date();
  const date = [now.getFullYear(), now.getMonth() + 1, now.getDate()];
  const time = [now.getHours(), now.getMinutes(), now.getSeconds()];
  return `${date.map(twoDigits).join('-')} ${time.map(twoDigits).join(':')}`;
}

function line(level: LogLevel, msg: string): string {
  return `${ts()} [${level}] ${msg}`;
}

function log(level: LogLevel, msg: string): void {
  const entry = { t: ts(), level, msg };
  keep(memRing, entry, MEM_MAX);
  if (level === 'error' || (level === 'warn' && msg.startsWith('['))) keep(errRing, entry, ERR_MAX);
  if (!enabled) return;
  buffer.push(line(level, msg));
  if (level === 'error' || buffer.length >= FLUSH_BATCH) flush();
}

function keep(ring: LogEntry[], entry: LogEntry, most: number): void {
  ring.push(entry);
  if (ring.length > most) ring.shift();
}

/** Pages may send anything; lines with an unknown level are dropped. */
export function logFromPage(level: unknown, msg: unknown): void {
  if (LEVELS.includes(level)) log(level as LogLevel, String(msg).slice(0, PAGE_TEXT_MAX));
}

/**
 * Logs a failure of the main process. Writes it to the file at once, in case the process crashes.
 */
export function logError(prefix: string, err: unknown): void {
  const detail = err instanceof Error ? `${err.message}\n${err.stack ?? ''}` : String(err);
  log('error', `${prefix} ${detail}`);
  flush();
}

export function logProblem(scope: string, detail: string, extra?: Record<string, unknown>): void {
  const given = Object.entries(extra ?? {}).filter(
    ([, value]) => value !== undefined && value !== null && value !== '',
  );
  const tail = extra
    ? ` | ${given.map(([key, value]) => `${key}=${String(value)}`).join(' ')}`
    : '';
  log('error', `[${scope}] ${detail}${tail}`);
}

export function setLogEnabled(on: boolean): void {
  if (on === enabled) return;
  enabled = on;
  log('info', `日志开关已${on ? '开启' : '关闭'}`);
}

export function shutdownLogger(): void {
  clearInterval(timer);
  flush();
}

/** A failed write keeps the last lines for the next try. */
function flush(): void {
  if (buffer.length === 0) return;
  const text = `${buffer.join('\n')}\n`;
  buffer = [];
  try {
    mkdirSync(dir, { recursive: true });
    const size = statSync(logPath, { throwIfNoEntry: false })?.size ?? 0;
    if (size > 0 && size + Buffer.byteLength(text) > MAX_FILE) rotate();
    appendFileSync(logPath, text);
  } catch {
    buffer = [...text.split('\n').filter(Boolean), ...buffer].slice(-FLUSH_BATCH);
  }
}

function rotate(): void {
  for (let place = MAX_FILES - 1; place >= 1; place--) {
    const source = place === 1 ? logPath : `${logPath}.${place - 1}`;
    if (!existsSync(source)) continue;
    try {
      rmSync(`${logPath}.${place}`, { force: true });
      renameSync(source, `${logPath}.${place}`);
    } catch {
      // Then new lines are added to the current file.
    }
  }
}
