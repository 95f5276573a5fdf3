import { request } from '../declare';
import type { DismissAnswer, ServerTip } from '../records/tips';

export const tips = {
  /** Empty when they cannot be read. */
  list: request<[], ServerTip[]>(),
  dismiss: request<[id: number], DismissAnswer>(),
};
