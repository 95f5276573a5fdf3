/**
 * Puts a readable cause in front of a raw error text. The first matching pattern wins, so order
 * counts: a text with both `ECONNREFUSED` and `404` is reported as a refused connection.
 */
const CAUSES: [pattern: RegExp, cause: string][] = [
  [/ERR_CONNECTION_REFUSED|ECONNREFUSED/i, '连不上更新服务器（连接被拒绝）'],
  [
    /ERR_INTERNET_DISCONNECTED|ERR_NAME_NOT_RESOLVED|ENOTFOUND|EAI_AGAIN/i,
    '网络不可用或域名解析失败',
  ],
  [/ETIMEDOUT|ERR_CONNECTION_TIMED_OUT|timeout/i, '连接更新服务器超时'],
  [/ERR_CONNECTION_RESET|ECONNRESET|socket hang up/i, '连接更新服务器被中断'],
  [/404|not found/i, '更新元数据不存在（服务器返回 404）'],
  [/ENOSPC/i, '磁盘空间不足'],
];

/** Explains why a check for updates failed. Unknown messages stay as they are. */
export function humanizeError(raw: string | undefined): string {
  const text = (raw ?? '').trim();
  if (!text) return '检查更新失败（原因未知）';
  const known = CAUSES.find(([pattern]) => pattern.test(text));
  // `checkFailed` recognises an unknown error by its text coming back merely trimmed.
  return known ? `${known[1]}：${text}` : text;
}
