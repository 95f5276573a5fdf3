import { request } from '../declare';
import type { MiaoWangInput, MiaoWangRow } from '../records/brightness';

export const brightness = {
  getMiaoWangTable: request<[], MiaoWangRow[]>(),
  /** Stores all rows, or none if one of them fails. */
  upsertMiaoWangRows: request<[rows: MiaoWangInput[]], void>(),
};
