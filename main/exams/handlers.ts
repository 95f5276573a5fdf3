import { isNetworkFailure, operations } from '@vondrel/bridge';
import type { FailureCode } from '@vondrel/bridge';
import type { HandlersOf } from '../lib/handlersOf';
import { onlineHandlers } from '../online/handlers';
import { request } from '../online/request';

/**
 * Null if the reply can't be read. The clock of the exam runs, so it goes on without the saved
 * answers. But if there was no reply at all, the page has to ask again.
 */
const sessionProgress: HandlersOf<'exam'>['sessionProgress'] = async (input) => {
  try {
    return await request(operations.exam.sessionProgress, input);
  } catch (failure) {
    const { failureCode } = Object(failure) as { failureCode?: FailureCode };
    if (failureCode !== 'unanswered' || isNetworkFailure(failure)) throw failure;
    return null;
  }
};

export const examHandlers: HandlersOf<'exam'> = { ...onlineHandlers('exam'), sessionProgress };
