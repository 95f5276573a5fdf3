/*
 * Builds a plain text report from the versions, the settings, the log entries held in memory and
 * the end of the log file. Settings and log file are read while the report is put together, and a
 * failure there becomes a line of text, so the other sections still appear.
 */
import { closeSync, existsSync, fstatSync, openSync, readSync } from 'node:fs';
import { release } from 'node:os';
import { storeHost } from '../lib/host';
import { logState, ts } from './logger';
import type { LogEntry } from './logger';

const TAIL_BYTES = 4000;
/**
 * Values of settings whose key begins with this are replaced by asterisks in the report.
 */
const KEY_SETTING = 'byok.key.';

/** All settings by key. Throws if they can't be read. */
export type ReadSettings = () => Record<string, string>;

/** The report that users send to support. */
export function exportDiagnostics(
  readSettings: ReadSettings,
  extra: Record<string, unknown>,
): string {
  const { app } = storeHost();
  const { enabled, dir, memRing, errRing, startupRing } = logState();
  const { shell, engine, runtime } = app.versions;
  return [
    '════════ Vondrel 诊断信息 ════════',
    `生成时间: ${ts()}`,
    `应用版本: v${app.version}`,
    `桌面外壳: ${shell} | 浏览器内核: ${engine} | 脚本运行时: ${runtime}`,
    `OS: ${process.platform} ${process.arch} (${release()})`,
    `打包: ${app.packaged ? '是' : '否(开发模式)'}`,
    `数据目录: ${app.paths.userData}`,
    `日志目录: ${dir || '(不可用)'}`,
    `日志开关: ${enabled ? '开启' : '关闭'}`,
    ...Object.entries(extra).map(([key, value]) => `${key}: ${String(value)}`),
    '',
    `── 启动记录（主进程控制台前 ${startupRing.length} 行）──`,
    ...orElse(startupRing, '(未捕获到启动输出)'),
    '',
    '── 设置快照 ──',
    ...settingLines(readSettings),
    '',
    `── 错误记录（最近 ${errRing.length} 条；含本地报错/接口失败/模型失败）──`,
    ...orElse(errRing.map(errorLine), '(本次运行没有记录到错误或告警)'),
    '',
    '── 最近日志（内存缓冲）──',
    ...memRing.map(({ t, level, msg }) => `${t} [${level}] ${msg}`),
    '',
    '── 日志文件尾部（日志开关开启时）──',
    tail(),
    '',
    '════════ 诊断结束 ════════',
  ].join('\n');
}

function orElse(lines: string[], none: string): string[] {
  // Keeps a section from looking cut off when it has no entries.
  return lines.length > 0 ? lines : [none];
}

function errorLine({ t, level, msg }: LogEntry): string {
  return `${t} [${level === 'error' ? '错误' : '告警'}] ${msg}`;
}

function settingLines(readSettings: ReadSettings): string[] {
  try {
    // Sorted by key, so that two reports can be compared line by line.
    const rows = Object.entries(readSettings()).sort(([a], [b]) => (a < b ? -1 : 1));
    const lines = rows.map(
      ([key, value]) => `${key} = ${key.startsWith(KEY_SETTING) ? '******' : value}`,
    );
    return orElse(lines, '(空)');
  } catch (err) {
    return [readFailure(err)];
  }
}

function tail(): string {
  const { logPath } = logState();
  if (!logPath || !existsSync(logPath)) return '(日志文件不存在：开关未开启或尚未写入)';
  // The file can still vanish or be locked after the check above.
  try {
    return readFileTail(logPath, TAIL_BYTES) || '(空)';
  } catch (err) {
    return readFailure(err);
  }
}

function readFailure(err: unknown): string {
  return `(读取失败: ${err instanceof Error ? err.message : String(err)})`;
}

/** The end of a file, from the first complete line on. */
function readFileTail(path: string, maxBytes: number): string {
  const file = openSync(path, 'r');
  try {
    const { size } = fstatSync(file);
    const bytes = Buffer.alloc(Math.min(size, maxBytes));
    // Starts so that the last bytes fit: of 10,000 bytes, 4000 are read from position 6000. A
    // shorter file is read from 0.
    const read = readSync(file, bytes, 0, bytes.length, size - bytes.length);
    // Fewer bytes may arrive than asked for, so the unused rest of the buffer is left out.
    const text = bytes.toString('utf8', 0, read);
    // A cut can fall inside a line or even a character, so everything up to the first line break
    // is dropped. Without a line break, indexOf gives -1 and the whole text stays.
    return size > maxBytes ? text.slice(text.indexOf('\n') + 1) : text;
  } finally {
    closeSync(file);
  }
}
