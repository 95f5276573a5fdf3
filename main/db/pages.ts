import { AsyncLocalStorage } from 'node:async_hooks';
import type { Sender } from '@vondrel/shell';
import type { Archive } from './connection';

/** The page whose request is being handled. */
const asking = new AsyncLocalStorage<Sender | undefined>();
/** A page belongs to the archive that was open at its first request. */
const archives = new WeakMap<Sender, Archive>();
const openPages = new Set<Sender>();
let loadAnew: ((page: Sender) => void) | undefined;

/** `work` and all that follows from it counts as done for this page, or for nobody. */
export const doneFor = <T>(page: Sender | undefined, work: () => T): T => asking.run(page, work);

export function belongsTo(page: Sender, archive: Archive): void {
  if (archives.has(page)) return;
  archives.set(page, archive);
  openPages.add(page);
  page.onPageGone(() => openPages.delete(page));
}

/** The numbers of rows that such a page knows would mean other rows in this archive. */
export function refuseOthers(archive: Archive): void {
  const page = asking.getStore();
  if (page && archives.get(page) !== archive) throw new Error('库文件已更换，请再试一次');
}

export function onOutdatedPage(load: typeof loadAnew): void {
  loadAnew = load;
}

/** Every page that belongs to another archive loads anew. */
export function loadOthersAnew(archive: Archive): void {
  for (const page of openPages) if (archives.get(page) !== archive) loadAnew?.(page);
}
