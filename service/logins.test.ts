/*
 * Checks that signing out ends a session through its refresh cookie when the login token sent
 * along no longer exists.
 */
import { expect, test } from 'vitest';
import { signIn, signOut, whoAsks } from './logins';
import { addAccount } from './people';
import { SmsCodes } from './smsCodes';
import { openStore } from './store';

test('signing out ends the session even if its login ran out long ago', () => {
  const state = openStore(undefined, { codes: new SmsCodes(() => {}), print: () => {} });
  const { db } = state;
  const { token, headers } = signIn(db, addAccount(state, { phone: '13700000001' }).id);
  const sent = { 'x-login-token': token, cookie: [headers['Set-Cookie']].flat().join('; ') };
  // 0 is older than the day for which expired logins are kept, so the renewal deletes this row.
  db.exec('update login set expires = 0');
  // This renews the login and forgets the old one.
  expect(whoAsks(db, sent).user).toBeDefined();
  signOut(db, sent);
  expect(whoAsks(db, sent).user).toBeUndefined();
});
