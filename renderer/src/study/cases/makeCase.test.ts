import type { QimenCaseRow } from '@vondrel/bridge';
import { buildChartForSource, materializeQimenConfig } from '@vondrel/qimen';
import { expect, test } from 'vitest';
import { chartContext } from '../question/chartContext';
import { caseOfQimen } from './makeCase';

test('a saved board is sent as it was stored, but one with 置闰法 is cast again', () => {
  const askTime = '1988-07-01 10:00';
  const factsOf = (juMethod: string) => {
    const config = materializeQimenConfig({ 'qimen.juMethod': juMethod });
    const chart = buildChartForSource({ askTime, config })!;
    const ju = { ...chart.ju, label: '阴遁七局 上元' };
    const chartJson = JSON.stringify({ ...chart, ju, configSnapshot: config });
    return caseOfQimen({ askTime, chartJson } as QimenCaseRow, {}).qimenText;
  };
  expect(factsOf('chaibu')).toContain('局：阴遁七局 上元');
  expect(factsOf('zhirun')).toMatch(/局：阴遁三局 中元[^]*此案例原存为「阴遁七局 上元」。/);
});

test('a board that is sent with a question is said to be of a time, not of a man', () => {
  const askTime = '1988-07-01 10:00';
  const chart = buildChartForSource({ askTime, config: materializeQimenConfig({}) });
  const row = { title: '我的婚事', askTime, chartJson: JSON.stringify(chart) } as QimenCaseRow;
  const { fateCode } = chartContext([caseOfQimen(row, {})]);
  expect(fateCode).toBe('我的婚事（1988-07-01 10:00）奇门盘例');
});
