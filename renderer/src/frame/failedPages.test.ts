/*
 * Checks how failed and hung pages are remembered and how the stored session is moved away from
 * them. Each test starts with `chart` as the stored page, then reads the session back from storage
 * to see which page would open.
 */
import { beforeEach, expect, test } from 'vitest';
import { fakePage } from '../lib/fakePage';
import { keepText, keptText } from '../lib/kept';
import { noteOpening, SESSION_KEY } from '../app/session';
import { forgetPageFailures, leaveFailedPage, notePageFailure } from './failedPages';

const PAGES = ['home', 'chart', 'library'] as const;
const tabs = [{ id: 't1' }];

const session = () => JSON.parse(keptText(SESSION_KEY)!) as { page: string };

beforeEach(() => {
  fakePage();
  keepText(SESSION_KEY, JSON.stringify({ page: 'chart', tabs }));
});

test('if a page fails twice, another one is opened, with all tabs kept', () => {
  // The first call adds `chart` to the list; the second finds it there and returns true.
  expect(notePageFailure()).toBe(false);
  expect(notePageFailure()).toBe(true);
  expect(leaveFailedPage(PAGES)).toBe(true);
  // `home` is the first entry of `PAGES` that has not failed.
  expect(session()).toEqual({ page: 'home', tabs });
});

test('the application does not start with the page that failed last', () => {
  expect(leaveFailedPage(PAGES)).toBe(false);
  notePageFailure();
  leaveFailedPage(PAGES);
  expect(session().page).toBe('home');
});

test('the application does not start with a page that hung when it was opened', () => {
  noteOpening('chart');
  expect(leaveFailedPage(PAGES)).toBe(true);
  expect(session()).toEqual({ page: 'home', tabs });
  // The session was just moved to `home`, so `chart` is put back. Otherwise the last check would
  // pass without showing that the mark is gone.
  keepText(SESSION_KEY, JSON.stringify({ page: 'chart', tabs }));
  noteOpening(null);
  expect(leaveFailedPage(PAGES)).toBe(false);
});

test('a page that rendered well is no longer treated as failed', () => {
  notePageFailure();
  forgetPageFailures();
  expect(leaveFailedPage(PAGES)).toBe(false);
  // The list was emptied, so this counts as a first failure again.
  expect(notePageFailure()).toBe(false);
});

test('if every page has failed, the window stays on the last one', () => {
  // After three rounds the list holds every page, so no other one is found and the session is left
  // alone.
  for (const key of PAGES) {
    keepText(SESSION_KEY, JSON.stringify({ page: key, tabs }));
    notePageFailure();
  }
  expect(leaveFailedPage(PAGES)).toBe(false);
  expect(session().page).toBe('library');
});
