import { createDesk } from './desk';
import type { Port } from './desk';

// The port is for this script alone: pages find only `desk`.
const page = globalThis as { __shellPort?: Port };
const port = page.__shellPort;
delete page.__shellPort;
if (port) {
  Object.defineProperty(globalThis, 'desk', { value: createDesk(port), enumerable: true });
}
