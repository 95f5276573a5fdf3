import type { Shell } from '@vondrel/shell';
import { onlineHandlers } from '../online/handlers';
import type { HandlersOf } from '../registry/bind';
import { createUnreadPoll } from './unreadPoll';

export function messageHandlers({ windows }: Pick<Shell, 'windows'>): HandlersOf<'message'> {
  const poll = createUnreadPoll(windows);
  return { ...onlineHandlers('message'), startPoll: poll.start, stopPoll: poll.stop };
}
