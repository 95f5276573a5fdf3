import { randomUUID } from 'node:crypto';
import { rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { renameNew, SHORT_PATIENCE_MS } from './renameNew';

/**
 * Writes a file to a place that the user has chosen. If this fails, for example on a full disk, an
 * existing file stays unchanged, and no incomplete one is left behind.
 */
export async function writeChosen(file: string, data: Uint8Array): Promise<void> {
  // A random name, because the file's own name with another ending could be too long or taken.
  const next = join(dirname(file), `.${randomUUID()}.part`);
  try {
    await writeFile(next, data, { flush: true });
    await renameNew(next, file, SHORT_PATIENCE_MS);
  } catch (error) {
    await rm(next, { force: true });
    throw error;
  }
}
