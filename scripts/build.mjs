// Builds the parts whose sources have changed: main process, service, preload script and pages.
import { createHash } from 'node:crypto';
import { mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { orExplain } from './lib/explain.mjs';
import { root } from './lib/root.mjs';

const dist = path.join(root, 'dist');
const stampFile = path.join(dist, 'stamps.json');
const lockDir = path.join(dist, 'building');

const PARTS = {
  main: { sources: ['main', 'shell/src', 'bridge/src', 'packages'], build: buildMain },
  service: { sources: ['service', 'bridge/src'], build: buildService },
  preload: { sources: ['shell/src', 'bridge/src'], build: writePreload },
  pages: {
    sources: ['renderer', 'bridge/src', 'packages', 'shell/src/browser/lowestVersion.ts'],
    build: renewPages,
  },
};

const DAY_MS = 86_400_000;
/**
 * An older lock is ignored: no build takes that long, and after a restart of the computer its
 * process id may belong to another program.
 */
const LONGEST_BUILD_MS = 180_000;

/** Not bundled, because they contain native code. */
export const NATIVE = ['better-sqlite3', 'sharp', '@napi-rs/keyring'];

export async function build() {
  if (stale().length === 0) return;
  await lock();
  try {
    // Another build may have done it while this one waited.
    const parts = stale();
    if (parts.length === 0) return;
    const stamps = readStamps();
    const results = await Promise.allSettled(
      parts.map(async ([name, stamp]) => {
        await PARTS[name].build();
        stamps[name] = stamp;
      }),
    );
    writeFileSync(stampFile, JSON.stringify(stamps));
    const failed = results.find(({ status }) => status === 'rejected');
    if (failed) throw failed.reason;
  } finally {
    rmSync(lockDir, { recursive: true, force: true });
  }
}

function stale() {
  const stamps = readStamps();
  return Object.entries(PARTS)
    .map(([name, { sources }]) => [name, stampOf(sources)])
    .filter(([name, stamp]) => stamps[name] !== stamp);
}

function readStamps() {
  try {
    return JSON.parse(readFileSync(stampFile, 'utf8'));
  } catch {
    return {};
  }
}

/** A hash of the names, sizes and times of all sources, which is quicker than reading the files. */
function stampOf(folders) {
  const hash = createHash('sha256');
  for (const folder of ['package.json', 'package-lock.json', 'scripts/build.mjs', ...folders])
    addToStamp(hash, path.join(root, folder));
  return hash.digest('hex');
}

function addToStamp(hash, file) {
  const stat = statSync(file, { throwIfNoEntry: false });
  if (!stat) return;
  if (stat.isDirectory()) {
    for (const name of readdirSync(file).sort())
      if (name !== 'node_modules' && !/\.(test|bench)\.tsx?$/.test(name))
        addToStamp(hash, path.join(file, name));
  } else hash.update(`${file}:${stat.size}:${stat.mtimeMs}\n`);
}

/** One build at a time in a checkout. The lock of a build that died is taken over. */
async function lock() {
  mkdirSync(dist, { recursive: true });
  for (;;) {
    try {
      mkdirSync(lockDir);
      writeFileSync(path.join(lockDir, 'pid'), String(process.pid));
      return;
    } catch (error) {
      if (error.code !== 'EEXIST') throw error;
      if (!isRunning(path.join(lockDir, 'pid'))) rmSync(lockDir, { recursive: true, force: true });
      else await new Promise((resolve) => setTimeout(resolve, 100));
    }
  }
}

function isRunning(pidFile) {
  const age = Date.now() - (statSync(lockDir, { throwIfNoEntry: false })?.mtimeMs ?? 0);
  if (age > LONGEST_BUILD_MS) return false;
  try {
    const pid = Number(readFileSync(pidFile, 'utf8'));
    // The other build has created the file, but not written its process id yet.
    if (pid === 0) return true;
    process.kill(pid, 0);
    return true;
  } catch (error) {
    return error.code === 'EPERM' || age < 1000;
  }
}

/**
 * Builds the application, without the service, into a folder of its own. Resolves to the folders of
 * the packages that were bundled.
 */
export async function buildInto(folder) {
  const files = [...(await buildMain(folder)), ...(await buildPages(folder))];
  await writePreload(folder);
  const modules = files.flatMap(({ moduleIds = [] }) => moduleIds);
  const packages = modules.map((id) =>
    /^.*[\\/]node_modules[\\/](@[^\\/]+[\\/])?[^\\/]+/.exec(id)?.[0].replace(/^\0/, ''),
  );
  return [...new Set(packages.filter(Boolean))];
}

async function buildMain(folder = dist) {
  const { rolldown } = await import('rolldown');
  const bundle = await rolldown({
    cwd: root,
    input: {
      index: 'main/index.ts',
      launch: 'main/launch.ts',
      findBrowser: 'shell/src/browser/find.ts',
    },
    platform: 'node',
    external: NATIVE,
  });
  const { output } = await bundle.write({
    dir: path.join(folder, 'main'),
    format: 'esm',
    chunkFileNames: '[name].js',
    sourcemap: true,
    // Names are kept, so that stack traces in the log stay readable.
    minify: { compress: true, mangle: false, codegen: { removeWhitespace: true } },
  });
  return output;
}

async function buildService() {
  const { rolldown } = await import('rolldown');
  const input = 'service/index.ts';
  const bundle = await rolldown({ cwd: root, input, platform: 'node', external: NATIVE });
  await bundle.write({ file: 'dist/service/index.js', format: 'esm' });
}

/**
 * The script that runs first in each page: the shell's port, then the script that makes `desk` from
 * it.
 */
export async function buildPreload(script) {
  const { rolldown } = await import('rolldown');
  let text = '';
  for (const input of ['shell/src/page/port.ts', script]) {
    const bundle = await rolldown({ cwd: root, input, platform: 'browser' });
    const { output } = await bundle.generate({ format: 'iife' });
    text += `${output[0].code}\n`;
  }
  return text;
}

async function writePreload(folder = dist) {
  const text = await buildPreload('bridge/src/preload.ts');
  writeFileSync(path.join(folder, 'preload.js'), text);
}

async function buildPages(folder = dist) {
  const vite = await import('vite');
  const { NODE_ENV } = process.env;
  // A test runner sets another NODE_ENV, with which the pages would get React's slow development
  // build.
  process.env.NODE_ENV = 'production';
  try {
    const { output } = await vite.build({
      configFile: path.join(root, 'renderer/vite.config.ts'),
      logLevel: 'warn',
      build: { outDir: path.join(folder, 'pages') },
    });
    return output;
  } finally {
    if (NODE_ENV === undefined) delete process.env.NODE_ENV;
    else process.env.NODE_ENV = NODE_ENV;
  }
}

/** Keeps the files of earlier builds for a day, because open windows may still load them. */
async function renewPages() {
  await buildPages();
  const assets = path.join(dist, 'pages/assets');
  for (const name of readdirSync(assets)) {
    const file = path.join(assets, name);
    if (Date.now() - statSync(file).mtimeMs > DAY_MS) rmSync(file);
  }
}

if (import.meta.filename === process.argv[1]) await orExplain(build);
