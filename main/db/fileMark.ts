import { closeSync, openSync, readSync, statSync } from 'node:fs';

/** Identifies a file and its present state, so that a replaced or changed file is noticed. */
export interface FileMark {
  device: bigint;
  file: bigint;
  size: bigint;
  time: bigint;
}

/** Undefined if there is no file at the path. */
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
 * False for a database that is shorter than its header says, such as one that is still being
 * copied. Never call it for a file that SQLite has open: closing the file here would release
 * SQLite's locks.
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
  // The header's page count is valid only if these two change counters are equal.
  const counted = header.readUInt32BE(24) === header.readUInt32BE(92);
  return !counted || statSync(path).size >= header.readUInt32BE(28) * pageSize;
}
