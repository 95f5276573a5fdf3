import { renameSync, writeFileSync } from 'node:fs';

/** Replaces a small file at once: a power cut or a full disk leaves the former one as it was. */
export function writeWhole(file: string, data: string | Uint8Array): void {
  const next = `${file}.new`;
  writeFileSync(next, data, { flush: true, mode: 0o600 });
  renameSync(next, file);
}
