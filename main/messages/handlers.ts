import { operations } from '@vondrel/bridge';
import type { ServiceCall } from '@vondrel/bridge';
import type { Shell } from '@vondrel/shell';
import type { HandlersOf } from '../lib/handlersOf';
import { onlineHandlers } from '../online/handlers';
import { request } from '../online/request';
import { createUnreadPoll } from './unreadPoll';

const { message } = operations;

export function messageHandlers({ windows }: Pick<Shell, 'windows'>): HandlersOf<'message'> {
  const { startUnreadPolling, stopUnreadPolling, ask } = createUnreadPoll(windows);
  /** Asks for the number of unread messages afterwards, so that every window shows it at once. */
  const changing =
    <Input>(call: ServiceCall<Input, unknown>) =>
    async (input: Input): Promise<void> => {
      await request(call, input);
      ask();
    };
  return {
    ...onlineHandlers('message'),
    markRead: changing(message.markRead),
    markAllRead: changing(message.markAllRead),
    delete: changing(message.delete),
    startPoll: startUnreadPolling,
    stopPoll: stopUnreadPolling,
  };
}
