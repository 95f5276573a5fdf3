import { rm } from 'node:fs/promises';
import { setTimeout as pause } from 'node:timers/promises';

const MOST_TRIES = 100;

/** Tries for some seconds, because the browser ends later and still writes into the folder. */
export async function removeFolder(folder: string): Promise<void> {
  for (let tries = 1; ; tries++) {
    try {
      await rm(folder, { recursive: true, force: true });
      return;
    } catch (error) {
      if (tries === MOST_TRIES) throw error;
      await pause(100);
    }
  }
}
