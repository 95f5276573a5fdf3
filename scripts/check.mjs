// Format, lint, types and dead code, all at once: a few seconds.
import { collect } from './lib/run.mjs';

const CHECKS = {
  format: ['oxfmt', '--check'],
  lint: ['oxlint', '--type-aware', '--deny-warnings'],
  'types of packages': ['tsc', '-p', 'packages'],
  'types of main': ['tsc', '-p', 'main'],
  'types of pages': ['tsc', '-p', 'renderer'],
  'types of the page port': ['tsc', '-p', 'shell/src/page'],
  'types of tests': ['tsc', '-p', '.'],
  'dead code': ['knip'],
};

const results = await Promise.all(
  Object.entries(CHECKS).map(async ([name, [command, ...args]]) => {
    const start = performance.now();
    const { code, output } = await collect('npx', ['--no-install', command, ...args]);
    const seconds = ((performance.now() - start) / 1000).toFixed(1);
    console.log(`${code === 0 ? '✓' : '✗'} ${name} (${seconds} s)`);
    return { code, output };
  }),
);
const failed = results.filter(({ code }) => code !== 0);
for (const { output } of failed) console.log(`\n${output.trim()}`);
process.exitCode = failed.length > 0 ? 1 : 0;
