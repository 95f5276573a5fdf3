import { anything } from '../forms';
import { serviceCall } from './declare';

export const tips = {
  /** The list is the reply itself or in one of its fields, which the main process looks for. */
  list: serviceCall<object>('POST /msg/tips').answers(anything),
  dismiss: serviceCall<{ id: number }>('POST /msg/tips/dismiss/{id}').answers(anything),
};
