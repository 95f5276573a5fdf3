import { spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, readlinkSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';

const STEP_MS = 50;
const LONGEST_STEPS = 100;

/**
 * Writes the preferences of a new profile. Returns false if the browser has used the profile
 * before.
 */
export function prepareProfile(folder: string): boolean {
  const preferences = path.join(folder, 'Default', 'Preferences');
  if (existsSync(preferences)) return false;
  mkdirSync(path.dirname(preferences), { recursive: true });
  const wanted = {
    // The browser must not offer to translate our pages.
    translate: { enabled: false },
    // The browser must not connect ahead of a request, because we may refuse the request.
    net: { network_prediction_options: 2 },
    // The browser must not save or fill in what the user types, nor check its spelling.
    credentials_enable_service: false,
    autofill: { profile_enabled: false, credit_card_enabled: false },
    browser: { enable_spellchecking: false },
  };
  writeFileSync(preferences, JSON.stringify(wanted));
  return true;
}

/**
 * Waits until no browser uses the profile, then removes its lock. If the main process was killed,
 * its browser may still be ending, and a new one would hand over to it and exit. The lock of a dead
 * browser would block the profile if the computer was renamed meanwhile. Only the one main process
 * of the folder may call this.
 */
export async function releaseProfile(folder: string): Promise<void> {
  for (let step = 0; isInUse(folder); step++) {
    if (step === LONGEST_STEPS) return;
    await new Promise((resolve) => setTimeout(resolve, STEP_MS));
  }
  rmSync(path.join(folder, 'SingletonLock'), { force: true });
}

function isInUse(folder: string): boolean {
  // Windows deletes this file together with the process that holds it.
  if (process.platform === 'win32') return existsSync(path.join(folder, 'lockfile'));
  try {
    // A symbolic link whose target is the text `<computer>-<process id>`.
    const owner = readlinkSync(path.join(folder, 'SingletonLock'));
    const pid = owner.slice(owner.lastIndexOf('-') + 1);
    process.kill(Number(pid), 0);
    return isBrowserOf(folder, pid);
  } catch {
    return false;
  }
}

/** After a power cut, the process id in the lock may belong to another program. */
function isBrowserOf(folder: string, pid: string): boolean {
  const { stdout } = spawnSync('ps', ['-ww', '-o', 'args=', '-p', pid], { encoding: 'utf8' });
  // Without an answer it counts as the browser, whose profile must not be opened twice.
  return !stdout || stdout.includes(folder);
}
