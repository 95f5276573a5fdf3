/*
 * Checks how stored settings texts become a configuration and what is derived from one: a
 * comparison, the engine's input, the chips and the labels of single values. Several tests take
 * the materialized defaults as a baseline and change a few fields, so a changed default can fail
 * more than one of them.
 */
import { expect, test, vi } from 'vitest';
import { configToInput, qimenConfigChips, sameQimenConfig, type StoredConfig } from './config';
import { materializeQimenConfig } from './settings';
import { canonicalJuSettingValue, canonicalPalaceTabValue, dishLabel } from './settingValues';
import { defaultWangShuaiConfig } from './wangShuai';

/**
 * Key order counts, because the first test compares JSON texts, where `toEqual` would ignore the
 * order. `maStars` holds the tokens of the settings, so `tian` becomes `month` only in
 * `configToInput`.
 */
const DEFAULT = {
  jia: 'SHI',
  dish: 'ZHUANPAN',
  juMethod: 'CHAIBU',
  runDays: 9,
  runAnchor: 'MANGZHONG_DAXUE',
  ziShi: 'nextDay',
  anGanMethod: 'MEN_DI_PAN',
  godStyle: 'yin_yang_split',
  tianQin: 'with_rui',
  centerGong: 'kun2',
  maStars: ['tian'],
  kongWang: ['day', 'hour'],
  showAnZhi: false,
  showChangSheng: false,
  changShengMode: 'gan',
  changShengEarthAs: 'fire',
  showPatterns: true,
  palaceHintFullName: true,
  wangShuaiJson: '',
  ruMuMode: 'both',
  feiPan: {
    tianGanForward: false,
    shenForward: false,
    xingForward: false,
    menForward: false,
    centerMenIn: true,
  },
};

test('without settings a configuration holds the defaults, in the stored order', () => {
  expect(JSON.stringify(materializeQimenConfig(undefined))).toBe(JSON.stringify(DEFAULT));
});

// The third entry lists just the fields that leave the default; `{}` means that the text changes
// nothing. Tolerance differs by key: ` FUTOU ` is trimmed and matched in any case, while
// `CurrentDay` and `TRUE` are not recognized. `constructor` must not be found as an inherited
// property of a lookup table. In a list, unknown tokens are dropped, and the default returns only
// if none is left.
test.each<[key: string, stored: string, differs: object]>([
  ['juMethod', 'futou', { juMethod: 'HUANJU' }],
  ['juMethod', ' FUTOU ', { juMethod: 'HUANJU' }],
  ['juMethod', '換局', { juMethod: 'HUANJU' }],
  ['juMethod', 'ZhiRun', { juMethod: 'ZHIRUN' }],
  ['juMethod', 'constructor', {}],
  ['defaultMode', 'rijia', {}],
  ['defaultDish', 'hunhe', {}],
  ['defaultDish', '飞盘', { dish: 'FEIPAN' }],
  ['runAnchor', 'anyJieqi', { runAnchor: 'ANY_JIEQI' }],
  ['runDays', ' 11 ', { runDays: 11 }],
  ['runDays', 'abc', {}],
  ['anGanMethod', 'feigong', { anGanMethod: 'FEI_GONG' }],
  ['anGanMethod', 'none', { anGanMethod: 'NONE' }],
  ['zhuanpan.centerGong', 'none', { centerGong: 'none' }],
  ['zhuanpan.godStyle', '恒白虎玄武', { godStyle: 'baihu_xuanwu' }],
  ['zishi', 'CurrentDay', {}],
  ['zishi', 'currentDay', { ziShi: 'currentDay' }],
  ['maStars', 'day, yi,foo', { maStars: ['day', 'yi'] }],
  ['maStars', 'foo', {}],
  ['showAnZhi', 'TRUE', {}],
  ['showAnZhi', 'true', { showAnZhi: true }],
  ['ruMuMode', 'zhi', { ruMuMode: 'zhi' }],
])('qimen.%s stored as %j', (key, stored, differs) => {
  expect(materializeQimenConfig({ [`qimen.${key}`]: stored })).toEqual({ ...DEFAULT, ...differs });
});

