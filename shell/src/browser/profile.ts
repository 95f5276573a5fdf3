import { existsSync, mkdirSync, readlinkSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';

const STEP_MS = 50;
const LONGEST_STEPS = 100;

/** Answers whether the browser will start with this profile for the first time. */
export function prepareProfile(folder: string): boolean {
  const preferences = path.join(folder, 'Default', 'Preferences');
  if (existsSync(preferences)) return false;
  mkdirSync(path.dirname(preferences), { recursive: true });
  const wanted = {
    // Nobody wants the application's own texts translated.
    translate: { enabled: false },
    // No connection is made ahead of a request, which may yet be refused.
    net: { network_prediction_options: 2 },
    // What is typed is neither kept and offered again by the browser, nor underlined.
    credentials_enable_service: false,
    autofill: { profile_enabled: false, credit_card_enabled: false },
    browser: { enable_spellchecking: false },
  };
  writeFileSync(preferences, JSON.stringify(wanted));
  return true;
}

/**
 * After a main process that was killed its browser may still be on the way out, and a new one would
 * hand over to it and end. The lock of a dead one bars the profile as soon as the computer bears
 * another name. Only the one main process of the folder may call this.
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
    // A link to nowhere that reads `<computer>-<process>`.
    const owner = readlinkSync(path.join(folder, 'SingletonLock'));
    process.kill(Number(owner.slice(owner.lastIndexOf('-') + 1)), 0);
    return true;
  } catch {
    return false;
  }
}
