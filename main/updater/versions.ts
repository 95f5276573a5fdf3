import { mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { join } from 'node:path';

/** Only three numbers are allowed, because versions are also names of folders. */
const VERSION = /^\d+\.\d+\.\d+$/;

export const isVersion = (text: unknown): text is string =>
  typeof text === 'string' && VERSION.test(text);

export function isNewer(version: string, other: string): boolean {
  const [parts, others] = [version.split('.').map(Number), other.split('.').map(Number)];
  const at = parts.findIndex((part, index) => part !== others[index]);
  return at >= 0 && parts[at]! > others[at]!;
}

/**
 * The updates in the user's data folder. Each has a folder with its version as name, which is
 * always complete. Beside it, a `.tried` file tells that a start was attempted (and by which
 * process), and a `.worked` file that its page has started in a window. The installed version reads
 * these files as long as it is installed, so their names and meaning must not change.
 */
export function openVersions(userData: string) {
  const folder = join(userData, 'versions');
  const mark = (version: string, kind: 'tried' | 'worked') => join(folder, `${version}.${kind}`);
  const timeOf = (file: string) => statSync(file, { throwIfNoEntry: false })?.mtimeMs;
  const hasWorked = (version: string) => timeOf(mark(version, 'worked')) !== undefined;

  /** The versions that are completely unpacked, newest first. */
  function list(): string[] {
    return namesIn(folder)
      .filter(isVersion)
      .sort((a, b) => (isNewer(a, b) ? -1 : 1));
  }

  function hasFailed(version: string): boolean {
    if (hasWorked(version) || timeOf(mark(version, 'tried')) === undefined) return false;
    // While the process that tried it is running, the version may still be starting.
    return !isRunning(Number(readFileSync(mark(version, 'tried'), 'utf8')));
  }

  function noteTry(version: string, starter: string): void {
    if (hasWorked(version)) return;
    try {
      writeFileSync(mark(version, 'tried'), starter);
    } catch (failure) {
      // A full disk must not keep the application from starting.
      console.error('[updater]', failure);
    }
  }

  return {
    folder,
    folderOf: (version: string) => join(folder, version),
    list,
    hasWorked,
    /** True if the version was started but never opened a window. */
    hasFailed,

    noteStart: (version: string) => noteTry(version, String(process.pid)),
    noteFailure: (version: string) => noteTry(version, ''),
    /** For a version whose start failed for another reason. */
    forgetFailure: (version: string) => rmSync(mark(version, 'tried'), { force: true }),
    /** When the version last opened its window. */
    lastWindow: (version: string) => timeOf(mark(version, 'worked')),

    /**
     * Called when this version's page has started. Deletes the others, except for the last one
     * that worked before it and newer ones that haven't failed.
     */
    async noteWindow(version: string): Promise<void> {
      mkdirSync(folder, { recursive: true });
      writeFileSync(mark(version, 'worked'), '');
      const before = list().find((other) => isNewer(version, other) && hasWorked(other));
      const isKept = (other: string) =>
        other === version || other === before || (isNewer(other, version) && !hasFailed(other));
      for (const name of namesIn(folder)) {
        const other = name.replace(/\.(tried|worked)$/, '');
        if (!isVersion(other) || isKept(other)) continue;
        // The mark of a failed version stays, or it would be downloaded again at each start.
        if (name !== other && isNewer(other, version)) continue;
        await rm(join(folder, name), { recursive: true, force: true, maxRetries: 3 });
      }
    },

    /** Deletes a version with its marks, so that it can be downloaded and tried again. */
    forget(version: string): void {
      rmSync(join(folder, version), { recursive: true, force: true });
      for (const kind of ['tried', 'worked'] as const) rmSync(mark(version, kind), { force: true });
    },
  };
}

export type Versions = ReturnType<typeof openVersions>;

function namesIn(folder: string): string[] {
  try {
    return readdirSync(folder);
  } catch {
    return [];
  }
}

function isRunning(pid: number): boolean {
  if (!pid) return false;
  try {
    process.kill(pid, 0);
    return true;
  } catch {
    return false;
  }
}
