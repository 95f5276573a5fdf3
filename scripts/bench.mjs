// Runs the benchmarks. `npm run bench -- <part of a file name>` runs only some of them.
import { orExplain } from './lib/explain.mjs';
import { run } from './lib/run.mjs';
import { setUp } from './lib/setUp.mjs';

await orExplain(setUp);
const only = process.argv.slice(2);
process.exitCode = await run('npx', [
  '--no-install',
  'vitest',
  'run',
  '--project',
  'bench',
  ...only,
]);
