import { copyFileSync, existsSync, mkdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { root } from '../lib/root.mjs';
import { filesIn } from './zip.mjs';

/** Packages that are only needed during installation. */
const NOT_AT_RUN_TIME = ['prebuild-install'];
const RUNS = /\.(c?js|mjs|json|node|dll|dylib|so[.\d]*)$/;
/** Source files, and files that a build leaves behind. */
const LEFT_BEHIND = /[\\/](deps|obj\.target|install)[\\/]|test_extension/;

export const factsOf = (folder) =>
  JSON.parse(readFileSync(path.join(folder, 'package.json'), 'utf8'));

/** The folders of these packages and of all that they need to run here. */
export function foldersOf(names, from = root, found = new Set()) {
  for (const name of names) {
    const folder = findFolder(name, from);
    // Packages for other systems are not installed.
    if (!folder || found.has(folder)) continue;
    found.add(folder);
    const { dependencies, optionalDependencies } = factsOf(folder);
    const needed = Object.keys({ ...dependencies, ...optionalDependencies });
    foldersOf(
      needed.filter((need) => !NOT_AT_RUN_TIME.includes(need)),
      folder,
      found,
    );
  }
  return [...found];
}

function findFolder(name, from) {
  const folder = path.join(from, 'node_modules', name);
  if (existsSync(folder)) return folder;
  return from === root ? undefined : findFolder(name, path.dirname(from));
}

/** Copies the files that are needed at run time to the same places below another folder. */
export function copyPackages(folders, target) {
  for (const file of folders.flatMap(filesIn)) {
    if (!RUNS.test(file) || LEFT_BEHIND.test(file)) continue;
    const copy = path.join(target, path.relative(root, file));
    mkdirSync(path.dirname(copy), { recursive: true });
    copyFileSync(file, copy);
  }
}
