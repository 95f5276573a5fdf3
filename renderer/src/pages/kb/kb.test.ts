import type { PackRow } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { entryFinder, toPackEntry } from './packEntry';
import { EMPTY_SHELF, fmtSize, listed, type Shelf, shownPack } from './shelf';

test('reads entries of packs that name their fields differently', () => {
  const older = { key: 'k', source: '书', stars: ['天机'], tags: '甲,乙', section: null };
  expect(toPackEntry(older as never, 5)).toMatchObject({
    key: 'k',
    bookTitle: '书',
    starNames: ['天机'],
    tags: ['甲,乙'],
    section: '',
  });
  expect([toPackEntry({ id: 0 } as never, 5).key, toPackEntry({}, 5).key]).toEqual(['0', '5']);
});

test('entries are found by heading, texts and tags, in any case', () => {
  const entries = [
    { section: 'Abc' },
    { originalText: '古书' },
    { tags: ['今'] },
    { bookTitle: 'abc' },
  ];
  const find = entryFinder(entries.map(toPackEntry));
  const placesOf = (search: string) => find(search).map(({ key }) => key);
  expect(['  aBC ', '古書', '今', ' '].map(placesOf)).toEqual([
    ['0'],
    ['1'],
    ['2'],
    ['0', '1', '2', '3'],
  ]);
});

test.each([
  [undefined, '—'],
  [0, '1 KB'],
  [1_048_575, '1024 KB'],
  [1_572_864, '1.5 MB'],
])('%s bytes are %s', (bytes, text) => expect(fmtSize(bytes)).toBe(text));

const row = (id: string, part: Partial<PackRow>): PackRow => ({
  id,
  fileName: '',
  version: '1',
  size: 1,
  md5: '',
  status: 'available',
  ...part,
});
const offered = (...ids: string[]) => ids.map((assetId) => ({ assetId, name: `《${assetId}》` }));

test('lists books and entry packs in their own tabs, with and without a catalogue', () => {
  const rows = [
    row('both', { book: 3, entries: 9 }),
    row('entries', { entries: 9, status: 'installed' }),
    row('text', { book: 3, name: 'text', status: 'update' }),
  ];
  const shelf: Shelf = { ...EMPTY_SHELF, rows };
  const idsOf = (of: Shelf, opened?: string) =>
    (['books', 'entries'] as const).map((tab) => listed(of, tab, opened).map(({ id }) => id));
  expect(idsOf(shelf)).toEqual([['both', 'text'], ['entries']]);
  expect(idsOf(shelf, 'text')).toEqual([
    ['both', 'text'],
    ['entries', 'text'],
  ]);

  const known = { ...shelf, offered: { books: offered('text', 'soon'), entries: offered('both') } };
  expect(idsOf(known, 'gone')).toEqual([
    ['text', 'soon'],
    ['both', 'entries', 'gone'],
  ]);
  expect(listed(known, 'books').map(({ name }) => name)).toEqual(['《text》', '《soon》']);

  const books = listed(shelf, 'books');
  expect([shownPack(books, 'both'), shownPack(books, 'entries'), shownPack([], 'both')]).toEqual([
    'both',
    'text',
    undefined,
  ]);
});
