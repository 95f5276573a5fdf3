import { API_BASES } from '@vondrel/bridge';
import type { ApiEnv } from '@vondrel/bridge';
import { asNobody } from '../db/connection';
import { getSetting } from '../db/dao/settings';
import { storeHost } from '../lib/host';

/** Read anew at every call, so that a change holds from the next request on. */
export function currentApiEnv(): ApiEnv {
  if (storeHost().app.packaged) return 'prod';
  const wanted = process.env.VDL_API_ENV || storedEnv();
  return wanted === 'beta' || wanted === 'local' ? wanted : 'prod';
}

function storedEnv(): string | undefined {
  try {
    return asNobody(() => getSetting('app.apiEnv'));
  } catch {
    // The database isn't open yet.
    return undefined;
  }
}

/** Without a slash at the end; empty while the environment has no address. */
export function getApiBase(): string {
  const env = currentApiEnv();
  const port = storeHost().app.packaged ? undefined : process.env.VONDREL_SERVICE_PORT;
  if (env !== 'local' || !port) return API_BASES[env];
  const base = new URL(API_BASES.local);
  base.port = port;
  return base.origin;
}
