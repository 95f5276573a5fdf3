// Sets everything up, then runs every check and test.
import { orExplain } from './lib/explain.mjs';
import { run } from './lib/run.mjs';
import { setUp } from './lib/setUp.mjs';

await orExplain(setUp);

const vitest = (project) => ['npx', '--no-install', 'vitest', 'run', '--project', project];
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
  if (code !== 0) process.exitCode = 1;
}
console.log(`\n${summary.join('\n')}`);
