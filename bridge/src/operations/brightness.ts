import { request } from '../declare';
import type { MiaoWangInput, MiaoWangRow } from '../records/brightness';

export const brightness = {
  getMiaoWangTable: request<[], MiaoWangRow[]>(),
  upsertMiaoWangRow: request<[row: MiaoWangInput], void>(),
};
