import type { HandlersOf } from '../registry/bind';
import { exportDiagnostics } from './diagnostics';
import { logFromPage, setLogEnabled } from './logger';

export const logHandlers: HandlersOf<'log'> = {
  write: logFromPage,
  setEnabled: (v) => {
    setLogEnabled(Boolean(v));
    return true;
  },
  exportInfo: (extra) => exportDiagnostics(extra ?? {}),
};
