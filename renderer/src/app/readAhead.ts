import { reloadMiaoWang } from '../charts/ziwei/miaowang';
import { applyAppearance } from '../settings/appearance';
import type { AppState } from './state';

type Kept = Partial<Pick<AppState, 'settings' | 'settingsReady' | 'miaoWangMap'>>;

let ahead: Kept = {};

/**
 * Reads the settings before the first render, so that the window doesn't start with the defaults.
 * If that fails, or if another window changes them before the app state listens, the app state
 * reads them again.
 */
export async function readAhead(): Promise<void> {
  let isOutdated = false;
  desk.db.onChanged(({ subjects, own }) => {
    if (own || !(subjects.includes('settings') || subjects.includes('brightness'))) return;
    isOutdated = true;
    ahead = {};
  });
  const [settings, miaoWang] = await Promise.allSettled([
    desk.db.getAllSettings(),
    reloadMiaoWang(),
  ]);
  if (isOutdated) return;
  if (settings.status === 'fulfilled') {
    applyAppearance(settings.value);
    ahead = { settings: settings.value, settingsReady: true };
  }
  if (miaoWang.status === 'fulfilled') ahead.miaoWangMap = miaoWang.value;
}

/** Can be taken only once: an app state that is created after a crash of the page reads again. */
export function takeAhead(): Kept {
  const taken = ahead;
  ahead = {};
  return taken;
}
