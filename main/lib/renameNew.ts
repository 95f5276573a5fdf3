import { renameSync } from 'node:fs';
import { rename } from 'node:fs/promises';
import { setTimeout as pause } from 'node:timers/promises';

const STEP_MS = 50;
const PATIENCE_MS = 60_000;
/** For many files in a row, and for renames that block the thread. */
export const SHORT_PATIENCE_MS = 1000;

/** On Windows a virus scanner keeps new files open for seconds, and open files can't be renamed. */
function isHeld(error: unknown): boolean {
  const { code } = Object(error) as { code?: unknown };
  return process.platform === 'win32' && ['EPERM', 'EACCES', 'EBUSY'].includes(String(code));
}

/** Renames a new file or folder, and retries while another program has it open. */
export async function renameNew(from: string, to: string, patienceMs = PATIENCE_MS): Promise<void> {
  for (const deadline = Date.now() + patienceMs; ; await pause(STEP_MS)) {
    try {
      return await rename(from, to);
    } catch (error) {
      if (!isHeld(error) || Date.now() > deadline) throw error;
    }
  }
}

/** Blocks the thread while it retries; for small files that are needed at once. */
export function renameNewSync(from: string, to: string): void {
  const sleeper = new Int32Array(new SharedArrayBuffer(4));
  for (const deadline = Date.now() + SHORT_PATIENCE_MS; ; Atomics.wait(sleeper, 0, 0, STEP_MS)) {
    try {
      return renameSync(from, to);
    } catch (error) {
      if (!isHeld(error) || Date.now() > deadline) throw error;
    }
  }
}
