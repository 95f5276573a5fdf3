import { event, request } from '../declare';
import type { UpdateEvent } from '../records/updater';
import type { OkResult } from '../results';

/** Updates of the application. `onEvent` reports the progress and the result of each request. */
export const updater = {
  check: request<[], void>(),
  download: request<[], void>(),
  /** Ends the application and starts the new version. */
  install: request<[], void>(),
  openDownload: request<[], OkResult<{ url: string }>>(),
  onEvent: event<UpdateEvent>(),
};
