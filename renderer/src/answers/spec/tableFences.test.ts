/*
 * Converts small tables with legacyChartToJson and checks the resulting chart fields. The tables
 * mix bars, commas, headers and missing cells, as the rows are read one by one.
 */
import { expect, test } from 'vitest';
import { isLegacyChartLang, legacyChartToJson } from './tableFences';

/**
 * Parsing the JSON again drops fields that were undefined, such as `notes` without any remark.
 */
const adapt = (lang: string, body: string) => {
  const json = legacyChartToJson(lang, body);
  return json === undefined ? undefined : JSON.parse(json);
};

test('合盘: a table with a header and three rows becomes a radar chart', () => {
  const table =
    '| 维度 | 评分 | 说明 |\n|---|---|---|\n| 性情 | 60分 | 一动一静 |\n| 钱财 | 80 |\n家庭，90';
  // The total is 230 / 3, rounded to 77. The last row has no bars, so its comma separates the
  // cells.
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
  // If no score is above 5, the scale ends at 5 instead of 100.
  expect(adapt('hepan-radar', '甲,3\n乙,4\n丙,5').max).toBe(5);
  // The header has no number and doesn't count, which leaves two rows of the three needed.
  expect(adapt('hepan-radar', '维度,评分\n甲,3\n乙,4')).toBeUndefined();
});

test('a comma between the marks of a table belongs to the text, and 82/100 is 82', () => {
  const table = [
    '| 维度 | 评分（0-100） | 说明 |',
    '| 性情，脾气 | 82/100 | 一动一静，互补 |',
    '| 钱财, 家业 | **7.5 / 10** | 同心，宜合伙 |',
    '家庭，90分/100分，和睦',
  ];
  expect(adapt('hepan-radar', table.join('\n'))).toMatchObject({
    axes: ['性情，脾气', '钱财, 家业', '家庭'],
    series: [{ values: [82, 7.5, 90] }],
    notes: { '性情，脾气': '一动一静，互补', '钱财, 家业': '同心，宜合伙', 家庭: '和睦' },
  });
});

test('大限: of several highest decades, the first one is the peak', () => {
  const spec = adapt(
    'life-trend',
    '大限,年岁,评分,说明\n甲子,5-14,60,求学\n乙丑,,88.5,大成\n丙寅,25-34,88.5,',
  );
  // The second row has no years, so its label is the name alone.
  expect(spec).toMatchObject({
    xAxis: ['甲子 5-14', '乙丑', '丙寅 25-34'],
    series: [{ values: [60, 88.5, 88.5] }],
    summary: '走势高峰：乙丑 88.5 分（大成）',
  });
  expect(adapt('life-trend', '甲子,5-14,60')).toBeUndefined();
  expect(isLegacyChartLang('chart')).toBe(false);
});
