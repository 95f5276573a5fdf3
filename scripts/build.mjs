// Builds what is stale: the main process, the script that runs in each page first, and the pages.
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
  pages: { sources: ['renderer', 'bridge/src', 'packages'], build: renewPages },
};

const DAY_MS = 86_400_000;
/** No build takes so long, and after a restart its number may belong to any other process. */
const LONGEST_BUILD_MS = 180_000;

/** Never bundled: they bring compiled parts along. */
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

/** Names, sizes and times of all sources: quick to read, and different after every change. */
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
    // Between making the folder and writing the file there is no number yet.
    if (pid === 0) return true;
    process.kill(pid, 0);
    return true;
  } catch (error) {
    return error.code === 'EPERM' || age < 1000;
  }
}

/**
 * The application alone, anew and in a folder of its own. The answer names the folders of the packages
 * that went into it.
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
      launch: 'main/updater/launch.ts',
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
    // Names stay: a trace in the log still tells where something went wrong.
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

/** The script that runs in each page first: the shell's port, then what makes `desk` of it. */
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
  // Inside a test runner the pages would get React's slow development form, and keep it.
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

/** Files of earlier builds stay for the windows that are open, though not for ever. */
async function renewPages() {
  await buildPages();
  const assets = path.join(dist, 'pages/assets');
  for (const name of readdirSync(assets)) {
    const file = path.join(assets, name);
    if (Date.now() - statSync(file).mtimeMs > DAY_MS) rmSync(file);
  }
}

if (import.meta.filename === process.argv[1]) await orExplain(build);
