import type { ServiceCall } from '@vondrel/bridge';
import { getApiBase } from './environment';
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

/** The address of a declared request, with the members that its path names filled in. */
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

/**
 * Every request to the service goes through here: it takes the stored login along and keeps what the
 * reply renews of it. `mayRenew` is asked when the reply is there. `send` may be a more patient one.
 */
export async function cloudFetch(
  url: string,
  init: RequestInit = {},
  mayRenew = sameLogin(),
  send: (url: string, init: RequestInit) => Promise<Response> = fetch,
): Promise<Response> {
  const base = getApiBase();
  if (!base || new URL(url).origin !== new URL(base).origin) return send(url, init);
  const sentToken = new Headers(init.headers).get(TOKEN_HEADER) ?? undefined;
  const headers = new Headers(init.headers);
  const cookies = refreshCookieHeader();
  if (cookies && !headers.has('Cookie')) headers.set('Cookie', cookies);
  const reply = await send(url, { ...init, headers });
  if (mayRenew()) captureRenewedToken(reply, sentToken);
  return reply;
}