// `showPatterns` is not among the display-only keys, so it counts. Lists are compared index by
// index, hence the swapped `kongWang` differs although it holds the same names.
test.each<[change: StoredConfig, same: boolean]>([
  [{ showAnZhi: true, showChangSheng: true, palaceHintFullName: false }, true],
  [{ showPatterns: false }, false],
  [{ kongWang: ['hour', 'day'] }, false],
  [{ wangShuaiJson: JSON.stringify(defaultWangShuaiConfig()) }, true],
  [{ wangShuaiJson: '{"preset":"month_wuxing"}' }, false],
  [{ feiPan: { ...DEFAULT.feiPan, menForward: true } }, false],
])('a tab that differs by %o gives the same board: %s', (change, same) => {
  const config = materializeQimenConfig({});
  expect(sameQimenConfig({ ...config, ...change }, config)).toBe(same);
});

test('a configuration that lacks a field counts as different', () => {
  // Taking `ruMuMode` out leaves one key fewer, and `sameValue` compares the number of keys first.
  // The removed value is the default `both`, so a missing field is not read as its default.
  const { ruMuMode, ...older } = materializeQimenConfig({});
  expect([ruMuMode, sameQimenConfig(older, { ...older, ruMuMode })]).toEqual(['both', false]);
});

test('horses are renamed for the engine, voids become switches', () => {
  const input = configToInput({ maStars: ['day', 'yi', 'day'], kongWang: ['year'] });
  // `yi` becomes `hour`; the second `day` falls away in a set that keeps the order of first
  // appearance.
  expect(input.maStars).toEqual(['day', 'hour']);
  expect(input.kongWang).toEqual({ day: false, hour: false, year: true, month: false });
});

test('chips name what differs from the default', () => {
  const config = materializeQimenConfig({});
  expect(qimenConfigChips(config)).toEqual([]);
  // `as const` keeps the literal types; widened to `string`, values such as `none` would not fit
  // `StoredConfig`.
  const other = {
    ...config,
    centerGong: 'none',
    godStyle: 'baihu_xuanwu',
    tianQin: 'qin_only',
    anGanMethod: 'FEI_GONG',
    juMethod: 'FUTOU',
  } as const;
  expect(qimenConfigChips(other)).toEqual([
    '中宫寄不寄',
    '恒白虎玄武',
    '只出天禽',
    '暗干飞宫',
    '取局换局',
  ]);
  // On a flying plate the first three chips are left out even though their fields still differ.
  expect(qimenConfigChips({ ...other, dish: 'FEIPAN' })).toEqual(['暗干飞宫', '取局换局']);
});

test.each([
  ['futou', 'huanju'],
  ['拆补法', 'chaibu'],
  ['', 'chaibu'],
  [' 新法 ', '新法'],
])('the settings page shows the method %j as %s', (raw, shown) => {
  expect(canonicalJuSettingValue(raw)).toBe(shown);
});

test.each([
  ['feizhuan_mix', false, '飞转混合盘'],
  ['ZHUANPAN', true, '阴盘'],
  ['', false, '—'],
  [' other ', false, 'OTHER'],
])('plate %j, 阴盘 %s, is called %s', (dish, yinPan, label) => {
  expect(dishLabel(dish, yinPan)).toBe(label);
});

test('palace tabs have several spellings; an unknown one is reported once', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // The second `foo` is there to show that a warning isn't repeated. The empty text also falls
  // back to `relation`, but without a warning.
  const tabs = ['Gong_Ci', '克應', 'Key-ing', '數字', '', 'foo', 'foo'];
  expect(tabs.map((tab) => canonicalPalaceTabValue(tab))).toEqual(
    'gongCi keYing keYing numbers relation relation relation'.split(' '),
  );
  expect(warn.mock.calls).toEqual([[expect.stringContaining('「foo」')]]);
  expect(canonicalPalaceTabValue(' foo ', 'passthrough')).toBe('foo');
});
