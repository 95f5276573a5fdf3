import { PAGE_KEYS, type PageKey } from '../app/pageKeys';
import { hungPage, moveStoredPage, storedPage } from '../app/session';
import { readLocal, writeLocal } from '../lib/localCopy';

const FAILED_KEY = 'vdl.failedPages';

const failedPages = () => (readLocal(FAILED_KEY) ?? '').split(',').filter(Boolean);

/** Remembers that the open page failed to render. Returns true if it had failed before. */
export function notePageFailure(): boolean {
  const page = storedPage();
  const failed = failedPages();
  if (!page || failed.includes(page)) return page !== undefined;
  writeLocal(FAILED_KEY, [...failed, page].join(','));
  return false;
}

/**
 * If the stored page has failed or hung before, replaces it with one that has not and keeps all tabs.
 * Returns false if the page stays the same.
 */
export function leaveFailedPage(pages: readonly PageKey[] = PAGE_KEYS): boolean {
  const failed = [...failedPages(), hungPage()];
  if (!failed.includes(storedPage() ?? '')) return false;
  const other = pages.find((key) => !failed.includes(key));
  if (other) moveStoredPage(other);
  return other !== undefined;
}

export function forgetPageFailures(): void {
  writeLocal(FAILED_KEY, null);
}
