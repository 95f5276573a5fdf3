import type { Events } from '@vondrel/bridge';
import type { ShellWindow } from '@vondrel/shell';

/** Reports an event of `desk` to the page of one window. */
export function push<Name extends keyof Events>(
  window: ShellWindow,
  name: Name,
  payload: Events[Name],
): void {
  window.push(name, payload);
}
