import { operations } from '@vondrel/bridge';
import type { Group, Operations, ServiceCall } from '@vondrel/bridge';
import type { HandlersOf } from '../lib/handlersOf';
import { request } from './request';

type OnlineMethods<G extends Group> = {
  [M in keyof Operations[G]]: Operations[G][M] extends { route: string } ? M : never;
}[keyof Operations[G]] &
  keyof HandlersOf<G>;

/** Serves every operation of a group that is declared as `online`. */
export function onlineHandlers<G extends Group>(group: G): Pick<HandlersOf<G>, OnlineMethods<G>> {
  const declared = Object.entries(operations[group] as Record<string, object>);
  const handlers = declared
    .filter((entry): entry is [string, ServiceCall<unknown, unknown>] => 'route' in entry[1])
    .map(([method, call]) => [method, (input: unknown) => request(call, input)]);
  return Object.fromEntries(handlers) as Pick<HandlersOf<G>, OnlineMethods<G>>;
}
