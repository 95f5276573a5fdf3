import { spawnSync } from 'node:child_process';

/**
 * For programs of the system that get Chinese names or texts. The user's own locale stays, unless it is
 * not installed or knows no Unicode: such a program would lose them.
 */
export function unicodeLocale(): { LC_ALL?: string } {
  if (process.platform !== 'linux') return {};
  // Only the system knows whether the locale that the environment names is installed.
  const { stdout } = spawnSync('locale', ['charmap'], { encoding: 'utf8' });
  return stdout?.trim() === 'UTF-8' ? {} : { LC_ALL: 'C.UTF-8' };
}
