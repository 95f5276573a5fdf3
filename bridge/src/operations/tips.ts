import { request } from '../declare';
import type { DismissAnswer, ServerTip } from '../records/tips';

export const tips = {
  /** Empty if the notices can't be loaded. */
  list: request<[], ServerTip[]>(),
  dismiss: request<[id: number], DismissAnswer>(),
};
