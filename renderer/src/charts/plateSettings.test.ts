/*
 * Feeds small settings maps through `buildUserConfig` and compares one detail of the resulting
 * engine configuration, so that defaults, fallbacks and shared rules stay fixed. A separate test
 * pins down which keys change the signature that `plateSettingsSig` builds from the same kind of
 * map.
 */
import { describe, expect, test } from 'vitest';
import { buildUserConfig } from '@vondrel/engine';
import { PLATE_SETTING_KEYS, plateSettingsSig } from './plateSettings';
import type { Settings } from '../settings/types';

describe('engine configuration', () => {
  // Each row holds a title, the settings, a reader that picks one part of the configuration, and
  // the value expected there. A key left out of the settings counts as never set.
  test.each<[string, Settings, (config: ReturnType<typeof buildUserConfig>) => unknown, unknown]>([
    ['a switch never set is on', {}, (c) => c.ziweiCharSet.commonSet.showFeiGong, true],
    [
      'stars are placed only for "1"',
      { 'mingpan.sanhe.showzayao': 'true' },
      (c) => c.ziweiCharSet.sanheSet.showSmallStar,
      false,
    ],
    [
      'spirit stars follow the common switch',
      { 'mingpan.showShenSha': 'false' },
      (c) => [c.ziweiCharSet.sihuaSet.showGod, c.ziweiCharSet.feixingSet.showGod],
      [false, false],
    ],
    [
      'a plate’s own switch beats the common one',
      { 'mingpan.showShenSha': 'false', 'mingpan.sihua.showGod': '1' },
      (c) => [c.ziweiCharSet.sihuaSet.showGod, c.ziweiCharSet.feixingSet.showGod],
      [true, false],
    ],
    [
      'an empty chart list counts as unset',
      { 'mingpan.charList': '' },
      (c) => c.charListSet,
      ['ziwei', 'eightChar'],
    ],
    [
      '晚子时 has a rule for each system',
      { 'mingpan.zishi': 'currentDay', 'mingpan.bazi.splitzi': 'true' },
      (c) => [c.ziweiCharSet.commonSet.zishiSet, c.eightCharSet.zishiSet],
      ['currentDay', 'nextDay'],
    ],
    [
      'one leap-month rule serves both systems',
      { 'mingpan.leapMonth': 'nextMonth' },
      (c) => [c.ziweiCharSet.commonSet.leapMonthSet, c.eightCharSet.leapMonthSet],
      ['nextMonth', 'nextMonth'],
    ],
  ])('%s', (_, settings, read, expected) => {
    expect(read(buildUserConfig(settings))).toEqual(expected);
  });
});

test('the signature changes with the 27 plate settings and with nothing else', () => {
  const empty = plateSettingsSig({});
  // The fixed count makes the test fail when a plate setting is added or dropped, so the number
  // has to be changed with it.
  expect(PLATE_SETTING_KEYS).toHaveLength(27);
  // An unset key is written as `key=` and this one as `key=0`, so even a switch turned off
  // explicitly gives a new signature.
  for (const key of PLATE_SETTING_KEYS) expect(plateSettingsSig({ [key]: '0' })).not.toBe(empty);
  const others: Settings = { 'app.skin': 'dark' };
  expect(plateSettingsSig(others)).toBe(empty);
});
