// Formats all files, or only those that are named.
import { orExplain } from './lib/explain.mjs';
import { ensurePackages } from './lib/packages.mjs';
import { run } from './lib/run.mjs';

await orExplain(ensurePackages);
process.exitCode = await run('npx', ['--no-install', 'oxfmt', ...process.argv.slice(2)]);
