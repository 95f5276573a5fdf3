// Sets everything up and opens the application.
import { orExplain } from './lib/explain.mjs';
import { provideService } from './lib/service.mjs';
import { setUp } from './lib/setUp.mjs';

await orExplain(setUp);
await provideService();
await import('../dist/main/index.js');
