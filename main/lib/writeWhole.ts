import { rmSync, writeFileSync } from 'node:fs';
import { renameNewSync } from './renameNew';

/** Only for the user's own account, as all of the application's files are. */
const PRIVATE = 0o600;

/** Replaces a small file at once: a power cut or a full disk leaves the former one as it was. */
export function writeWhole(file: string, data: string | Uint8Array, mode = PRIVATE): void {
  const next = `${file}.new`;
  try {
    writeFileSync(next, data, { flush: true, mode });
    renameNewSync(next, file);
  } catch (error) {
    // What was begun would take up the last room.
    rmSync(next, { force: true });
    throw error;
  }
}
