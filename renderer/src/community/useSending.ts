import type { LocalUser } from '@vondrel/bridge';
import { useState } from 'react';
import { useReadApp } from '../app';
import { isOtherAccount } from '../lib/isOtherAccount';
import { needsLogin } from '../lib/serviceFailures';
import { useDialog } from '../ui/DialogProvider';
import { useAskLogin } from './useAskLogin';

/**
 * For forms that are sent in the name of the user, some with coins. The login may expire while the
 * user fills in a form. Then the login dialog opens over the form, and another account may sign in
 * there. So the returned function first asks whether that account is to send what was begun for the
 * former one. `deed` completes the question, for example "打赏 100 Vond币". All requests of `action`
 * go through `desk.as(user.uid)`, so that they are refused if the account changes meanwhile.
 *
 * Resolves to false if the action was not carried out and the user already knows why: they declined,
 * or the login dialog is open. Other failures are thrown.
 */
export function useSending(): (
  deed: string,
  action: (user: LocalUser) => Promise<unknown>,
) => Promise<boolean> {
  const readApp = useReadApp();
  const askLogin = useAskLogin();
  const { confirm } = useDialog();
  /** The account for which the form was begun. */
  const [sender, setSender] = useState(() => readApp().user);

  return async (deed, action) => {
    let user = readApp().user;
    let agreed = sender;
    // Yet another account may sign in while the user is being asked.
    while (
      user &&
      sender &&
      agreed &&
      isOtherAccount(user, sender) &&
      isOtherAccount(user, agreed)
    ) {
      const question = `填写时登录的是「${sender.nickname}」，现在登录的是「${user.nickname}」。要用「${user.nickname}」的账号${deed}吗？`;
      if (!(await confirm(question, '账号已更换'))) return false;
      agreed = user;
      user = readApp().user;
    }
    if (!user) {
      askLogin();
      return false;
    }
    setSender(user);
    try {
      await action(user);
      return true;
    } catch (failure) {
      if (!needsLogin(failure)) throw failure;
      askLogin();
      return false;
    }
  };
}
