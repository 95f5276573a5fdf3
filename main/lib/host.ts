import type { Shell } from '@vondrel/shell';

export type StoreHost = Pick<Shell, 'app' | 'secrets'>;

let host: StoreHost | undefined;

/** Has to be called before anything else of the store is used. */
export function setStoreHost({ app, secrets }: StoreHost): void {
  host = { app, secrets };
}

/** Where the user's files lie, which versions run, and the protected storage. */
export function storeHost(): StoreHost {
  if (!host) throw new Error('数据目录未设置');
  return host;
}
