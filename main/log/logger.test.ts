import {
  existsSync,
  mkdirSync,
  readFileSync,
  readdirSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

const MIB = 1024 * 1024;
const LEVELS = ['log', 'info', 'warn', 'error', 'debug'] as const;
let store: { userData: string; remove(): void };
let logs: string;
let main: Awaited<ReturnType<typeof load>>;

async function load() {
  const { exportDiagnostics } = await import('./diagnostics');
  const { settingHandlers } = await import('../agreed/settingHandlers');
  return {
    ...(await import('./logger')),
    ...(await import('../db/dataPath')),
    ...(await import('../db/dao/settings')),
    exportDiagnostics: (extra = {}) => exportDiagnostics(settingHandlers.getAllSettings, extra),
  };
}

// The log is state of its module, so each test loads the module anew.
beforeEach(async () => {
  vi.useFakeTimers({ now: new Date(2026, 9, 8, 4, 5, 6) });
  vi.resetModules();
  for (const level of LEVELS) vi.spyOn(console, level).mockReturnValue();
  main = await load();
  store = (await import('../db/tempStore')).tempStore();
  logs = join(store.userData, 'logs');
});

afterEach(() => {
  main.shutdownLogger();
  vi.restoreAllMocks();
  vi.useRealTimers();
  store.remove();
});

const read = (name = 'vdl.log') => readFileSync(join(logs, name), 'utf8');
const names = () => readdirSync(logs).sort();

test('with the switch off nothing is written and the report is complete', () => {
  main.initLogger();
  expect(main.exportDiagnostics()).toContain('── 设置快照 ──\n(读取失败: 数据库未初始化)');
  main.initDb();
  main.setSetting('byok.key.one', 'c2VjcmV0');
  main.setSetting('app.skin', 'ink');
  console.warn('[db] 告警', { a: 1 });
  console.warn('plain');
  main.logError('[main]', new Error('坏了'));
  main.logProblem('ai', 'fail', { a: 1, b: '' });
  main.logFromPage('debug', 'x'.repeat(9000));
  main.logFromPage('trace', 'dropped');
  main.shutdownLogger();

  expect(names()).toEqual([]);
  const report = main.exportDiagnostics({ 页面: '帮助' });
  const section = (title: string) => report.split(`── ${title}`)[1]?.split('\n\n──')[0] ?? '';
  expect(report).toMatch(
    /^════════ Vondrel 诊断信息 ════════\n生成时间: 2026-10-08 04:05:06\n应用版本: v1.0.0\n/,
  );
  expect(report).toContain('\n日志开关: 关闭\n页面: 帮助\n');
  expect(section('启动记录')).toContain('2026-10-08 04:05:06 [warn] [db] 告警 {"a":1}\n');
  expect(section('设置快照')).toBe(
    ' ──\nai.noteRef.consent = 0\napp.skin = ink\nbyok.key.one = ******\nnote.sync.consent = 0',
  );
  expect(section('错误记录')).toMatch(
    /最近 3 条[^\n]*\n[^\n]* \[告警\] \[db\] 告警[^\n]*\n[^\n]* \[错误\] \[main\] 坏了\nError: 坏了/,
  );
  expect(section('错误记录')).toMatch(/\[错误\] \[ai\] fail \| a=1$/);
  expect(section('最近日志')).toMatch(/\[debug\] x{8000}$/);
  expect(report).toContain('(日志文件不存在：开关未开启或尚未写入)');
});

test('errors are written to the file at once, other lines in batches', () => {
  main.initLogger();
  main.setLogEnabled(true);
  console.log('一');
  expect(existsSync(join(logs, 'vdl.log'))).toBe(false);
  console.error('二');
  expect(read()).toBe(
    ['日志开关已开启', '一'].map((text) => `2026-10-08 04:05:06 [info] ${text}\n`).join('') +
      '2026-10-08 04:05:06 [error] 二\n',
  );
  console.log('三');
  vi.advanceTimersByTime(2000);
  expect(read()).toMatch(/三\n$/);
  for (let n = 1; n <= 50; n++) console.debug(`第${n}`);
  expect(read()).toMatch(/\[debug\] 第50\n$/);
  main.setLogEnabled(false);
  console.error('四');
  vi.advanceTimersByTime(2000);
  expect(read()).not.toMatch(/关闭|四/);
});

test('what is printed while a line is recorded is not recorded itself', () => {
  main.initLogger();
  const value = { toJSON: () => console.log('again') };
  console.log(value, new Error('e').message, 'y'.repeat(3000));
  console.log({ text: 'z'.repeat(900) });
  const lines = main.exportDiagnostics().split('── 最近日志（内存缓冲）──\n')[1]?.split('\n') ?? [];
  expect(lines[0]).toHaveLength('2026-10-08 04:05:06 [info] '.length + 2000);
  expect(lines[1]).toMatch(/\{"text":"z{791}…$/);
  expect(lines[2]).toBe('');
});

test('a full file is renamed, and at most four files are kept', () => {
  main.initLogger();
  main.setLogEnabled(true);
  for (const name of ['a', 'b', 'c', 'd', 'e']) {
    writeFileSync(join(logs, 'vdl.log'), name.repeat(MIB - 10));
    console.error('新');
    expect(read()).toMatch(/ 新\n$/);
  }
  expect(names()).toEqual(['vdl.log', 'vdl.log.1', 'vdl.log.2', 'vdl.log.3']);
  expect(['vdl.log.1', 'vdl.log.2', 'vdl.log.3'].map((name) => read(name)[0])).toEqual([
    'e',
    'd',
    'c',
  ]);
  expect(main.exportDiagnostics()).toContain('日志文件尾部');
});

test('a start removes files older than a week, then the oldest beyond 4 MiB', () => {
  mkdirSync(logs, { recursive: true });
  const put = (name: string, days: number, size = MIB) => {
    writeFileSync(join(logs, name), 'x'.repeat(size));
    const time = Date.now() / 1000 - days * 24 * 3600;
    utimesSync(join(logs, name), time, time);
  };
  put('vdl.log.3', 8, 10);
  put('vdl.log', 6);
  put('vdl.log.7', 5);
  put('vdl.log.2', 4);
  put('vdl.log.1', 3);
  put('vdl.log.4', 2);
  put('other.log', 30);
  main.initLogger();
  expect(names()).toEqual(['other.log', 'vdl.log', 'vdl.log.1', 'vdl.log.2', 'vdl.log.4']);
});
