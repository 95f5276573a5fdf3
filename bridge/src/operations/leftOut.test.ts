import { expect, test } from 'vitest';
import { community } from './community';
import { pay } from './pay';

test('the service may leave out tips, and each part of a page of the catalogue', () => {
  expect(community.tipsByResponse.reply(null)).toEqual([]);
  expect(community.tipsByConsult.reply(null)).toEqual([]);
  expect(pay.assetProductsPage.reply({})).toEqual({
    list: [],
    total: 0,
    typeTotal: 0,
    pageSize: 12,
    categories: [],
  });
});
