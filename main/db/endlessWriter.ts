import { setStoreHost } from '../lib/host';
import type { StoreHost } from '../lib/host';
import { saveNote } from './dao/notes';
import { setSettings } from './dao/settings';
import { initDb } from './dataPath';

/**
 * For tests: saves notes without end and prints the number of each; in between it saves settings.
 */
const userData = process.argv.at(-1);
console.info = () => {};
setStoreHost({ app: { paths: { userData, home: userData } } } as unknown as StoreHost);
initDb();
for (let n = 0; ; n++) {
  saveNote('u_1', `note ${n}`);
  process.stdout.write(`${n}\n`);
  setSettings(Object.fromEntries(Array.from({ length: 20 }, (_, i) => [`key${i}`, String(n)])));
}
