/*
 * Checks which options hold before a configuration is initialised, what the default user record
 * turns them into, and how option texts become enum values. Cases build their own CharConfig, so
 * the instance shared through getInstance is never changed here.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { Char, CharConfig, CharType, LunarConfigType, ZiShiType } from './charConfig';
import { createDefaultUserConfig, type UserConfig } from './userConfig';

// Initialising a ZiWeiConfig writes a log line, which this mock keeps out of the test output.
beforeEach(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
});

/** A new configuration from the default record with changes. */
function configured(change: (userConfig: UserConfig) => void = () => {}): CharConfig {
  // The record is built anew on each call, so a change made for one case cannot leak into the
  // next.
  const userConfig = createDefaultUserConfig();
  change(userConfig);
  return new CharConfig().initCharConfig(userConfig);
}

test('class defaults hold until the first initialisation', () => {
  const seen = (config: CharConfig): unknown[] => [
    config.charList,
    [
      config.ziweiCharConfig.showFeiGongLie,
      config.eightCharConfig.sect,
      config.ziweiCharConfig.starArrangeConfig.tianMaByMonth,
      config.ziweiCharConfig.sanHeConfig.showSmallStar,
      config.ziweiCharConfig.feiXingConfig.showSmallStar,
    ],
    [config.ziweiCharConfig.ziShiType, config.ziweiCharConfig.lunarConfigType],
  ];
  const { NEXT_DAY } = ZiShiType;
  const { MIDDLE_MONTH } = LunarConfigType;
  expect(seen(new CharConfig())).toEqual([
    [Char.ZIWEI, Char.BAZI],
    [false, 1, true, false, false],
    [NEXT_DAY, MIDDLE_MONTH],
  ]);
  // The default record overrides several class defaults. With no setting stored, splitZi reads as
  // "false", which becomes currentDay and so sect 2; tianMaSet reads as "year", so tianMaByMonth
  // turns false.
  expect(seen(configured())).toEqual([
    [Char.ZIWEI],
    [true, 2, false, true, true],
    [NEXT_DAY, MIDDLE_MONTH],
  ]);
});

test('option texts must match exactly; any other text gives the default', () => {
  const chartStyles = { sihua: CharType.SIHUA, feixing: CharType.FEIXING, SIHUA: CharType.SANHE };
  for (const [text, expected] of Object.entries(chartStyles)) {
    const config = configured(({ ziweiCharSet }) => {
      ziweiCharSet.commonSet.defaultCharSet = text as never;
    });
    expect(config.ziweiCharConfig.defaultCharType, text).toBe(expected);
  }

  const tianMa = {
    all: [true, true],
    month: [true, false],
    year: [false, false],
    '': [false, false],
  };
  for (const [text, expected] of Object.entries(tianMa)) {
    const { starArrangeConfig } = configured(({ ziweiCharSet }) => {
      ziweiCharSet.starCharSet.tianMaSet = text as never;
    }).ziweiCharConfig;
    expect([starArrangeConfig.tianMaByMonth, starArrangeConfig.tianMaAll], text).toEqual(expected);
  }

  // The unknown "qimen" is dropped, while order and duplicates survive.
  const kinds = configured((userConfig) => {
    userConfig.charListSet = ['eightChar', 'qimen', 'ziwei', 'ziwei'];
    userConfig.defaultCharSet = 'eightChar';
  });
  expect(kinds.charList).toEqual([Char.BAZI, Char.ZIWEI, Char.ZIWEI]);
  expect(kinds.defaultChar).toBe(Char.BAZI);
});
