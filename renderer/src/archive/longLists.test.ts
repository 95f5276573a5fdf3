/*
 * Checks when the kept list of persons is read again, using a fake bridge whose revision goes up
 * with every change. The steps build on each other, since the kept rows live in the module.
 */
import { expect, test, vi } from 'vitest';
import { fakePage } from '../lib/fakePage';
import { allPersons, forgetLists } from './longLists';

test('persons are read again after every change, and only then', async () => {
  let revision = 1;
  let stored = ['甲'];
  const listPersons = vi.fn(() => Promise.resolve(stored.map((name) => ({ name }))));
  fakePage({
    'db.revisionOf': () => Promise.resolve(String(revision)),
    'db.listPersons': listPersons,
  });
  const change = (names: string[]) => {
    stored = names;
    revision++;
  };
  const names = async () => (await allPersons()).map(({ name }) => name).join('');

  listPersons.mockRejectedValueOnce(new Error('磁盘错误'));
  await expect(names()).rejects.toThrow('磁盘错误');
  expect(await names()).toBe('甲');
  expect(await names()).toBe('甲');
  // The failed read kept nothing, so the second call read again; the third was served from memory.
  expect(listPersons).toHaveBeenCalledTimes(2);

  // Changed after the revision was asked for, before and after the rows were read.
  listPersons.mockImplementationOnce(() => {
    // The revision was asked for as 2, and these changes raise it to 4. The rows are kept under 2,
    // so the next call reads again.
    change(['甲', '乙']);
    const rows = stored.map((name) => ({ name }));
    change(['甲', '丙']);
    return Promise.resolve(rows);
  });
  change([]);
  expect(await names()).toBe('甲乙');
  expect(await names()).toBe('甲丙');
  expect(listPersons).toHaveBeenCalledTimes(4);

  // The revision is unchanged here, so only forgetting can cause the fifth read.
  forgetLists();
  await names();
  expect(listPersons).toHaveBeenCalledTimes(5);
  const rows = await allPersons();
  expect(() => Object.assign(rows[0]!, { name: '丁' })).toThrow(TypeError);
  expect(() => (rows as unknown[]).reverse()).toThrow(TypeError);
});
