/*
 * Checks how the brightness table is loaded, filled, read and reset, against an array that stands
 * in for the database behind `desk`. Each test starts with an empty table and a fresh stub.
 */
import type { MiaoWangInput, MiaoWangRow } from '@vondrel/bridge';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { mapToRow, reloadMiaoWang, resetMiaoWang, rowsToMap, statusFor } from './miaowang';
import { STAR_CATALOG } from './starCatalog';

/**
 * Fills the column of 午; `mapToRow` leaves the other eleven empty.
 */
const stored = (starCode: string, wu: string): MiaoWangRow =>
  ({ id: 1, ...mapToRow(starCode, { WU: wu }) }) as MiaoWangRow;

let table: MiaoWangInput[];

beforeEach(() => {
  table = [];
  vi.stubGlobal('desk', {
    db: {
      // Returns a copy, so rows pushed later do not show up in a result that was already read.
      getMiaoWangTable: async () => [...table],
      upsertMiaoWangRows: async (rows: MiaoWangInput[]) => {
        table.push(...rows);
      },
    },
  });
});
afterEach(() => vi.unstubAllGlobals());

describe('loading', () => {
  test('an empty table is filled once, with the engine’s values', async () => {
    // The second call comes before the first has finished and gets the same promise.
    const [first, second] = await Promise.all([reloadMiaoWang(), reloadMiaoWang()]);
    expect(table.map((row) => row.starCode)).toEqual(STAR_CATALOG.map((star) => star.code));
    // The stub appends without replacing, so filling the table twice would give 136 rows.
    expect(table).toHaveLength(68);
    expect(second).toEqual(first);
    // 紫微 is 闲 in 子 and 庙 in 午; 天刑 has no brightness anywhere.
    expect(statusFor(first, 'S_ZI_WEI', '子')).toBe('闲');
    expect(statusFor(first, 'S_ZI_WEI', '午')).toBe('庙');
    // If the star were missing, the set would be empty and differ from one that holds the empty
    // text.
    expect(new Set(Object.values(first['S_TIAN_XING'] ?? {}))).toEqual(new Set(['']));
  });

  test('a failed load is not shared with the next one', async () => {
    vi.stubGlobal('desk', { db: { getMiaoWangTable: () => Promise.reject(new Error('busy')) } });
    // The rejection also clears the shared promise, so the next call reads the table again.
    await expect(reloadMiaoWang()).rejects.toThrow('busy');
    vi.stubGlobal('desk', { db: { getMiaoWangTable: async () => [stored('S_ZI_WEI', '旺')] } });
    expect(statusFor(await reloadMiaoWang(), 'S_ZI_WEI', '午')).toBe('旺');
  });
});

test.each<[string, MiaoWangRow[], string | null]>([
  ['a code without its prefix', [stored('ZI_WEI', '平')], '平'],
  [
    'the prefixed row wins when it comes last',
    [stored('ZI_WEI', '平'), stored('S_ZI_WEI', '陷')],
    '陷',
  ],
  ['and when it comes first', [stored('S_ZI_WEI', '陷'), stored('ZI_WEI', '平')], '陷'],
  ['an empty entry stays an entry', [stored('S_ZI_WEI', '')], ''],
  ['a row without a code is no star', [{ ...stored('', '平'), starCode: null as never }], null],
])('%s', (_, rows, expected) => {
  // The empty text means stored without brightness, null means that there is no entry.
  expect(statusFor(rowsToMap(rows), 'S_ZI_WEI', '午')).toBe(expected);
});

test('a name that is no branch has no brightness', () => {
  // `WU` is the code of 午, while `statusFor` expects the name.
  expect(statusFor(rowsToMap([stored('S_ZI_WEI', '平')]), 'S_ZI_WEI', 'WU')).toBeNull();
});

test('a reset stores the engine’s values', async () => {
  await resetMiaoWang();
  // 擎羊 is 得 in 寅 and 利 in 巳.
  expect(table).toContainEqual(
    expect.objectContaining({ starCode: 'S_QING_YANG', yin: '得', si: '利' }),
  );
});
