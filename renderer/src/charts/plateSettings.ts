import { createDefaultUserConfig, type UserConfig } from '@vondrel/engine';
import type { Settings } from '../settings/types';

/** The settings that the engine's configuration is made from. */
export const PLATE_SETTING_KEYS = [
  'mingpan.charList',
  'mingpan.type',
  'mingpan.zishi',
  'mingpan.leapMonth',
  'mingpan.showFeiGong',
  'mingpan.showFeiGongLie',
  'mingpan.sanFangShowSpecial',
  'mingpan.bazi.splitzi',
  'mingpan.tianMaType',
  'mingpan.showShenSha',
  'mingpan.sihua.showGod',
  'mingpan.sihua.showMingSihua',
  'mingpan.sihua.showSanFangLine',
  'mingpan.sanhe.showzayao',
  'mingpan.sanhe.showliuyao',
  'mingpan.sanhe.showzihua',
  'mingpan.feixing.showGod',
  'mingpan.feixing.showSmallStar',
  'mingpan.feixing.showMingSihua',
  'mingpan.feixing.showSanFangLine',
  'mingpan.feixing.showShen',
  'mingpan.sihuaStar.jia',
  'mingpan.sihuaStar.wu',
  'mingpan.sihuaStar.geng',
  'mingpan.sihuaStar.xin',
  'mingpan.sihuaStar.ren',
  'mingpan.sihuaStar.gui',
] as const;

type PlateSettingKey = (typeof PLATE_SETTING_KEYS)[number];

/** The plate settings of the map; keys that were never set stay absent. */
function plateSettingsOf(settings: Settings): Settings {
  return Object.fromEntries(
    PLATE_SETTING_KEYS.filter((key) => settings[key] !== undefined).map((key) => [
      key,
      settings[key],
    ]),
  );
}

/** One text for all plate settings: two maps with the same one configure the engine alike. */
export function plateSettingsSig(settings: Settings): string {
  return PLATE_SETTING_KEYS.map((key) => `${key}=${settings[key] ?? ''}`).join('&');
}

let kept = { sig: '', settings: {} as Settings };

/** The same object for as long as no plate setting changes. */
export function keptPlateSettings(settings: Settings): Settings {
  const sig = plateSettingsSig(settings);
  if (sig !== kept.sig) kept = { sig, settings: plateSettingsOf(settings) };
  return kept.settings;
}

export function buildUserConfig(settings: Settings): UserConfig {
  const textOf = (key: PlateSettingKey, unset: string): string => settings[key] ?? unset;
  // For the engine a switch that was set is on only when it is "1"; the board's own switches differ.
  const isOn = (key: PlateSettingKey): boolean => textOf(key, '1') === '1';
  const showsGod = (key: PlateSettingKey): boolean =>
    ['true', '1'].includes(settings[key] ?? textOf('mingpan.showShenSha', 'true'));

  const config = createDefaultUserConfig();
  config.charListSet = (settings['mingpan.charList'] || 'ziwei,eightChar')
    .split(',')
    .filter((item) => item !== '');
  config.defaultCharSet = 'ziwei';

  config.eightCharSet.zishiSet =
    settings['mingpan.bazi.splitzi'] === 'true' ? 'nextDay' : 'currentDay';
  config.eightCharSet.leapMonthSet = textOf('mingpan.leapMonth', 'middleMonth');

  const { commonSet, sihuaSet, feixingSet, sanheSet, sihuaStarSet, starCharSet } =
    config.ziweiCharSet;
  commonSet.defaultCharSet = textOf('mingpan.type', 'sanhe');
  commonSet.zishiSet = textOf('mingpan.zishi', 'nextDay');
  commonSet.leapMonthSet = textOf('mingpan.leapMonth', 'middleMonth');
  commonSet.showFeiGong = isOn('mingpan.showFeiGong');
  commonSet.showFeiGongLie = isOn('mingpan.showFeiGongLie');
  commonSet.sanFangShowSpecial = isOn('mingpan.sanFangShowSpecial');

  sihuaSet.showGod = showsGod('mingpan.sihua.showGod');
  sihuaSet.showMingSihua = isOn('mingpan.sihua.showMingSihua');
  sihuaSet.showSanFangLine = isOn('mingpan.sihua.showSanFangLine');

  sanheSet.showSmallStar = isOn('mingpan.sanhe.showzayao');
  sanheSet.showLiuYao = isOn('mingpan.sanhe.showliuyao');
  sanheSet.showZihuaFlg = isOn('mingpan.sanhe.showzihua');

  feixingSet.showGod = showsGod('mingpan.feixing.showGod');
  feixingSet.showSmallStar = isOn('mingpan.feixing.showSmallStar');
  feixingSet.showMingSihua = isOn('mingpan.feixing.showMingSihua');
  feixingSet.showSanFangLine = isOn('mingpan.feixing.showSanFangLine');
  feixingSet.showShen = isOn('mingpan.feixing.showShen');

  sihuaStarSet.jia = textOf('mingpan.sihuaStar.jia', 'LPWY');
  sihuaStarSet.wu = textOf('mingpan.sihuaStar.wu', 'TYYJ');
  sihuaStarSet.geng = textOf('mingpan.sihuaStar.geng', 'YWYT');
  sihuaStarSet.xin = textOf('mingpan.sihuaStar.xin', 'JYQC');
  sihuaStarSet.ren = textOf('mingpan.sihuaStar.ren', 'LZZW');
  sihuaStarSet.gui = textOf('mingpan.sihuaStar.gui', 'PJYT');

  starCharSet.tianMaSet = textOf('mingpan.tianMaType', 'year');
  return config;
}
