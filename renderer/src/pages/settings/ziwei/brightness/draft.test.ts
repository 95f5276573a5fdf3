/*
 * Checks when a stored brightness draft is offered again, which stored texts are ignored, and how
 * a draft is compared with the saved table.
 */
import { expect, test } from 'vitest';
import { fakePage } from '../../../../lib/fakePage';
import {
  initMiaoWangDraft,
  isMiaoWangDraftDirty,
  miaoWangSignature,
  writeMiaoWangDraft,
} from './draft';

const TABLE = { S_ZI_WEI: { ZI: '平', WU: '庙' }, S_TIAN_JI: { ZI: '庙' } };
/**
 * Differs from TABLE in one cell, S_ZI_WEI at ZI, so a recovered draft can be told from the table.
 */
const DRAFT = { ...TABLE, S_ZI_WEI: { ZI: '陷', WU: '庙' } };
const DAY = 24 * 3_600_000;

test.each([
  [
    'the same table, in another order',
    { S_TIAN_JI: TABLE.S_TIAN_JI, S_ZI_WEI: { WU: '庙', ZI: '平' } },
    14 * DAY,
    true,
  ],
  ['a table that has changed', DRAFT, 0, false],
  ['after more than two weeks', TABLE, 14 * DAY + 1000, false],
])('restores a draft for %s: %j', (_, committed, age, recovered) => {
  fakePage();
  // Read before the write, so `savedAt` is this moment or slightly later and an age of 14 * DAY
  // still counts as recent. The extra 1000 ms in the last row outweighs that gap.
  const now = Date.now();
  writeMiaoWangDraft(miaoWangSignature(TABLE), DRAFT);
  expect(initMiaoWangDraft(committed, now + age)).toEqual({
    draft: recovered ? DRAFT : committed,
    recovered,
  });
});

test.each(['{', 'null', '{"v":2}', '{"v":1,"baseSig":"x","draft":{"S_ZI_WEI":{"ZI":1}}}'])(
  'ignores a stored text that is no draft: %s',
  (text) => {
    fakePage().stored.set('vdl.miaoWangDraft', text);
    expect(initMiaoWangDraft(TABLE)).toEqual({ draft: TABLE, recovered: false });
  },
);

test('a star without a row has the engine’s brightness, an empty cell has none', () => {
  // 紫微 is 庙 in 午 by the engine.
  expect(isMiaoWangDraftDirty({}, { S_ZI_WEI: { WU: '庙' } })).toBe(false);
  expect(isMiaoWangDraftDirty({}, { S_ZI_WEI: { WU: '' } })).toBe(true);
});
