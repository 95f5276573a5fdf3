/*
 * Exercises the consents through the page settings, the note sync and the archive, with a database
 * and an agreed file in a temporary store. `signIn` and `clearLocal` switch the account under
 * which a consent is written or looked up. Plain `setSetting` writes to the archive, as builds
 * before 1.0.0 did, whereas `settingHandlers.setSetting` and `setNoteSyncConsent` write to the
 * account.
 */
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getCurrentDbPath } from '../db/connection';
import { getSetting, setSetting } from '../db/dao/settings';
import { initDb } from '../db/dataPath';
import { inEveryArchive, initDbAt } from '../db/opening';
import { tempStore } from '../db/tempStore';
import { clearLocal, persistLocal } from '../online/localUser';
import { preflightNoteSync } from '../sync/notes';
import {
  dropStoredConsents,
  isNoteSyncConsented,
  setNoteSyncConsent,
  takeOverConsents,
} from './consent';
import { settingHandlers } from './settingHandlers';

let store: ReturnType<typeof tempStore>;
beforeEach(() => {
  store = tempStore();
  mkdirSync(store.userData);
  vi.stubEnv('VDL_API_ENV', '');
  initDb();
});
afterEach(() => {
  vi.unstubAllEnvs();
  store.remove();
});

const signIn = (uid: string) =>
  persistLocal({ uid, phone: '', nickname: '', avatarUrl: '', token: uid });
const sendsNotes = () => settingHandlers.getAllSettings()['ai.noteRef.consent'];

test('a consent belongs to an account, and the archive has no say in it', () => {
  setSetting('ai.noteRef.consent', '1');
  setSetting('note.sync.consent', '1');
  expect([sendsNotes(), isNoteSyncConsented()]).toEqual(['0', false]);

  signIn('甲');
  settingHandlers.setSetting('ai.noteRef.consent', '1');
  setNoteSyncConsent(true);
  expect([sendsNotes(), isNoteSyncConsented()]).toEqual(['1', true]);
  signIn('乙');
  expect([sendsNotes(), isNoteSyncConsented()]).toEqual(['0', false]);

  // Without an account the user can still send notes to a provider of their own.
  clearLocal();
  // Both are stored under the id for nobody. 乙 hasn't decided and inherits the first, but
  // `consents` puts '0' over the second, hence ['1', false].
  settingHandlers.setSetting('ai.noteRef.consent', '1');
  settingHandlers.setSetting('note.sync.consent', '1');
  signIn('乙');
  expect([sendsNotes(), isNoteSyncConsented()]).toEqual(['1', false]);
  // The '0' of 乙 now wins over the '1' given without an account, while 甲 keeps the '1' from above.
  settingHandlers.setSetting('ai.noteRef.consent', '0');
  expect(sendsNotes()).toBe('0');
  signIn('甲');
  expect(sendsNotes()).toBe('1');
});

test('notes may go to the account that is signed in at the update, and to no later one', () => {
  setSetting('note.sync.consent', '1');
  takeOverConsents();
  signIn('甲');
  expect(isNoteSyncConsented()).toBe(false);
  // The first call skipped the sync consent, as there was no account to give it to, but left it in
  // the archive, where this call finds it.
  takeOverConsents();
  expect(isNoteSyncConsented()).toBe(true);
  signIn('乙');
  expect(isNoteSyncConsented()).toBe(false);
});

test('a build before 1.0.0 finds no consent in any archive that was open since the update', () => {
  const consent = () => [getSetting('ai.noteRef.consent'), getSetting('note.sync.consent')];
  const give = () => {
    for (const key of ['ai.noteRef.consent', 'note.sync.consent']) setSetting(key, '1');
  };
  give();
  inEveryArchive(dropStoredConsents);
  // They were not taken over yet.
  expect(consent()).toEqual(['1', '1']);
  // Writes the agreed file, without which `dropStoredConsents` returns at once. While signed out
  // it takes over only the consent for questions, yet both keys are deleted from the archive
  // later.
  takeOverConsents();
  const own = getCurrentDbPath();
  const other = join(store.temp, 'other.db');
  initDbAt(other);
  give();
  initDbAt(own);
  expect(consent()).toEqual([undefined, undefined]);
  // `give` ran after this archive had been opened, so its consents last until it is opened again.
  initDbAt(other);
  expect(consent()).toEqual([undefined, undefined]);
});

test('nobody is asked for the consent while signed out', async () => {
  await expect(preflightNoteSync()).rejects.toThrow('请先登录');
  signIn('甲');
  expect(await preflightNoteSync()).toMatchObject({ needConsent: true });
});
