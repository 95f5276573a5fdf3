import { isNetworkFailure, operations } from '@vondrel/bridge';
import type { FailureCode } from '@vondrel/bridge';
import type { HandlersOf } from '../lib/handlersOf';
import { isLoginRefused } from '../online/failureCode';
import { onlineHandlers } from '../online/handlers';
import { fetchUser, readLocal } from '../online/localUser';
import { request } from '../online/request';

/**
 * Null if the reply can't be read. The clock of the exam runs, so it goes on without the saved
 * answers. But if there was no reply at all or the login has ended, the page has to ask again.
 */
const sessionProgress: HandlersOf<'exam'>['sessionProgress'] = async (input) => {
  try {
    return await request(operations.exam.sessionProgress, input);
  } catch (failure) {
    // Some services refuse what they don't know as if a login were missing.
    if (isLoginRefused(failure) && (await isLoginValid())) return null;
    const { failureCode } = Object(failure) as { failureCode?: FailureCode };
    if (failureCode !== 'unanswered' || isNetworkFailure(failure)) throw failure;
    return null;
  }
};

async function isLoginValid(): Promise<boolean> {
  const token = readLocal()?.token;
  return token !== undefined && fetchUser(token).then(Boolean, () => false);
}

export const examHandlers: HandlersOf<'exam'> = { ...onlineHandlers('exam'), sessionProgress };
