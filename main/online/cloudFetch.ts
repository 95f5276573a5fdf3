import type { ServiceCall } from '@vondrel/bridge';
import { getApiBase } from './environment';
import { untilAnswered } from './presentLogin';
import { sameLogin } from './sameLogin';
import { captureRenewedToken, refreshCookieHeader } from './tokens';

const TOKEN_HEADER = 'X-Login-Token';
const CLIENT_PC = 'PC';

/** For forms, whose content type the HTTP client sets itself. */
export const clientOnlyHeaders = (): Record<string, string> => ({ client: CLIENT_PC });

export function apiHeaders(token?: string): Record<string, string> {
  const headers = { 'Content-Type': 'application/json', ...clientOnlyHeaders() };
  return token ? { ...headers, [TOKEN_HEADER]: token } : headers;
}

export function apiSseHeaders(token?: string): Record<string, string> {
  return { ...apiHeaders(token), Accept: 'text/event-stream' };
}

/** The address of a declared request, with the values from `input` in its path. */
export function apiUrl<Input>({ route }: ServiceCall<Input, unknown>, input?: Input): string {
  const base = getApiBase();
  if (!base) throw new Error('当前版本尚未接入在线服务，此功能暂不可用');
  return base + pathOf(route, input);
}

export function pathOf(route: string, input: unknown): string {
  const values = Object(input) as Record<string, unknown>;
  return route
    .slice(route.indexOf('/'))
    .replace(/\{(\w+)\}/g, (_, name: string) => encodeURIComponent(String(values[name])));
}

/** Other redirects turn the request into a GET. */
const KEEPS_METHOD = [307, 308];

/**
 * All requests to the service go through here. Adds the stored login, and stores tokens that the
 * reply renews, if `mayRenew` returns true by then. `send` replaces `fetch`, for example by
 * `patientFetch`.
 */
export async function cloudFetch(
  url: string,
  init: RequestInit = {},
  mayRenew = sameLogin(),
  send: (url: string, init: RequestInit) => Promise<Response> = fetch,
  redirects = 5,
): Promise<Response> {
  const base = getApiBase();
  const headers = new Headers(init.headers);
  if (!base || new URL(url).origin !== new URL(base).origin) {
    headers.delete(TOKEN_HEADER);
    return send(url, { ...init, headers });
  }
  const sentToken = headers.get(TOKEN_HEADER) ?? undefined;
  const cookies = refreshCookieHeader();
  if (cookies && !headers.has('Cookie')) headers.set('Cookie', cookies);
  const reply = await untilAnswered(async () => {
    const answer = await send(url, { ...init, headers, redirect: 'manual' });
    if (mayRenew()) captureRenewedToken(answer, sentToken);
    return answer;
  });
  const elsewhere = reply.status >= 300 && reply.status < 400 && reply.headers.get('Location');
  if (!elsewhere || redirects === 0) return reply;
  // Redirects are followed here, because `fetch` would send the login to any host.
  const next = KEEPS_METHOD.includes(reply.status) ? init : { ...init, method: 'GET', body: null };
  return cloudFetch(new URL(elsewhere, url).href, next, mayRenew, send, redirects - 1);
}
