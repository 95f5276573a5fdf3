const REMOTE_CALL = /^Error invoking remote method '[^']+':\s*/;
const UNCAUGHT = /^Uncaught\s*\(in promise\)\s*/;
const ERROR_TYPE = /^Error:\s*/;

const LOGIN_NEEDED = /未登录|登录已过期|请先登录/;
const NETWORK =
  /abort|timeout|fetch failed|network|ECONN|socket|ENOTFOUND|ERR_CONNECTION|getaddrinfo/i;

/** Whether a request got no reply at all, or only a part of one. */
export const isNetworkFailure = (failure: unknown): boolean => NETWORK.test(textOf(failure));

/** Turns any caught failure into a sentence for the user. */
export function errMsg(failure: unknown): string {
  const text = textOf(failure)
    .replace(REMOTE_CALL, '')
    .replace(UNCAUGHT, '')
    .replace(ERROR_TYPE, '')
    .trim();
  if (text === '') return '操作失败，请稍后重试';
  if (LOGIN_NEEDED.test(text)) return '请先登录';
  if (NETWORK.test(text)) return '网络异常，请检查网络后重试';
  return text;
}

function textOf(failure: unknown): string {
  if (failure instanceof Error) return failure.message;
  return typeof failure === 'string' ? failure : '';
}
