import { headOf } from '../../lib/cutText';

/**
 * Matches an expired login. Texts such as "8192 tokens" and "token limit" are about an amount, not
 * a login.
 */
const LOGIN = /\b401\b|未登录|登录态|登录状态|\btoken\b(?!\s*(?:limit|count|usage|budget|quota))/;
const PROGRAM_FAULT =
  /cannot find module|require stack|is not a function|is not defined|cannot read propert|undefined|modulenotfound/;
const NO_CONNECTION =
  /fetch failed|econnrefused|enotfound|etimedout|econnreset|socket hang up|network|timeout|连接失败/;

const RULES: readonly [RegExp, string][] = [
  [PROGRAM_FAULT, 'AI 服务暂时不可用。请完全退出应用，重新启动后再试。'],
  [/no handler registered|ipc|remote method/, 'AI 服务尚未就绪。请完全退出应用，重新启动后再试。'],
  [NO_CONNECTION, 'AI 服务连接失败：请检查网络后重试。'],
  [/\b50[0234]\b|服务不可用|internal server error/, 'AI 服务暂时不可用，请稍后重试。'],
  [LOGIN, '登录状态已失效，请重新登录后再试。'],
];

const QUOTA = /429|额度|上限|limit|quota/;

/** Turns any failure of a question into one sentence for the user. */
export function friendlyAiError(failure: unknown): string {
  const raw =
    failure instanceof Error ? failure.message : typeof failure === 'string' ? failure : '';
  const line = firstLine(raw);
  if (isSentence(raw, line)) return line;
  const tested = `${line}\n${raw}`.toLowerCase();
  const [, text] = RULES.find(([rule]) => rule.test(tested)) ?? [];
  if (text) return text;
  if (!line) return 'AI 服务异常，请稍后重试。';
  return QUOTA.test(tested) ? line : `AI 服务异常：${headOf(line, 80)}`;
}

/** True if the message was written for users and is no stack trace. */
const isSentence = (raw: string, line: string): boolean =>
  !raw.includes('\n') && /[一-龥]/.test(line) && !/require|module|\bat\s+\w/.test(raw);

function firstLine(text: string): string {
  const lines = text.split('\n').map((line) => line.trim());
  return (lines.find(Boolean) ?? '')
    .replace(/^Error invoking remote method '[^']*':\s*/i, '')
    .replace(/^Error:\s*/i, '')
    .trim();
}
