// Sets everything up, then runs every check and test.
import { existsSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import { orExplain } from './lib/explain.mjs';
import { root } from './lib/root.mjs';
import { run } from './lib/run.mjs';
import { setUp } from './lib/setUp.mjs';

await orExplain(setUp);

const reports = [];
/**
 * Returns the command for one project and registers its report. The old report is removed first,
 * so a run that ends early can't be counted with earlier results.
 */
function vitest(project) {
  const file = `dist/tests-${project}.json`;
  rmSync(file, { force: true });
  reports.push(file);
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${file}`];
  return ['npx', '--no-install', 'vitest', 'run', '--project', project, ...reporters];
}

/**
 * Building this object already calls `vitest` for both projects, so their old reports are gone
 * before the checks begin.
 */
const STEPS = {
  Checks: ['node', 'scripts/check.mjs'],
  'Unit tests': vitest('unit'),
  'Tests of the running application': vitest('e2e'),
};

const summary = [];
for (const [name, [command, ...args]] of Object.entries(STEPS)) {
  console.log(`\n${name}`);
  const start = performance.now();
  const code = await run(command, args);
  const seconds = Math.round((performance.now() - start) / 1000);
  summary.push(`${code === 0 ? '✓' : '✗'} ${name} (${seconds} s)`);
  // Only sets the exit code, so the later steps still run and appear in the summary.
  if (code !== 0) process.exitCode = 1;
}
console.log(`\n${summary.join('\n')}`);
/**
 * A run that stopped before writing its report is left out here. Its tests are then missing from
 * the totals below, which cover only the reports found.
 */
const counts = reports.filter(existsSync).map((file) => JSON.parse(readFileSync(file, 'utf8')));
for (const { name, status, assertionResults } of counts.flatMap((count) => count.testResults)) {
  if (status !== 'failed') continue;
  const failed = assertionResults.filter((test) => test.status === 'failed');
  console.log([path.relative(root, name), ...failed.map((test) => test.fullName)].join('\n  '));
}
const sum = (field) => counts.reduce((total, count) => total + count[field], 0);
console.log(`Tests: ${sum('numPassedTests')} passed, ${sum('numFailedTests')} failed`);
