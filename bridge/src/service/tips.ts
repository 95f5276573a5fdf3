import { serviceCall } from './declare';

export const tips = {
  list: serviceCall<object, unknown>('POST /msg/tips'),
  dismiss: serviceCall<{ id: number }, unknown>('POST /msg/tips/dismiss/{id}'),
};
