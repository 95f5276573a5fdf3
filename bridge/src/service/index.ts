import { account } from './account';
import { ai } from './ai';
import { community } from './community';
import { sync } from './sync';
import { tips } from './tips';
import { track } from './track';

/**
 * Requests to the online service that only the main process sends. Requests whose reply goes to a
 * page unchanged are declared with `online` in `operations`.
 */
export const service = { account, ai, community, sync, tips, track };

export type * from './account';
export type * from './ai';
export type * from './declare';
export type * from './envelope';
export type * from './sync';
export type * from './track';
