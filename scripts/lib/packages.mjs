import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { root } from './root.mjs';
import { run } from './run.mjs';

const installed = path.join(root, 'node_modules', '.package-lock.json');

function packagesOf(file) {
  return JSON.parse(readFileSync(file, 'utf8')).packages;
}

/** What npm noted down at the last installation is compared with the lock file. */
function complete() {
  if (!existsSync(installed)) return false;
  const present = packagesOf(installed);
  return Object.entries(packagesOf(path.join(root, 'package-lock.json'))).every(
    ([name, { version, link, optional, peer }]) =>
      !name.startsWith('node_modules/') ||
      link ||
      (optional && !present[name]) ||
      (peer && !present[name]) ||
      present[name]?.version === version,
  );
}

export async function ensurePackages() {
  if (complete()) return;
  console.log('Installing packages …');
  // A first installation takes exactly what the lock file says; later ones only add what changed.
  const command = existsSync(installed) ? 'install' : 'ci';
  // The tools that build are among the packages for development, which NODE_ENV may leave out.
  const options = ['--include=dev', '--no-audit', '--no-fund', '--loglevel=error'];
  const code = await run('npm', [command, ...options]);
  if (code !== 0) throw new Error('The packages could not be installed; npm says why above.');
}
