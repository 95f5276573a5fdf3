import type { ServiceCall } from '@vondrel/bridge';
import { logError } from '../log/logger';
import { ask } from './ask';
import { apiHeaders, apiUrl, pathOf } from './cloudFetch';
import { withPresentLogin } from './presentLogin';

const USUAL_MS = 10_000;

export interface ExchangeOptions {
  /** The login token. */
  token?: string;
  timeoutMs?: number;
  /** See `cloudFetch`. */
  mayRenew?: () => boolean;
}

/** How a request is logged. */
export interface LogStyle {
  /** Puts the method before the path if the request succeeds. */
  withMethod?: boolean;
  excerpt?: number;
  /** Logs a time-out like any other failure. */
  plainTimeout?: boolean;
}

/**
 * Sends a declared request and returns the data of its reply. The login is replaced if it was
 * renewed meanwhile.
 */
export function exchange<Input, Reply>(
  call: ServiceCall<Input, Reply>,
  input: Input,
  options: ExchangeOptions,
  style?: LogStyle,
): Promise<Reply> {
  const send = (token?: string) => exchangeOnce(call, input, { ...options, token }, style);
  return options.token ? withPresentLogin(options.token, send) : send();
}

/** The same with exactly this login. */
export async function exchangeOnce<Input, Reply>(
  call: ServiceCall<Input, Reply>,
  input: Input,
  { token, timeoutMs = call.timeoutMs ?? USUAL_MS, mayRenew }: ExchangeOptions,
  { withMethod = false, excerpt = 160, plainTimeout = false }: LogStyle = {},
): Promise<Reply> {
  const method = call.route.slice(0, call.route.indexOf(' '));
  const path = pathOf(call.route, input);
  const rest = withoutPathMembers(call.route, input);
  const url = new URL(apiUrl(call, input));
  if (method === 'GET') url.search = queryOf(rest);
  const body = method === 'POST' && rest !== undefined ? JSON.stringify(rest) : undefined;

  const control = new AbortController();
  const timer = setTimeout(() => control.abort(), timeoutMs);
  try {
    const init = { method, headers: apiHeaders(token), body, signal: control.signal };
    const name = withMethod ? `${method} ${path}` : path;
    return await ask(url.href, init, {
      reply: call.reply,
      mayRenew,
      log: ({ code, msg, data }) =>
        console.info(`[cloud] ${name} code= ${code} msg= ${msg} data= ${excerptOf(data, excerpt)}`),
    });
  } catch (error) {
    if (isAbortError(error) && !plainTimeout) {
      console.warn(`[cloud] ${method} ${path} 超时（${timeoutMs}ms，已中断）`);
      logError(`[cloud] ${path} 超时(${timeoutMs}ms)`, new Error('timeout'));
    } else {
      console.error('[cloud]', path, '请求异常:', String(error));
      logError(`[cloud] ${path}`, error);
    }
    throw error;
  } finally {
    clearTimeout(timer);
  }
}

function isAbortError(error: unknown): boolean {
  const { name, message } = Object(error) as Partial<Error>;
  return name === 'AbortError' || /abort/i.test(String(message));
}

function withoutPathMembers(route: string, input: unknown): unknown {
  const names = [...route.matchAll(/\{(\w+)\}/g)].map(([, name]) => name);
  if (names.length === 0) return input;
  return Object.fromEntries(
    Object.entries(Object(input)).filter(([name]) => !names.includes(name)),
  );
}

type Queried = string | number | boolean | null | undefined;

/** Leaves out missing and empty values. */
function queryOf(input: unknown): string {
  const query = new URLSearchParams();
  for (const [name, value] of Object.entries(Object(input) as Record<string, Queried>)) {
    if (value !== undefined && value !== null && value !== '') query.set(name, String(value));
  }
  return query.toString();
}

/** Masked in the log, which users send to others: credentials, payout account and births. */
const SECRET =
  'loginToken vcode alipayAccount realName fateName solarDate lunarDate eightChar remark'.split(
    ' ',
  );

function excerptOf(data: unknown, length: number): string {
  const masked = (name: string, value: unknown) =>
    SECRET.includes(name) && value ? '******' : value;
  return JSON.stringify(data ?? {}, masked).slice(0, length);
}
