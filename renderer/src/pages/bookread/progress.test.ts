import { expect, test, vi } from 'vitest';
import { fakePage } from '../../lib/fakePage';
import { placeOfChapter, readProgress, writeProgress } from './progress';

const KEY = 'vdl.bookprogress.v1';

test('each book keeps its last position; an unreadable record is ignored and then replaced', () => {
  const { stored } = fakePage();
  vi.setSystemTime(1000);
  for (const spoiled of ['{"zhouyi"', 'null', '[1]', '"text"', '{"zhouyi":{"ch":"3"}}']) {
    stored.set(KEY, spoiled);
    expect(readProgress('zhouyi')).toBeUndefined();
    writeProgress('zhouyi', { ch: 29 }, 0.5, { i: 12, off: -7 });
    expect(readProgress('zhouyi')).toEqual({ ch: 29, r: 0.5, t: 1000, a: { i: 12, off: -7 } });
  }
  writeProgress('other', { ch: 0 }, 0);
  expect(JSON.parse(stored.get(KEY)!)).toEqual({
    zhouyi: { ch: 29, r: 0.5, t: 1000, a: { i: 12, off: -7 } },
    other: { ch: 0, r: 0, t: 1000 },
  });
});

test.each([
  ['moved by an update', { ch: 1, title: '乾' }, 3],
  ['the nearest of several', { ch: 4, title: '附录' }, 5],
  ['taken away', { ch: 2, title: '坤' }, 2],
  ['stored without a title', { ch: 2 }, 2],
])('a chapter is found again by its title: %s', (_, place, found) => {
  const chapters = ['附录', '校订说明', undefined, '乾', '蒙', '附录'].map((title) => ({ title }));
  expect(placeOfChapter(chapters, place)).toBe(found);
});
