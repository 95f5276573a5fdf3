/*
 * Checks that the generated content matches its sources and the catalogue, and that packs are
 * published in the right byte format.
 */
import { expect, it } from 'vitest';
import { makeContent } from '../scripts/make-content.mjs';
import { packContainer } from './container';
import { CATALOGUE, packContentOf, packFileOf, skillFilesOf } from './index';
import made from './made.json';

it('has a made.json that is up to date with the texts', async () => {
  expect(made, 'run: node service/scripts/make-content.mjs').toEqual(await makeContent());
});

it('has the content of every product in the catalogue, under an id that can name a folder', () => {
  for (const { assetId, assetType, version } of CATALOGUE) {
    expect(assetId).toMatch(/^\w+$/);
    const isThere = assetType === 'SKILL' ? skillFilesOf(assetId) : packContentOf(assetId);
    // An empty version marks a product without content yet, so content must exist exactly when the
    // version is set.
    expect(!!isThere, assetId).toBe(version !== '');
  }
  const { packs, skills } = made;
  const ids = CATALOGUE.map(({ assetId }) => assetId);
  // The reverse check: content whose id is not in the catalogue fails.
  expect(ids).toEqual(expect.arrayContaining([...Object.keys(packs), ...Object.keys(skills)]));
});

it('writes content and pictures into a container in the documented format', () => {
  // With latin1 each escape such as `\xe5` becomes one byte; UTF-8 would make two of it.
  const hex = (...parts: string[]): string => Buffer.from(parts.join(''), 'latin1').toString('hex');
  expect(packContainer('{}', {}).toString('hex')).toBe(
    hex('VDKP\x01', '\x02\0\0\0', '{}', '\0\0\0\0'),
  );
  // 图 takes three bytes.
  expect(packContainer('{}', { 图: 'ab' }).toString('hex')).toBe(
    hex('VDKP\x01', '\x02\0\0\0{}', '\x01\0\0\0', '\x03\0\0\0\xe5\x9b\xbe', '\x02\0\0\0ab'),
  );
});

it('publishes a book with drawings as a container, others as JSON', () => {
  const start = (id: string): string => packFileOf(packContentOf(id)!).toString('utf8', 0, 4);
  // `name` comes first in the JSON, hence `{"na`.
  expect([start('jiugong_tushuo'), start('zhouyi')]).toEqual(['VDKP', '{"na']);
});
