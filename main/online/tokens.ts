import { copyFileSync, existsSync, lstatSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { aesGcmDecrypt, aesGcmEncrypt } from '../lib/appDataCipher';
import { storeHost } from '../lib/host';
import { writeWhole } from '../lib/writeWhole';
import { currentApiEnv } from './environment';

const LOGIN_COOKIE_KEY = 'vd-l-t';
const REFRESH_COOKIE_KEY = 'vd-r-t';
const TOKEN_FILE = 'vd-l-t';

export interface StoredTokens {
  /** Short-lived; goes along with every request. */
  login?: string;
  /** Long-lived; the service renews the login with it. */
  refresh?: string;
}

/** Each environment of the service keeps a login of its own. */
function loginFile(name: string): string {
  const env = currentApiEnv();
  return join(storeHost().app.paths.userData, env === 'prod' ? name : `${name}-${env}`);
}

/** Before 1.0.0, the login was kept in the system's temporary folder. */
const olderFile = (name: string) => join(storeHost().app.paths.temp, name);

/**
 * Other users can write to that folder, so only a regular file of this user counts. Reading a pipe,
 * for example, would never end.
 */
function isOwnFile(path: string): boolean {
  const stat = lstatSync(path, { throwIfNoEntry: false });
  return stat?.isFile() === true && (process.getuid === undefined || stat.uid === process.getuid());
}

/**
 * Returns the path of a login file. If there is none yet, copies the one from before 1.0.0.
 */
export function takeOverLoginFile(name: string): string {
  const file = loginFile(name);
  const older = olderFile(name);
  if (!existsSync(file) && isOwnFile(older)) {
    try {
      copyFileSync(older, file);
    } catch (error) {
      console.warn('[auth] 旧版登录文件未能接管：', error);
    }
  }
  return file;
}

/** Also deletes the file from before 1.0.0, which would bring the login back. */
export function deleteLoginFile(name: string): void {
  for (const file of [loginFile(name), olderFile(name)]) {
    try {
      rmSync(file, { force: true });
    } catch (error) {
      console.warn('[auth] 登录文件未能删除：', error);
    }
  }
}

export function readStoredTokens(): StoredTokens {
  const file = takeOverLoginFile(TOKEN_FILE);
  if (!existsSync(file)) return {};
  try {
    return parseTokens(aesGcmDecrypt(readFileSync(file, 'utf8')));
  } catch {
    // The file is damaged or was encrypted with another key.
    clearStoredToken();
    return {};
  }
}

export const readStoredToken = (): string | undefined => readStoredTokens().login;

/** Before 1.0.0, there was no refresh token, and the text was the login token itself. */
function parseTokens(payload: string): StoredTokens {
  if (!payload.trimStart().startsWith('{')) return { login: payload || undefined };
  const { t, r } = JSON.parse(payload) as { t?: string; r?: string };
  return { login: t || undefined, refresh: r || undefined };
}

/** Absent members keep the stored token; undefined or empty ones delete it. */
export function writeStoredTokens(next: StoredTokens): void {
  const stored = readStoredTokens();
  const { login, refresh } = { ...stored, ...next };
  if (login === stored.login && refresh === stored.refresh) return;
  if (!login && !refresh) {
    clearStoredToken();
    return;
  }
  const payload = JSON.stringify({ v: 2, t: login || undefined, r: refresh || undefined });
  try {
    writeWhole(loginFile(TOKEN_FILE), aesGcmEncrypt(payload));
  } catch (error) {
    console.warn('[auth] 登录凭证未能保存：', error);
  }
}

export function clearStoredToken(): void {
  deleteLoginFile(TOKEN_FILE);
}

/** The service renews a login only when it gets both. */
export function refreshCookieHeader(): string | undefined {
  const { login, refresh } = readStoredTokens();
  if (!login || !refresh) return undefined;
  return `${LOGIN_COOKIE_KEY}=${login}; ${REFRESH_COOKIE_KEY}=${refresh}`;
}

/** Stores the tokens that the service has renewed in a reply; never throws. */
export function captureRenewedToken(reply: Response, sentToken: string | undefined): void {
  try {
    const cookies = reply.headers.getSetCookie();
    const inHeader = reply.headers.get('X-Login-Token');
    const login =
      inHeader && inHeader !== sentToken ? inHeader : cookieValue(cookies, LOGIN_COOKIE_KEY);
    const refresh = cookieValue(cookies, REFRESH_COOKIE_KEY);
    const stored = readStoredTokens();
    const renewed: StoredTokens = {};
    if (login && login !== stored.login) renewed.login = login;
    if (refresh && refresh !== stored.refresh) renewed.refresh = refresh;
    const kinds = [renewed.login && '短', renewed.refresh && '长'].filter(Boolean);
    if (kinds.length === 0) return;
    writeStoredTokens(renewed);
    console.info(`[auth] 登录凭证已自动更新并落盘（${kinds.join('+')} token）`);
  } catch (error) {
    console.warn('[auth] 登录凭证未能更新：', error);
  }
}

function cookieValue(lines: readonly string[], name: string): string | undefined {
  const cookie = new RegExp(`(?:^|\\s)${name}=([^;]*)`);
  return lines.map((line) => cookie.exec(line)?.[1]).find((value) => value !== undefined);
}
