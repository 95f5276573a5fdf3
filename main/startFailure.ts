import { isDiskFull, messageOf } from './lib/failures';
import { logError } from './log/logger';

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
  const wayOn = pathOf(error)
    ? '若仍无法启动，可以先把该文件移到别处再启动，然后在「设置 → 通用 → 命盘存储库」里选择其他库文件。'
    : '';
  return [
    '数据库初始化失败，应用无法正常工作。',
    '',
    `原因：${reasonOf(error)}`,
    '',
    '可能的情况：数据文件被其它程序占用、文件损坏、磁盘空间不足或没有写入权限。',
    `请处理后重新启动应用。${wayOn}`,
  ].join('\n');
}

/** Adds the path if the message names no file: the user hasn't just chosen one here. */
function reasonOf(error: unknown): string {
  const path = pathOf(error);
  const reason = isDiskFull(error) ? '磁盘空间不足，请先腾出空间' : messageOf(error);
  return path && !reason.includes(path) ? `${reason}（${path}）` : reason;
}

/** The file that could not be opened. */
function pathOf(error: unknown): string | undefined {
  const { path } = Object(error) as { path?: unknown };
  return typeof path === 'string' ? path : undefined;
}
