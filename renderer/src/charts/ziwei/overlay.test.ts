/*
 * Checks the functions that turn a chart and the user's settings into what is drawn over the
 * board: self-transformation lines, 三方四正 and the display switches. A small hand-made chart stands
 * in for an arranged one. Tables pair a plate style with a choice or some settings and compare the
 * result, in full for the lines and in part for the switches.
 */
import type { PanType } from '@vondrel/bridge';
import { describe, expect, test } from 'vitest';
import {
  overlayArgsOf,
  panShowShen,
  sanFangEnabledOf,
  sanFangOf,
  shadowPalacesOf,
  zihuaLinesOf,
} from './overlay';
import type { ChartData } from './types';
import type { Settings } from '../../settings/types';

/**
 * Holds just the fields that the functions under test read, hence the cast. A function that starts
 * to read another field finds undefined here.
 */
const chart = {
  palaces: [{ dizhi: '寅', ming: true }],
  palaceBrief: [
    { dizhi: '子', zihuaInner: ['A', 'D'], zihuaOuter: [] },
    { dizhi: '未', zihuaInner: [], zihuaOuter: [{ star: '太阳', code: 'D' }] },
  ],
} as unknown as ChartData;

/**
 * In palace order, with inner lines before outer ones, because `toEqual` also compares positions.
 */
const all = [
  { from: '子', to: '午', hua: 'lu', type: 'inner' },
  { from: '子', to: '午', hua: 'ji', type: 'inner' },
  { from: '未', to: '丑', hua: 'ji', type: 'outer', star: '太阳' },
];

// A choice filters on the 四化 plate alone: 生年 empties the list there and leaves it whole on 飞星.
test.each<[PanType, string, unknown[]]>([
  ['sihua', '全部', all],
  ['sihua', '', all],
  ['sihua', '生年', []],
  ['sihua', '化忌', all.slice(1)],
  ['sihua', '禄权科', all.slice(0, 1)],
  ['feixing', '生年', all],
  ['sanhe', '化忌', all],
])('self-transformations of %s with %s', (panType, choice, expected) => {
  expect(zihuaLinesOf(chart, panType, choice)).toEqual(expected);
});

test('三方 of 命宫 in 寅', () => {
  // From 寅, 4 steps lead to 午, 8 to 戌 and 6 to 申, so the opposite branch comes last.
  const sanFang = sanFangOf(chart, true);
  expect(sanFang).toEqual({ from: '寅', targets: ['午', '戌', '申'] });
  expect(sanFangOf(chart, false)).toBeNull();
  expect(shadowPalacesOf({}, sanFang)).toEqual(['寅', '午', '戌', '申']);
  expect(shadowPalacesOf({ 'mingpan.sanFangShowSpecial': '0' }, sanFang)).toEqual([]);
});

describe('display switches', () => {
  test.each<[PanType, Settings, object]>([
    ['sihua', {}, { zihuaMark: 'letter', zihuaSpread: false, shortMode: false }],
    [
      'sihua',
      {
        'mingpan.sihua.zihuaMark': 'hanzi',
        'mingpan.sihua.zihuaSpread': '1',
        'mingpan.sihua.zihuaLineColor': 'red',
      },
      { zihuaMark: 'hanzi', zihuaSpread: true, zihuaLineColor: 'red' },
    ],
    ['sanhe', {}, { zihuaMark: 'none', zihuaVisible: true, shortMode: true }],
    ['sanhe', { 'mingpan.sanhe.showzihua': '0' }, { zihuaVisible: false }],
    ['feixing', { 'mingpan.feixing.zihuaMark': 'letter' }, { zihuaMark: 'letter' }],
    ['feixing', { 'mingpan.sihua.zihuaLineColor': 'red' }, { zihuaLineColor: 'colorful' }],
  ])('%s with %o', (panType, settings, expected) => {
    // `toMatchObject` checks the listed switches only, so a row names just those it is about.
    expect(overlayArgsOf(chart, settings, panType, '全部')).toMatchObject(expected);
  });

  test('are on for every text but "0", and always on in 三合', () => {
    for (const isOn of [sanFangEnabledOf, panShowShen]) {
      const key = isOn === panShowShen ? 'showShen' : 'showSanFangLine';
      expect(isOn({ [`mingpan.feixing.${key}`]: 'true' }, 'feixing')).toBe(true);
      expect(isOn({ [`mingpan.feixing.${key}`]: '0' }, 'feixing')).toBe(false);
      expect(isOn({ [`mingpan.sanhe.${key}`]: '0' }, 'sanhe')).toBe(true);
    }
  });
});
