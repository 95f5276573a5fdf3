import type { Group, Handlers } from '@vondrel/bridge';
import type { Sender } from '@vondrel/shell';

export type AllHandlers = Handlers<Sender>;

/** The handlers for one group of `desk`. */
export type HandlersOf<G extends Group> = AllHandlers[G];
