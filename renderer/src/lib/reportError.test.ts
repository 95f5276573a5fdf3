import { beforeEach, expect, test } from 'vitest';
import { fakePage } from './fakePage';
import { fmtArg } from '@vondrel/bridge';
import { reportError } from './reportError';

let page: ReturnType<typeof fakePage>;
beforeEach(() => {
  page = fakePage();
});

test('a report contains the scope, the error and the extra fields', () => {
  const error = new Error('坏了');
  error.stack = ['Error: 坏了', 'at a', 'at b', 'at c', 'at d'].join('\n');
  reportError('x', error, { chatId: '', system: 'ziwei', count: 0 });
  reportError('y', 'plain');
  expect(page.sent).toEqual([
    ['log.write', 'error', '[x] 坏了\nError: 坏了\nat a\nat b\nat c | system=ziwei count=0'],
    ['log.write', 'error', '[y] plain'],
  ]);
});

test('a report never throws', () => {
  fakePage({
    'log.write': () => {
      throw new Error('gone');
    },
  });
  expect(() => reportError('x', null)).not.toThrow();
});

test('console arguments become text of a bounded length', () => {
  const json = JSON.stringify({ a: 'x'.repeat(793) });
  expect(json).toHaveLength(801);
  expect(fmtArg({ a: 'x'.repeat(793) })).toBe(`${json.slice(0, 800)}…`);
  const loop: Record<string, unknown> = {};
  loop['self'] = loop;
  expect([fmtArg(loop), fmtArg(null), fmtArg(1)]).toEqual(['[object Object]', 'null', '1']);
});
