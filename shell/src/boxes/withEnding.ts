import { existsSync } from 'node:fs';
import type { FileFilter } from '../api';

/**
 * Adds the extension that some file dialogs leave out of a typed name, because no program would
 * open the file without it. If a file with the full name exists, the typed name stays as it is: the
 * user was not asked whether to replace that file.
 */
export function withEnding(file: string, filters: readonly FileFilter[] = []): string {
  const endings = filters.flatMap(({ extensions }) => extensions.map((name) => `.${name}`));
  const [first] = endings;
  if (!first || endings.some((ending) => file.toLowerCase().endsWith(ending))) return file;
  return existsSync(file + first) ? file : file + first;
}
