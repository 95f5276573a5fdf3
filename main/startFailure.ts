import { logError } from './log/logger';
import { isDiskFull, messageOf } from './registry/answers';

/** Logs and shows an error that keeps the application from starting; never fails itself. */
export async function reportInitFailure(
  error: unknown,
  showErrorBox: (title: string, text: string) => Promise<void>,
): Promise<void> {
  try {
    logError('[main] 初始化失败', error);
  } catch (logFailure) {
    console.error('[main] 初始化失败', error, logFailure);
  }
  try {
    await showErrorBox('Vondrel · 启动失败', initFailureMessage(error));
  } catch (boxFailure) {
    console.error('[main] 启动失败提示无法显示', boxFailure);
  }
}

function initFailureMessage(error: unknown): string {
  return [
    '数据库初始化失败，应用无法正常工作。',
    '',
    `原因：${reasonOf(error)}`,
    '',
    '可能的情况：数据文件被其它程序占用、文件损坏、磁盘空间不足或没有写入权限。',
    '请处理后重新启动应用。',
  ].join('\n');
}

/** Adds the path if the message names no file: the user hasn't just chosen one here. */
function reasonOf(error: unknown): string {
  const { path } = Object(error) as { path?: unknown };
  const reason = isDiskFull(error) ? '磁盘空间不足，请先腾出空间' : messageOf(error);
  return typeof path === 'string' && !reason.includes(path) ? `${reason}（${path}）` : reason;
}
