/*
 * Checks that bianYaoListOf can rebuild the changed lines of a chart stored without them.
 */
import { buildLiuYaoChart } from '@vondrel/liuyao';
import { expect, test } from 'vitest';
import { bianYaoListOf } from './bianYaoList';

test('derives the changed lines of an old chart, except for 纳音, 六神 and 旺衰', () => {
  const chart = buildLiuYaoChart({ askTime: '2024-02-10 10:30', method: 'TIME' });
  const { bianYaoList: cast, ...stored } = chart;
  const rebuilt = bianYaoListOf(stored as typeof chart);
  expect(rebuilt).toEqual(cast.map((yao) => ({ ...yao, naYin: '', liuShen: '', wangShuai: '' })));

  // The empty list forces the lookup by name, and a name that the table lacks must give no lines,
  // not an error.
  const unknown = { ...chart.bianGua!, name: '无此卦' };
  expect(bianYaoListOf({ ...chart, bianGua: unknown, bianYaoList: [] })).toEqual([]);
});
