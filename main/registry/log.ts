import type { ShellMessages } from '@vondrel/shell';
import { exportDiagnostics, logFromPage, setLogEnabled } from '../db';
import { bindHandlers } from './bind';

/** Bound before the database opens, so that pages and start-up share one log from the beginning. */
export function registerLoggerIpc(messages: ShellMessages): void {
  bindHandlers(messages, {
    log: {
      write: logFromPage,
      setEnabled: (v) => {
        setLogEnabled(Boolean(v));
        return true;
      },
      exportInfo: (extra) => exportDiagnostics(extra ?? {}),
    },
  });
}
