import { existsSync, readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';

/** What each tree may import, as in ARCHITECTURE.md: the names behind `@vondrel/`. */
const TREES = {
  renderer: 'bridge engine qimen liuyao',
  main: 'shell bridge engine qimen liuyao',
  service: 'bridge',
  shell: '',
  bridge: '',
  'packages/liuyao': 'engine',
  'packages/qimen': 'engine',
  'packages/engine': 'astronomy',
  'packages/astronomy': '',
};
/**
 * The folders from top to bottom, as in ARCHITECTURE.md. Each imports only from those below it.
 * Files beside the folders are above all of them.
 */
const FLOORS = {
  'renderer/src':
    'frame pages dock community study archive export answers app charts birth settings ui texts styles lib',
  main: 'ai packs community exams sync account messages tips export capture legacy updater kept agreed track online windows db log lib',
};
/** The folders in here don't import each other. */
const PAGES = 'renderer/src/pages/';

const MODULE = /(?<!\.config)\.tsx?$/;
/** A test may set up and check things that are above what it tests. */
const TEST = /\.(test|bench)\.tsx?$/;
const IMPORT = /\b(?:from|import)\s*\(?\s*['"](\.[^'"]*|@vondrel\/[^'"]*)['"]/g;

/**
 * Returns a sentence for each import that goes upwards or into another tree, and for each folder
 * without a place.
 */
export function brokenFloors(root) {
  const faults = Object.entries(TREES).flatMap(([tree, allowed]) =>
    importsIn(root, tree).flatMap((found) => treeFaultsOf(found, tree, allowed.split(' '))),
  );
  for (const [tree, order] of Object.entries(FLOORS)) {
    const floors = order.split(' ');
    for (const entry of readdirSync(path.join(root, tree), { withFileTypes: true })) {
      if (!entry.isDirectory() || entry.name === 'node_modules') continue;
      const folder = `${tree}/${entry.name}`;
      if (floors.includes(entry.name)) {
        for (const { file, target } of importsIn(root, folder))
          if (!TEST.test(file)) faults.push(...faultsOf(file, target, tree, floors));
      } else
        faults.push(
          `${folder} has no place in the order of the folders. Add it to scripts/lib/floors.mjs and ARCHITECTURE.md, above all that it imports.`,
        );
    }
  }
  return faults;
}

function importsIn(root, folder) {
  if (!existsSync(path.join(root, folder))) return [];
  return readdirSync(path.join(root, folder), { recursive: true })
    .filter((name) => MODULE.test(name) && !name.includes('node_modules'))
    .flatMap((name) => {
      const file = `${folder}/${name.replaceAll('\\', '/')}`;
      const imports = readFileSync(path.join(root, file), 'utf8').matchAll(IMPORT);
      return Array.from(imports, ([, to]) => ({
        file,
        target: to.startsWith('.') ? path.posix.join(file, '..', to) : to,
      }));
    });
}

function treeFaultsOf({ file, target }, tree, allowed) {
  if (target.startsWith('@')) {
    const [, name] = target.split('/');
    if (allowed.includes(name) || tree.endsWith(name)) return [];
    return [
      `${file} imports ${target}, but ${tree} may only import ${allowed.join(', ') || 'itself'}.`,
    ];
  }
  const isOwn = target === tree || target.startsWith(`${tree}/`);
  if (isOwn || (TEST.test(file) && target.startsWith('scripts/'))) return [];
  return [`${file} imports ${target} past its package. Import by name what the package exports.`];
}

function faultsOf(file, target, tree, floors) {
  if (!target.startsWith(`${tree}/`)) return [];
  const [from, to] = [file, target].map((each) => each.slice(tree.length + 1).split('/'));
  if (floors.indexOf(to[0]) < floors.indexOf(from[0]))
    return [
      `${file} imports ${target}, but ${to[0]} is above ${from[0]}. Move what both need to ${from[0]} or below it, or let ${to[0]} pass it in.`,
    ];
  if (file.startsWith(PAGES) && target.startsWith(PAGES) && from[1] !== to[1])
    return [
      `${file} imports ${target}, but no page imports another one. Move what both need to a folder below the pages.`,
    ];
  return [];
}
