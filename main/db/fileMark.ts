import { closeSync, openSync, readSync, statSync } from 'node:fs';

/** What the system knows a file by, and the state in which it was left. */
export interface FileMark {
  device: bigint;
  file: bigint;
  size: bigint;
  time: bigint;
}

/** No value when nothing is at the path. */
export function markOf(path: string): FileMark | undefined {
  const stat = statSync(path, { bigint: true, throwIfNoEntry: false });
  return stat && { device: stat.dev, file: stat.ino, size: stat.size, time: stat.mtimeNs };
}

export function isSameFile(a: FileMark, b: FileMark): boolean {
  return a.device === b.device && a.file === b.file;
}

export function isSameState(a: FileMark, b: FileMark): boolean {
  return isSameFile(a, b) && a.size === b.size && a.time === b.time;
}

const HEADER_BYTES = 100;

/**
 * Whether a database has the length that its header tells; one that is still being copied has not.
 * Never called for a file that SQLite has open: closing it here would end SQLite's locks.
 */
export function isWhole(path: string): boolean {
  const header = Buffer.alloc(HEADER_BYTES);
  const file = openSync(path, 'r');
  try {
    if (readSync(file, header) < HEADER_BYTES) return false;
  } finally {
    closeSync(file);
  }
  if (header.toString('latin1', 0, 15) !== 'SQLite format 3') return true;
  const stored = header.readUInt16BE(16);
  const pageSize = stored === 1 ? 65_536 : stored;
  // The number of pages counts only when the last change of the file wrote it.
  const counted = header.readUInt32BE(24) === header.readUInt32BE(92);
  return !counted || statSync(path).size >= header.readUInt32BE(28) * pageSize;
}
