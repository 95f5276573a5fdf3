import { message, request } from '../declare';
import type { LogLevel } from '../records/log';

export const log = {
  write: message<[level: LogLevel, msg: unknown], [level: LogLevel, msg: string]>((level, msg) => [
    level,
    String(msg),
  ]),
  setEnabled: request<[v: unknown], true>(),
  /** The diagnostics report; each field of `extra` becomes a line of it. */
  exportInfo: request<[extra?: Record<string, string>], string>(),
};
