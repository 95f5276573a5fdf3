import { readdirSync } from 'node:fs';
import path from 'node:path';

const MODULE = /\.[cm]?[jt]sx?$/;
const NOT_OURS = /^(node_modules|dist|release|\..*)$/;

/**
 * Pairs of modules whose names differ only in case. Windows and macOS can't tell them apart when
 * they are imported without their extension.
 */
export function clashingNames(folder) {
  const seen = new Map();
  const clashes = [];
  for (const entry of readdirSync(folder, { withFileTypes: true })) {
    const file = path.join(folder, entry.name);
    if (entry.isDirectory()) {
      if (!NOT_OURS.test(entry.name)) clashes.push(...clashingNames(file));
    } else if (MODULE.test(entry.name)) {
      const name = entry.name.replace(MODULE, '').toLowerCase();
      if (seen.has(name)) clashes.push([seen.get(name), file]);
      seen.set(name, file);
    }
  }
  return clashes;
}
