import { rmSync, writeFileSync } from 'node:fs';
import { renameNewSync } from './renameNew';

/** Only the user's own account may read the application's files. */
const PRIVATE = 0o600;

/** Replaces a small file in one step: after a power cut or on a full disk the old one is intact. */
export function writeWhole(file: string, data: string | Uint8Array, mode = PRIVATE): void {
  const next = `${file}.new`;
  try {
    writeFileSync(next, data, { flush: true, mode });
    renameNewSync(next, file);
  } catch (error) {
    // The incomplete file would take up the last space on the disk.
    rmSync(next, { force: true });
    throw error;
  }
}
