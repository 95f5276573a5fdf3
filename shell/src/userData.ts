import { homedir } from 'node:os';
import path from 'node:path';
import type { ShellOptions } from './api';

/** The folder of the user's data. VONDREL_USER_DATA can move it, but not for an installed build. */
export function userDataFolder({
  name,
  packaged,
  userDataDir,
}: Pick<ShellOptions, 'name' | 'packaged' | 'userDataDir'>): string {
  const moved = packaged ? undefined : process.env.VONDREL_USER_DATA;
  if (moved ?? userDataDir) return path.resolve(moved ?? userDataDir ?? '');
  const home = homedir();
  const roots: Partial<Record<NodeJS.Platform, string>> = {
    darwin: path.join(home, 'Library', 'Application Support'),
    win32: process.env.APPDATA ?? path.join(home, 'AppData', 'Roaming'),
  };
  const root = roots[process.platform] ?? process.env.XDG_CONFIG_HOME ?? path.join(home, '.config');
  return path.join(root, name);
}
