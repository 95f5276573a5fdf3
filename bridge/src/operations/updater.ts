import { event, request } from '../declare';
import type { UpdateEvent } from '../records/updater';
import type { OkResult } from '../results';

/** New versions of the application. What comes of a request is told by events. */
export const updater = {
  check: request<[], void>(),
  download: request<[], void>(),
  /** Ends the application and starts the new version. */
  install: request<[], void>(),
  openDownload: request<[], OkResult<{ url: string }>>(),
  onEvent: event<UpdateEvent>(),
};
