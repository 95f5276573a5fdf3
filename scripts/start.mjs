// Sets everything up and opens the application.
import { orExplain } from './lib/explain.mjs';
import { setUp } from './lib/setUp.mjs';

await orExplain(setUp);
await import('../dist/main/index.js');
