import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { root } from './root.mjs';
import { collect, run } from './run.mjs';

const installed = path.join(root, 'node_modules', '.package-lock.json');
/** Stores the ABI version of the Node.js with which the database module last worked. */
const fitted = path.join(root, 'node_modules', '.node-generation');

function packagesOf(file) {
  return JSON.parse(readFileSync(file, 'utf8')).packages;
}

/** Compares npm's record of the last installation with the lock file. */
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
  if (!complete()) {
    console.log('Installing packages …');
    // A first installation takes exactly what the lock file says; later ones only add what changed.
    const command = existsSync(installed) ? 'install' : 'ci';
    // The build tools are development dependencies, which npm leaves out if NODE_ENV is
    // `production`.
    await npm(command, '--include=dev', '--no-audit', '--no-fund');
  }
  await fitDatabase();
}

/**
 * Rebuilds the native part of the database module if it doesn't work with this Node.js, for
 * instance after an upgrade.
 */
async function fitDatabase() {
  const { modules: generation } = process.versions;
  if (existsSync(fitted) && readFileSync(fitted, 'utf8') === generation) return;
  // Tried in another process, because this one could not load the module again after a rebuild.
  const part = './node_modules/better-sqlite3/build/Release/better_sqlite3.node';
  const { code } = await collect('node', ['--require', part, '--eval', '0']);
  if (code !== 0) {
    console.log(`Rebuilding the database module for Node.js ${process.version} …`);
    await npm('rebuild', 'better-sqlite3');
  }
  writeFileSync(fitted, generation);
}

async function npm(...args) {
  const code = await run('npm', [...args, '--loglevel=error']);
  if (code !== 0)
    throw new Error('The packages could not be installed. The output of npm above says why.');
}
