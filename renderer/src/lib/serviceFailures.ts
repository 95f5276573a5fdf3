import { errMsg } from '@vondrel/bridge';

/** After such a failure nobody knows whether the service has done what it was asked. */
export const isUnanswered = (failure: unknown): boolean =>
  /^网络异常|暂时不可用/.test(errMsg(failure));

/** The service wants to know who asks: a login may also have ended by itself. */
export const needsLogin = (failure: unknown): boolean => errMsg(failure).includes('登录');
