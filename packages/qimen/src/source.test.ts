/*
 * Tests the path from a moment and a stored configuration to a finished board, an error sentence
 * or a bureau label. Bad moments and unsupported rules must end in text for the user and not in an
 * exception. Other tests fix the exact keys of a board and their order, and show that the
 * computer's time zone has no influence. Warnings are silenced, since the failing cases log them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { buildQimenChart } from './chart';
import { cast, HOURS } from './chart.fixture';
import type { StoredConfig } from './config';
import { materializeQimenConfig } from './settings';
import { buildChartForSource, buildChartResultForSource, juLabelForSource } from './source';
import type { QimenInput } from './types';

const zone = process.env['TZ'];
beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => {
  process.env['TZ'] = zone;
});

const config = materializeQimenConfig({});

test.each<[what: string, askTime: string, StoredConfig, error: string]>([
  [
    'a day that does not exist',
    '2024-02-30 10:00',
    config,
    '排盘失败：起局时刻「2024-02-30 10:00」无法识别（请检查日期与时间）',
  ],
  [
    'a day that the reform of 1582 skipped',
    '1582-10-10 10:00',
    config,
    '排盘失败：起局时刻「1582-10-10 10:00」无法识别（请检查日期与时间）',
  ],
  ['another family', HOURS.丙寅, { ...config, jia: 'RI' }, '暂不支持「RI」：目前只有时家奇门'],
  [
    'another plate',
    HOURS.丙寅,
    { ...config, dish: 'FEIZHUAN_MIX' },
    '暂不支持盘型「FEIZHUAN_MIX」：目前只有转盘与飞盘',
  ],
])('%s gives a readable error', (_, askTime, rules, error) => {
  const source = { askTime, config: rules };
  expect(buildChartResultForSource(source)).toEqual({ chart: null, error });
  // Both wrappers drop the error text: the board becomes null and the label falls back to 未知局.
  expect([buildChartForSource(source), juLabelForSource(source)]).toEqual([null, '未知局']);
});

test('an invalid moment is reported before other faults', () => {
  // All three fields are faulty here, yet the message must name the moment. The second check has a
  // valid hour, so the fault in `yinPan` comes to light.
  const input = { askTime: new Date(Number.NaN), jia: 'RI', yinPan: true };
  expect(() => buildQimenChart(input)).toThrow('起局时刻');
  expect(() => cast(HOURS.丙寅, { yinPan: true })).toThrow('阴盘排法');
});

test('a configuration that lacks fields is read with the defaults', () => {
  // Covers a null, a text in place of a list, and a number in place of JSON text, with the other
  // fields absent. The palaces must equal those of the full default configuration.
  const stored = { maStars: null, kongWang: 'day', wangShuaiJson: 5 } as unknown as StoredConfig;
  const { chart } = buildChartResultForSource({ askTime: HOURS.丙寅, config: stored });
  expect(chart?.palaces).toEqual(buildChartForSource({ askTime: HOURS.丙寅, config })?.palaces);
});

// These keys are saved with every case.
test('rules that were not given have no key in the board', () => {
  // Joining the keys into one text makes the check cover their order as well as their presence.
  const keys = (rules: Partial<QimenInput>) =>
    Object.keys(cast(HOURS.丙寅, rules).applied).join(' ');
  expect(keys({})).toBe(
    'juMethod anGanMethod godStyle palaceHintFullName centerGong tianQin wangShuai ruMuMode',
  );
  // The 9 for `runDays` equals the default of the settings but still gets a key, because what
  // counts is that it was given.
  expect(keys({ runDays: 9, runAnchor: 'ANY_JIEQI', shenShaPreset: 'auto' })).toBe(
    'juMethod runDays runAnchor anGanMethod godStyle shenShaPreset palaceHintFullName centerGong tianQin wangShuai ruMuMode',
  );
  const chart = cast(HOURS.丙寅);
  expect(Object.keys(chart.timeInfo).join(' ')).toBe(
    'solar lunar yearGanZhi monthGanZhi dayGanZhi hourGanZhi jieQi jieQiTime daysFromJieQi',
  );
  // The board must survive saving as JSON. A Date or a NaN in it would come back as something else
  // and fail here.
  expect(JSON.parse(JSON.stringify(chart))).toEqual(chart);
  expect(Object.keys(chart.palaces[0] ?? {}).join(' ')).toBe(
    'gong gua direction element zhi shen xing men tianGan diGan jiGong anGan anZhi isZhiFu isZhiShi kongWang kongSources maXing jiXiong changSheng menGongSiXiang jiXing ruMu patterns',
  );
});

test('summer time changes no board', () => {
  const build = (tz: string) => {
    process.env['TZ'] = tz;
    // New York moved its clocks on 10 March 2024, between 惊蛰 and these moments.
    return ['2024-03-10 23:30', '2024-03-15 00:10', '2024-07-01 12:00'].map((askTime) =>
      JSON.stringify(buildChartForSource({ askTime, config: { ...config, juMethod: 'MAOSHAN' } })),
    );
  };
  const beijing = build('Asia/Shanghai');
  // Proves that the zone really changed, or the comparison below would mean nothing: -480 minutes
  // is UTC+8, and 240 is UTC-4, New York's summer time.
  expect(new Date(2024, 6, 1).getTimezoneOffset()).toBe(-480);
  expect(build('America/New_York')).toEqual(beijing);
  expect(new Date(2024, 6, 1).getTimezoneOffset()).toBe(240);
});
