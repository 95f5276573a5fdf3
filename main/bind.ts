import { FOR_ACCOUNT, operations } from '@vondrel/bridge';
import type { Group } from '@vondrel/bridge';
import type { Sender, ShellMessages } from '@vondrel/shell';
import { asAuthor } from './db/changes';
import { asPage } from './db/connection';
import { sentenceOf } from './lib/failures';
import type { AllHandlers } from './lib/handlersOf';
import { forAccount } from './online/account';
import { withLoginCode } from './online/failureCode';

type Serve = (sender: Sender, ...args: unknown[]) => unknown;
type AnyHandler = ((...args: unknown[]) => unknown) | { fromPage: Serve };

export function bindHandlers(messages: ShellMessages, table: Partial<AllHandlers>): void {
  for (const [group, handlers] of Object.entries(table)) {
    const declared = operations[group as Group] as Record<string, { kind: string }>;
    for (const [method, handler] of Object.entries(handlers as Record<string, AnyHandler>)) {
      const answer: Serve =
        typeof handler === 'function' ? (_sender, ...args) => handler(...args) : handler.fromPage;
      const serve: Serve = (sender, ...args) => asPage(sender, () => answer(sender, ...args));
      const name = `${group}.${method}`;
      if (declared[method]?.kind === 'message') {
        messages.listen(name, serve);
        continue;
      }
      const told = inWords(name, serve);
      messages.handle(name, told);
      messages.handle(FOR_ACCOUNT + name, (sender, uid, ...args) =>
        forAccount(String(uid), () => told(sender, ...args)),
      );
    }
  }
}

/**
 * For a full disk or a locked file, the page gets a message for the user and the log the original
 * error.
 */
function inWords(name: string, serve: Serve): Serve {
  return async (sender, ...args) => {
    try {
      return await asAuthor(sender.window, () => serve(sender, ...args));
    } catch (failure) {
      const sentence = sentenceOf(failure);
      if (!sentence) throw withLoginCode(failure);
      console.error(`[main] ${name}`, failure);
      throw new Error(sentence, { cause: failure });
    }
  };
}
