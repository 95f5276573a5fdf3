import { spawnSync } from 'node:child_process';

/**
 * Environment for system programs that get Chinese names or texts. The user's locale is kept if it
 * is installed and uses UTF-8. With any other locale the program would lose these texts.
 */
export function unicodeLocale(): { LC_ALL?: string } {
  if (process.platform !== 'linux') return {};
  // Only the system knows whether the locale that the environment names is installed.
  const { stdout } = spawnSync('locale', ['charmap'], { encoding: 'utf8' });
  return stdout?.trim() === 'UTF-8' ? {} : { LC_ALL: 'C.UTF-8' };
}
