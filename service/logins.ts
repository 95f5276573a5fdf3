import { createHash, randomBytes } from 'node:crypto';
import type { IncomingHttpHeaders } from 'node:http';
import type { Database } from 'better-sqlite3';
import type { Account } from './subject';

/** Short, so that the application often has to renew its login. */
const LOGIN_MS = 10 * 60_000;
const REFRESH_MS = 90 * 24 * 3600_000;
/** Expired logins are kept this long, because signing out with one must still end its session. */
const FORGOTTEN_MS = 24 * 3600_000;
const LOGIN_COOKIE = 'vd-l-t';
const REFRESH_COOKIE = 'vd-r-t';

export const LOGIN_TABLES = `
create table if not exists session (
  refresh text primary key,
  accountId integer not null,
  expires integer not null
);
create table if not exists login (
  token text primary key,
  refresh text not null references session (refresh) on delete cascade,
  expires integer not null
);`;

/** Headers that set or renew the login of the client. */
export type ReplyHeaders = Record<string, string | string[]>;

const hashed = (token: string) => createHash('sha256').update(token).digest('hex');
const newToken = () => randomBytes(24).toString('base64url');

export function signIn(db: Database, accountId: number): { token: string; headers: ReplyHeaders } {
  db.prepare('delete from session where expires < ?').run(Date.now());
  const refresh = newToken();
  db.prepare('insert into session values (?, ?, ?)').run(
    hashed(refresh),
    accountId,
    Date.now() + REFRESH_MS,
  );
  const token = addLogin(db, hashed(refresh));
  const cookies = [`${LOGIN_COOKIE}=${token}; Path=/`, `${REFRESH_COOKIE}=${refresh}; Path=/`];
  return { token, headers: { 'Set-Cookie': cookies } };
}

function addLogin(db: Database, refresh: string): string {
  const token = newToken();
  db.prepare('delete from login where expires < ?').run(Date.now() - FORGOTTEN_MS);
  db.prepare('insert into login values (?, ?, ?)').run(
    hashed(token),
    refresh,
    Date.now() + LOGIN_MS,
  );
  return token;
}

/**
 * Finds the account that sent a request. An expired login is renewed each time it is used. With
 * `replacesRefresh` that also replaces the refresh token, and the former tokens end at once.
 */
export function whoAsks(
  db: Database,
  headers: IncomingHttpHeaders,
  replacesRefresh = false,
): { user: Account | undefined; headers: ReplyHeaders } {
  const cookies = cookiesOf(headers);
  const token = String(headers['x-login-token'] ?? cookies.get(LOGIN_COOKIE) ?? '');
  const account = db
    .prepare<[string, number], Account>(
      `select account.* from login join session using (refresh)
       join account on account.id = session.accountId
       where login.token = ? and login.expires > ?`,
    )
    .get(hashed(token), Date.now());
  if (account) return { user: account, headers: {} };

  const refresh = sessionOf(headers);
  const user = db
    .prepare<[string, number], Account>(
      `select account.* from session join account on account.id = session.accountId
       where session.refresh = ? and session.expires > ?`,
    )
    .get(refresh, Date.now());
  if (!user) return { user, headers: {} };
  const next = replacesRefresh ? replaceRefresh(db, headers) : undefined;
  const renewed = addLogin(db, next ? hashed(next) : refresh);
  const renewals = [`${LOGIN_COOKIE}=${renewed}; Path=/`];
  if (next) renewals.push(`${REFRESH_COOKIE}=${next}; Path=/`);
  return { user, headers: { 'X-Login-Token': renewed, 'Set-Cookie': renewals } };
}

/** The new token begins like the first one, so that the computer is still known. */
function replaceRefresh(db: Database, headers: IncomingHttpHeaders): string {
  const next = `${firstRefresh(headers)}.${newToken()}`;
  const former = sessionOf(headers);
  db.prepare('insert into session select ?, accountId, expires from session where refresh = ?').run(
    hashed(next),
    former,
  );
  db.prepare('delete from session where refresh = ?').run(former);
  return next;
}

const refreshOf = (headers: IncomingHttpHeaders) => cookiesOf(headers).get(REFRESH_COOKIE) ?? '';
const firstRefresh = (headers: IncomingHttpHeaders) => refreshOf(headers).split('.', 1).join();
const sessionOf = (headers: IncomingHttpHeaders) => hashed(refreshOf(headers));

/** Identifies a computer from its sign-in to its sign-out. */
export const deviceOf = (headers: IncomingHttpHeaders): string => hashed(firstRefresh(headers));

/** Ends the session even if its login has expired and is forgotten. */
export function signOut(db: Database, headers: IncomingHttpHeaders): void {
  const token = hashed(String(headers['x-login-token'] ?? ''));
  db.prepare(
    'delete from session where refresh in (?, (select refresh from login where token = ?))',
  ).run(sessionOf(headers), token);
}

function cookiesOf({ cookie = '' }: IncomingHttpHeaders): Map<string, string> {
  return new Map(
    cookie.split('; ').map((pair): [string, string] => {
      const at = pair.indexOf('=');
      return [pair.slice(0, at), pair.slice(at + 1)];
    }),
  );
}
