// Checks format, lint, types and dead code in parallel, which takes a few seconds.
import path from 'node:path';
import { clashingNames } from './lib/clashingNames.mjs';
import { orExplain } from './lib/explain.mjs';
import { brokenFloors } from './lib/floors.mjs';
import { ensurePackages } from './lib/packages.mjs';
import { root } from './lib/root.mjs';
import { collect } from './lib/run.mjs';

/**
 * Returns a function rather than starting the program, so building the table below launches
 * nothing and the programs wait until the packages are in place. With `--no-install`, npx fails
 * instead of fetching a missing tool.
 */
const program =
  (command, ...args) =>
  () =>
    collect('npx', ['--no-install', command, ...args]);

const CHECKS = {
  format: program('oxfmt', '--check'),
  lint: program('oxlint', '--type-aware', '--deny-warnings'),
  'types of packages': program('tsc', '-p', 'packages'),
  'types of main': program('tsc', '-p', 'main'),
  'types of pages': program('tsc', '-p', 'renderer'),
  'types of the page port': program('tsc', '-p', 'shell/src/page'),
  'types of tests': program('tsc', '-p', '.'),
  'dead code': program('knip'),
  'names of modules': checkNames,
  'order of folders': checkFloors,
};

function checkNames() {
  const lines = clashingNames(root).map(
    (files) =>
      `${files.map((file) => path.relative(root, file)).join(' and ')} differ only in case. Windows and macOS take them for the same module, so rename one.`,
  );
  // The number of faults serves as the exit code: no clash gives 0 and passes, two clashes give 2
  // and fail.
  return { code: lines.length, output: lines.join('\n') };
}

function checkFloors() {
  const lines = brokenFloors(root);
  return { code: lines.length, output: lines.join('\n') };
}

await orExplain(ensurePackages);
const results = await Promise.all(
  Object.entries(CHECKS).map(async ([name, check]) => {
    const start = performance.now();
    // `await` also takes the plain objects that the two local checks return. A program that cannot
    // start still resolves, with code 1, so the other checks finish and report.
    const { code, output } = await check();
    const seconds = ((performance.now() - start) / 1000).toFixed(1);
    console.log(`${code === 0 ? '✓' : '✗'} ${name} (${seconds} s)`);
    return { code, output };
  }),
);
const failed = results.filter(({ code }) => code !== 0);
for (const { output } of failed) console.log(`\n${output.trim()}`);
// Sets the code without calling `process.exit`, so that output still being written is not cut off.
process.exitCode = failed.length > 0 ? 1 : 0;
