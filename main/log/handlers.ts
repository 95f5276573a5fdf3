import type { HandlersOf } from '../lib/handlersOf';
import { exportDiagnostics } from './diagnostics';
import type { ReadSettings } from './diagnostics';
import { logFromPage, setLogEnabled } from './logger';

export const logHandlers = (readSettings: ReadSettings): HandlersOf<'log'> => ({
  write: logFromPage,
  setEnabled: (v) => {
    setLogEnabled(Boolean(v));
    return true;
  },
  exportInfo: (extra) => exportDiagnostics(readSettings, extra ?? {}),
});
