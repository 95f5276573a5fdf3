import { API_BASES } from '@vondrel/bridge';

/** Whether this build has no online service, so that nobody can sign in. */
export async function isServiceMissing(): Promise<boolean> {
  return API_BASES[await desk.app.currentApiEnv()] === '';
}
