import { mkdir, readdir, readFile, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { removeFolder } from './removeFolder';

/**
 * Remembers the data of a user. The returned function brings it back when the application has ended.
 * Copying the files could take for ever, because the application may shorten one meanwhile.
 */
export async function rememberFiles(userData: string): Promise<() => Promise<void>> {
  const files = new Map<string, Buffer>();
  async function read(folder: string): Promise<void> {
    for (const entry of await readdir(folder, { withFileTypes: true })) {
      const file = path.join(folder, entry.name);
      // The files of the browser are large, and it can do without them.
      if (entry.isDirectory() && entry.name !== 'web') await read(file);
      if (!entry.isFile()) continue;
      // The application may have renamed or deleted the file meanwhile.
      const data = await readFile(file).catch(() => undefined);
      if (data) files.set(file, data);
    }
  }
  await read(userData);

  return async () => {
    await removeFolder(userData);
    for (const [file, data] of files) {
      await mkdir(path.dirname(file), { recursive: true });
      await writeFile(file, data);
    }
  };
}
