import { randomBytes } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { storeHost } from '../lib/host';
import { writeWhole } from '../lib/writeWhole';

const LONGEST = 64;
let known: string | undefined;

/** A random id for this installation, which doesn't identify the user. */
export function deviceId(): string {
  return (known ??= readOrMake());
}

function readOrMake(): string {
  const file = join(storeHost().app.paths.userData, 'vd-dev');
  try {
    const stored = readStored(file);
    if (stored) return stored;
    const made = randomBytes(12).toString('hex');
    writeWhole(file, made);
    return made;
  } catch {
    // An id that can't be stored is valid for this run only.
    return `pc-${randomBytes(6).toString('hex')}`;
  }
}

function readStored(file: string): string {
  try {
    return readFileSync(file, 'utf8').trim().slice(0, LONGEST);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return '';
    throw error;
  }
}
