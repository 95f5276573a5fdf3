import { expect, test } from 'vitest';
import { isLegacyChartLang, legacyChartToJson } from './tableFences';

const adapt = (lang: string, body: string) => {
  const json = legacyChartToJson(lang, body);
  return json === undefined ? undefined : JSON.parse(json);
};

test('合盘: a table with a header and three rows becomes a radar chart', () => {
  const table =
    '| 维度 | 评分 | 说明 |\n|---|---|---|\n| 性情 | 60分 | 一动一静 |\n| 钱财 | 80 |\n家庭，90';
  expect(adapt('Hepan_Radar', table)).toEqual({
    type: 'radar',
    title: '合盘匹配度',
    legend: false,
    axes: ['性情', '钱财', '家庭'],
    series: [{ name: '匹配度', values: [60, 80, 90] }],
    max: 100,
    summary: { total: 77, best: '家庭', worst: '性情' },
    notes: { 性情: '一动一静' },
  });
  expect(adapt('hepan-radar', '甲,3\n乙,4\n丙,5').max).toBe(5);
  expect(adapt('hepan-radar', '维度,评分\n甲,3\n乙,4')).toBeUndefined();
});

test('大限: of several highest decades, the first one is the peak', () => {
  const spec = adapt(
    'life-trend',
    '大限,年岁,评分,说明\n甲子,5-14,60,求学\n乙丑,,88.5,大成\n丙寅,25-34,88.5,',
  );
  expect(spec).toMatchObject({
    xAxis: ['甲子 5-14', '乙丑', '丙寅 25-34'],
    series: [{ values: [60, 88.5, 88.5] }],
    summary: '走势高峰：乙丑 88.5 分（大成）',
  });
  expect(adapt('life-trend', '甲子,5-14,60')).toBeUndefined();
  expect(isLegacyChartLang('chart')).toBe(false);
});
