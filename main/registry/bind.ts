/*
 * Connects a table of handlers, grouped as in `operations`, to the shell's messages. The
 * declaration there, not the handler, decides whether a name is a request or a message without an
 * answer.
 */
import { operations } from '@vondrel/bridge';
import type { Handlers } from '@vondrel/bridge';
import type { Sender, ShellMessages } from '@vondrel/shell';

type AllHandlers = Handlers<Sender>;

// Each family is bound at its own time; together they are every request and message of `desk`.
export type LogHandlers = Pick<AllHandlers, 'log'>;
export type RequestHandlers = Omit<AllHandlers, 'log' | 'window'> & {
  window: Pick<AllHandlers['window'], 'restoreSize'>;
};
export type FloatHandlers = { window: Omit<AllHandlers['window'], 'restoreSize'> };

/**
 * A handler that must know which page is calling is written as an object with `fromPage`.
 */
type AnyHandler =
  | ((...args: unknown[]) => unknown)
  | { fromPage: (sender: Sender, ...args: unknown[]) => unknown };

export function bindHandlers(
  messages: ShellMessages,
  table: LogHandlers | RequestHandlers | FloatHandlers,
): void {
  for (const [group, handlers] of Object.entries(table)) {
    const declared = operations[group as keyof typeof operations] as Record<
      string,
      { kind: string }
    >;
    for (const [method, handler] of Object.entries(handlers as Record<string, AnyHandler>)) {
      // Plain functions get the arguments without the sender, so they can be ordinary functions of
      // other modules.
      const serve =
        typeof handler === 'function'
          ? (_sender: Sender, ...args: unknown[]) => handler(...args)
          : handler.fromPage;
      // For example 'db.saveNote', from group `db` and method `saveNote`.
      const name = `${group}.${method}`;
      if (declared[method]?.kind === 'message') messages.listen(name, serve);
      else messages.handle(name, serve);
    }
  }
}
