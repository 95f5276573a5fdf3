import type { ApiEnv } from '../apiBases';
import { request } from '../declare';

export const app = {
  getVersion: request<[], string>(),
  isPackaged: request<[], boolean>(),
  /** Which of the service's environments the next request goes to. */
  currentApiEnv: request<[], ApiEnv>(),
};
