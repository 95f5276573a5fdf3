import { reloadMiaoWang } from '../charts/ziwei/miaowang';
import { applyAppearance } from '../settings/appearance';
import type { AppState } from './state';

type Kept = Partial<Pick<AppState, 'settings' | 'settingsReady' | 'miaoWangMap'>>;

let ahead: Kept = {};

/**
 * Lets the first frame of a window stand by the user's settings and not by the defaults. What
 * cannot be read now, or is changed by another window before the app state follows it, is asked for
 * again by the app state.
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

/** For the app state that begins now; one that follows it after a failure reads anew. */
export function takeAhead(): Kept {
  const taken = ahead;
  ahead = {};
  return taken;
}
