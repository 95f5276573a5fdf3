import { randomUUID } from 'node:crypto';
import { rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { renameNew, SHORT_PATIENCE_MS } from './renameNew';

/**
 * Writes a file whose place the user has chosen. If that fails, on a full disk for one, the file
 * that was there before stays as it was, and nothing is left where there was none.
 */
export async function writeChosen(file: string, data: Uint8Array): Promise<void> {
  // Not the file's own name with an ending, which could be too long or be taken.
  const next = join(dirname(file), `.${randomUUID()}.part`);
  try {
    await writeFile(next, data, { flush: true });
    await renameNew(next, file, SHORT_PATIENCE_MS);
  } catch (error) {
    await rm(next, { force: true });
    throw error;
  }
}
