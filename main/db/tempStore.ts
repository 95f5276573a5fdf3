import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { closeDb } from './connection';
import { setStoreHost } from '../lib/host';
import type { StoreHost } from '../lib/host';

/** For tests: creates temporary user-data and home folders, without protected storage. */
export function tempStore() {
  const root = mkdtempSync(join(tmpdir(), 'vondrel-store-'));
  const paths = {
    userData: join(root, 'data'),
    home: join(root, 'home'),
    resources: root,
    temp: root,
  };
  const app = {
    paths,
    packaged: false,
    version: '1.0.0',
    versions: { shell: '1', engine: '2', runtime: '3' },
  } as StoreHost['app'];
  const secrets = { available: () => false } as StoreHost['secrets'];
  setStoreHost({ app, secrets });
  return {
    ...paths,
    remove() {
      closeDb();
      rmSync(root, { recursive: true, force: true });
    },
  };
}
