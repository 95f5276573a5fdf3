import { existsSync } from 'node:fs';
import type { FileFilter } from '../api';

/**
 * Some boxes give a typed name back without its ending, and nothing would open the file. A file that
 * has the whole name already stays: nobody was asked whether it may be replaced.
 */
export function withEnding(file: string, filters: readonly FileFilter[] = []): string {
  const endings = filters.flatMap(({ extensions }) => extensions.map((name) => `.${name}`));
  const [first] = endings;
  if (!first || endings.some((ending) => file.toLowerCase().endsWith(ending))) return file;
  return existsSync(file + first) ? file : file + first;
}
