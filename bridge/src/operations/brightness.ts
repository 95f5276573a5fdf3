import { request } from '../declare';
import type { MiaoWangInput, MiaoWangRow } from '../records/brightness';

export const brightness = {
  getMiaoWangTable: request<[], MiaoWangRow[]>(),
  /** All stars or, when one fails, none. */
  upsertMiaoWangRows: request<[rows: MiaoWangInput[]], void>(),
};
