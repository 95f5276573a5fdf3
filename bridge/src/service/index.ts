import { account } from './account';
import { ai } from './ai';
import { community } from './community';
import { sync } from './sync';
import { tips } from './tips';
import { track } from './track';

/**
 * What the main process itself asks of the online service. What pages ask and get as it stands is
 * declared with `online` in `operations`.
 */
export const service = { account, ai, community, sync, tips, track };

export type * from './account';
export type * from './ai';
export type * from './declare';
export type * from './sync';
export type * from './track';
