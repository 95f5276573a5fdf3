import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { tempStore } from '../db/tempStore';
import { aesGcmDecrypt, aesGcmEncrypt } from '../lib/appDataCipher';
import { clearLocal, persistLocal, readLocal } from './localUser';
import {
  captureRenewedToken,
  readStoredTokens,
  refreshCookieHeader,
  writeStoredTokens,
} from './tokens';

let store: ReturnType<typeof tempStore>;
const inData = (name: string) => join(store.userData, name);

beforeEach(() => {
  store = tempStore();
  mkdirSync(store.userData);
  vi.stubEnv('VDL_API_ENV', '');
  vi.spyOn(console, 'info').mockReturnValue();
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllEnvs();
  store.remove();
});

test('the token file is read in both forms and written in the new one', () => {
  writeFileSync(inData('vd-l-t'), aesGcmEncrypt('bare'));
  expect([readStoredTokens().login, refreshCookieHeader()]).toEqual(['bare', undefined]);
  writeStoredTokens({ refresh: 'long' });
  expect(aesGcmDecrypt(readFileSync(inData('vd-l-t'), 'utf8'))).toBe(
    '{"v":2,"t":"bare","r":"long"}',
  );
  expect(refreshCookieHeader()).toBe('vd-l-t=bare; vd-r-t=long');
  writeStoredTokens({ login: undefined });
  expect(readStoredTokens()).toEqual({ login: undefined, refresh: 'long' });
  writeStoredTokens({ refresh: undefined });
  expect(existsSync(inData('vd-l-t'))).toBe(false);
});

test.each([
  ['a cookie while the header echoes the sent token', 'sent', ['vd-r-t=new; Path=/'], 'sent new'],
  ['a new token in the header', 'fresh', ['vd-l-t=other'], 'fresh long'],
  ['no header', undefined, ['a=1; vd-l-t=fresh; Path=/'], 'fresh long'],
  ['a deleted cookie', undefined, ['vd-l-t=; Max-Age=0', 'vd-r-t='], 'sent long'],
  ['a cookie of another name', undefined, ['xvd-l-t=fresh'], 'sent long'],
])('%s on a reply', (_case, header, cookies, stored) => {
  writeStoredTokens({ login: 'sent', refresh: 'long' });
  const headers = new Headers(header ? { 'X-Login-Token': header } : {});
  for (const cookie of cookies) headers.append('Set-Cookie', cookie);
  captureRenewedToken(new Response('', { headers }), 'sent');
  const { login, refresh } = readStoredTokens();
  expect(`${login} ${refresh}`).toBe(stored);
});

test('a login from before 1.0.0 is taken over, and signing out deletes its files, too', () => {
  writeFileSync(join(store.temp, 'vd-l-t'), aesGcmEncrypt('old'));
  writeFileSync(join(store.temp, 'vd-l-u'), '{"uid":"7","nickname":""}');
  const user = { uid: '7', phone: '', nickname: '', avatarUrl: '', token: 'old' };
  expect(readLocal()).toEqual(user);
  clearLocal();
  expect(readLocal()).toBeUndefined();
});

test('each environment has its own login', () => {
  const user = { uid: '1', phone: '138****5678', nickname: '云', avatarUrl: '', token: 'secret' };
  persistLocal(user);
  expect(readFileSync(inData('vd-l-u'), 'utf8')).not.toContain('secret');
  vi.stubEnv('VDL_API_ENV', 'beta');
  expect(readLocal()).toBeUndefined();
  vi.stubEnv('VDL_API_ENV', 'anything');
  expect(readLocal()).toEqual(user);
});
