/*
 * Checks the object that pages call, using a port that records messages instead of delivering
 * them. A call passes through the shape of its operation, if it has one, and reaches the port as a
 * name and a list of arguments.
 */
import { expect, test } from 'vitest';
import { createDesk } from './desk';
import type { Port } from './desk';

function openDesk() {
  const sent: [name: string, args: unknown[]][] = [];
  const port: Port = {
    platform: 'linux',
    versions: { shell: '1', engine: '2', runtime: '3' },
    // `void` discards the new length that `push` returns, so each request resolves to undefined.
    request: async (name, args) => void sent.push([name, args]),
    send: (name, args) => void sent.push([name, args]),
    on: () => () => {},
  };
  return { desk: createDesk(port), sent };
}

test('arguments are sent under the name of the operation, in the form that its handler expects', async () => {
  const { desk, sent } = openDesk();
  await desk.caseCategory.bulkSet('qimen', ['qm_1', 'qm_2'], '事业');
  await desk.capture.copyImage('data:image/png;base64,AA');
  await desk.chatHistory.list(null, 'study');
  await desk.liuyao.listCases(undefined, '');
  desk.log.write('warn', { toString: () => '一行' });
  // The shape of `bulkSet` moves the group from first to last place, and that of `log.write` turns
  // the object into text. `toEqual` treats a property that is undefined like a missing one, so
  // `website` may be either.
  expect(sent).toEqual([
    ['caseCategory.bulkSet', [['qm_1', 'qm_2'], '事业', 'qimen']],
    ['capture.copyImage', [{ dataUrl: 'data:image/png;base64,AA', website: undefined }]],
    ['chatHistory.list', [null, 'study']],
    ['liuyao.listCases', [undefined, '']],
    ['log.write', ['warn', '一行']],
  ]);
});

test('the page makes the address of a picture without a request', () => {
  const { desk, sent } = openDesk();
  expect(desk.pack.assetUrl('p 1', '/img//a b.png')).toBe('vdkb://pack/p%201/img/a%20b.png');
  expect(sent).toEqual([]);
});
