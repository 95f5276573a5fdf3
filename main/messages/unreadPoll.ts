import { operations } from '@vondrel/bridge';
import type { ShellWindows } from '@vondrel/shell';
import { request } from '../online/request';
import { push } from '../windows/push';

const EVERY_MS = 60_000;

/** Asks once a minute how many messages are unread, and tells every window when that has changed. */
export function createUnreadPoll(windows: Pick<ShellWindows, 'list'>) {
  let timer: NodeJS.Timeout | undefined;
  let told = -1;
  let latest = 0;

  async function tick(): Promise<void> {
    const run = ++latest;
    try {
      const { totalUnread: count = 0 } = await request(operations.message.unread, undefined);
      // Outdated: a newer request was sent, or polling was stopped, perhaps to change the user.
      if (run !== latest || count === told) return;
      told = count;
      for (const window of windows.list()) {
        if (!window.hidden) push(window, 'message.onUnread', { count });
      }
    } catch {
      // Tried again in a minute.
    }
  }

  const startUnreadPolling = () => {
    if (timer) return;
    timer = setInterval(() => void tick(), EVERY_MS).unref();
    void tick();
  };
  const stopUnreadPolling = () => {
    clearInterval(timer);
    timer = undefined;
    latest++;
    told = -1;
  };
  /** Asks at once instead of waiting for the next minute. */
  const ask = () => {
    if (timer) void tick();
  };
  return { startUnreadPolling, stopUnreadPolling, ask };
}
