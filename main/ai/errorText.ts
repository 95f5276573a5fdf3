/*
 * Turns a failure and its context into one Chinese sentence for the user. The failure's text is
 * reduced to a short line for display and a lower-case text for pattern tests, and the channel
 * then selects one of two chains of checks. In both chains the first match wins, so specific
 * causes have to stay above general ones. The official chain tells the user to log in again,
 * restart or retry, while the other names the provider and points to its settings.
 */
import type { AiChannel } from '@vondrel/bridge';
import { storeHost } from '../lib/host';
import { currentApiEnv } from '../online/environment';
import { EXAMPLE_BASE_URL } from './config/presets';

/** What is known of a failure besides its text. */
export interface AiErrorContext {
  channel: AiChannel;
  /** HTTP status of the reply; absent if there was no reply. */
  status?: number;
  /** The server's own error text. */
  upstreamMessage?: string;
  providerName?: string;
  modelId?: string;
  baseUrl?: string;
}

/**
 * These patterns are tested against lower-case text, so a capital letter in one of them would
 * never match.
 */
const PROGRAM_FAULT =
  /cannot find module|require stack|modulenotfound|is not a function|is not defined|cannot read propert/;
/**
 * Finds `401` in the text too, for failures that arrive without a status.
 */
const LOGIN = /401|未登录|登录态/;
const NO_CONNECTION =
  /fetch failed|terminated|econnrefused|enotfound|etimedout|econnreset|socket hang up|timeout|连接失败|network/;
const NO_KEY = /未配置 api key|no-key|no key/;
const LINE_MAX = 120;

/** Turns any failure of a question into one sentence that says what to do. */
export function friendlyAiErrorText(failure: unknown, context: AiErrorContext): string {
  // Anything that is neither an `Error` nor a string counts as empty text, which ends in the
  // general sentence unless the context says more.
  const raw =
    failure instanceof Error ? failure.message : typeof failure === 'string' ? failure : '';
  const line = clean(raw, LINE_MAX);
  // The full text is tested along with the short line, so a pattern also matches in a later line
  // or beyond the first 120 characters.
  const tested = `${line}\n${raw}`.toLowerCase();
  return context.channel === 'byok'
    ? byokText(line, tested, context)
    : officialText(line, tested, context);
}

function officialText(
  line: string,
  tested: string,
  { status = 0, upstreamMessage = '' }: AiErrorContext,
): string {
  // Has to come first: a program fault can arrive together with status 401, and logging in again
  // would not help.
  if (PROGRAM_FAULT.test(tested))
    return 'AI 应用组件版本不一致，请完全退出应用后重新启动（或更新到最新版本）再试。';
  if (status === 401 || LOGIN.test(tested)) return '登录状态已失效，请重新登录后再试。';
  // A server message written for users takes precedence over the general sentences for 5xx and
  // 4xx, so `次数用完` with status 503 is shown as it is.
  if (isZhBusiness(upstreamMessage)) return clean(upstreamMessage, LINE_MAX);
  if (status >= 500) return '官方 AI 服务暂时不可用，请稍后重试。';
  if (NO_CONNECTION.test(tested)) {
    const isUsual = storeHost().app.packaged && currentApiEnv() === 'prod';
    const hint = isUsual ? '' : '（开发/联调环境请确认后端服务已启动）';
    return `官方 AI 服务网络异常，请稍后重试${hint}。`;
  }
  if (status >= 400) return `官方 AI 服务请求被拒绝（HTTP ${status}），请稍后重试。`;
  return line ? `官方 AI 服务异常：${line}` : '官方 AI 服务异常，请稍后重试。';
}

function byokText(line: string, tested: string, context: AiErrorContext): string {
  // Without a reply the status is 0, which fails every status check below and leaves the decision
  // to the text.
  const { status = 0, upstreamMessage, providerName, modelId, baseUrl } = context;
  const provider = `「${providerName || '所选厂商'}」`;
  const model = modelId ? `模型 ${modelId}` : '所选模型';
  if (NO_KEY.test(tested)) return `未配置${provider}API Key，请到「设置 → AI 通道」填写后重试。`;
  if (status === 401 || status === 403)
    return `${provider}API Key 无效或无权限（HTTP ${status}），请到「设置 → AI 通道」检查 Key 是否正确、是否已开通该模型。`;
  if (status === 404)
    return `${provider}返回 404：${model} 不存在或未开通；也可能是「API 地址」填成了完整端点（请填 base 地址，如 ${EXAMPLE_BASE_URL} —— 程序会自动拼 /chat/completions）。请在「设置 → AI 通道」检查地址与模型名后重试。`;
  if (status === 429)
    return `${provider}请求过于频繁或额度不足（HTTP 429），请稍后重试或检查厂商账户余额。`;
  if (status >= 500) return `${provider}服务暂时不可用（HTTP ${status}），请稍后重试。`;
  // An aborted request is reported as a failed connection here; the official chain has no such
  // test.
  if (NO_CONNECTION.test(tested) || tested.includes('abort'))
    return `无法连接${provider}（${baseUrl || '厂商接口'}）：请检查网络/代理，或确认厂商服务状态后重试。`;
  if (upstreamMessage) return `${provider}返回错误：${clean(upstreamMessage, LINE_MAX)}`;
  if (status >= 400)
    return `${provider}请求被拒绝（HTTP ${status}）：${line || '请检查模型与 Key 配置'}`;
  return line
    ? `${provider}调用失败：${line}`
    : `${provider}调用失败，请检查「设置 → AI 通道」配置后重试。`;
}

/** The first line that isn't empty, without prefixes such as `Error:`. */
function clean(raw: string, limit = 100): string {
  // For example, `Error invoking remote method 'x': Error: boom` becomes `boom`. The remote prefix
  // has to go first, because the second pattern only matches at the start.
  const lines = raw.split('\n').map((line) => line.trim());
  return (lines.find(Boolean) ?? '')
    .replace(/^Error invoking remote method '[^']*':\s*/i, '')
    .replace(/^Error:\s*/i, '')
    .slice(0, limit)
    .trim();
}

/** True for a Chinese sentence written for users, false for a stack trace. */
function isZhBusiness(text: string): boolean {
  // One Chinese character is enough, unless the text also contains `require`, `module` or
  // something like `at foo`.
  return /[一-龥]/.test(text) && !/at\s+\w|require|module/.test(text);
}
