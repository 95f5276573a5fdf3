import { buildLiuYaoChart } from '@vondrel/liuyao';
import { expect, test } from 'vitest';
import { bianYaoListOf } from './bianYaoList';

test('a chart stored without its changed lines gets them back, but for what only the cast knows', () => {
  const chart = buildLiuYaoChart({ askTime: '2024-02-10 10:30', method: 'TIME' });
  const { bianYaoList: cast, ...stored } = chart;
  const rebuilt = bianYaoListOf(stored as typeof chart);
  expect(rebuilt).toEqual(cast.map((yao) => ({ ...yao, naYin: '', liuShen: '', wangShuai: '' })));

  const unknown = { ...chart.bianGua!, name: '无此卦' };
  expect(bianYaoListOf({ ...chart, bianGua: unknown, bianYaoList: [] })).toEqual([]);
});
