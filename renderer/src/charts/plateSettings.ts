import { createDefaultUserConfig, type UserConfig } from '@vondrel/engine';
import { readSetting, type SettingKey } from '../settings/table';
import type { Settings } from '../settings/types';

/** The rules by which a chart is arranged. */
const RULE_KEYS = [
  'mingpan.zishi',
  'mingpan.leapMonth',
  'mingpan.bazi.splitzi',
  'mingpan.tianMaType',
  'mingpan.sihuaStar.jia',
  'mingpan.sihuaStar.wu',
  'mingpan.sihuaStar.geng',
  'mingpan.sihuaStar.xin',
  'mingpan.sihuaStar.ren',
  'mingpan.sihuaStar.gui',
] as const;

/** The settings that the engine's configuration is made from: the rules, and what a chart shows. */
export const PLATE_SETTING_KEYS = [
  ...RULE_KEYS,
  'mingpan.charList',
  'mingpan.type',
  'mingpan.showFeiGong',
  'mingpan.showFeiGongLie',
  'mingpan.sanFangShowSpecial',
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
] as const;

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
  return sigOf(settings, PLATE_SETTING_KEYS);
}

/** Two maps with the same one arrange every chart alike, however much of it they show. */
export function arrangementSig(settings: Settings): string {
  return sigOf(settings, RULE_KEYS);
}

const sigOf = (settings: Settings, keys: readonly string[]): string =>
  keys.map((key) => `${key}=${settings[key] ?? ''}`).join('&');

let kept = { sig: '', settings: {} as Settings };

/** The same object for as long as no plate setting changes. */
export function keptPlateSettings(settings: Settings): Settings {
  const sig = plateSettingsSig(settings);
  if (sig !== kept.sig) kept = { sig, settings: plateSettingsOf(settings) };
  return kept.settings;
}

export function buildUserConfig(settings: Settings): UserConfig {
  const of = <Key extends SettingKey>(key: Key) => readSetting(settings, key);
  const config = createDefaultUserConfig();
  config.charListSet = of('mingpan.charList');
  config.defaultCharSet = 'ziwei';

  config.eightCharSet.zishiSet = of('mingpan.bazi.splitzi') === 'true' ? 'nextDay' : 'currentDay';
  config.eightCharSet.leapMonthSet = of('mingpan.leapMonth');

  const { commonSet, sihuaSet, feixingSet, sanheSet, sihuaStarSet, starCharSet } =
    config.ziweiCharSet;
  commonSet.defaultCharSet = of('mingpan.type');
  commonSet.zishiSet = of('mingpan.zishi');
  commonSet.leapMonthSet = of('mingpan.leapMonth');
  commonSet.showFeiGong = of('mingpan.showFeiGong');
  commonSet.showFeiGongLie = of('mingpan.showFeiGongLie');
  commonSet.sanFangShowSpecial = of('mingpan.sanFangShowSpecial');

  sihuaSet.showGod = of('mingpan.sihua.showGod');
  sihuaSet.showMingSihua = of('mingpan.sihua.showMingSihua');
  sihuaSet.showSanFangLine = of('mingpan.sihua.showSanFangLine');

  sanheSet.showSmallStar = of('mingpan.sanhe.showzayao');
  sanheSet.showLiuYao = of('mingpan.sanhe.showliuyao');
  sanheSet.showZihuaFlg = of('mingpan.sanhe.showzihua');

  feixingSet.showGod = of('mingpan.feixing.showGod');
  feixingSet.showSmallStar = of('mingpan.feixing.showSmallStar');
  feixingSet.showMingSihua = of('mingpan.feixing.showMingSihua');
  feixingSet.showSanFangLine = of('mingpan.feixing.showSanFangLine');
  feixingSet.showShen = of('mingpan.feixing.showShen');

  sihuaStarSet.jia = of('mingpan.sihuaStar.jia');
  sihuaStarSet.wu = of('mingpan.sihuaStar.wu');
  sihuaStarSet.geng = of('mingpan.sihuaStar.geng');
  sihuaStarSet.xin = of('mingpan.sihuaStar.xin');
  sihuaStarSet.ren = of('mingpan.sihuaStar.ren');
  sihuaStarSet.gui = of('mingpan.sihuaStar.gui');

  starCharSet.tianMaSet = of('mingpan.tianMaType');
  return config;
}
