import { byKey, choice, readValue, type Setting, valuesOf } from '@vondrel/engine';
import {
  canonicalPalaceTabValue,
  KONG_TOKENS,
  MA_STAR_TOKENS,
  QIMEN_AN_GAN_METHODS,
  QIMEN_CENTER_GONG,
  QIMEN_DISHES,
  QIMEN_GOD_STYLES,
  QIMEN_JIA,
  QIMEN_JU_METHODS,
  QIMEN_RUN_ANCHORS,
  QIMEN_TIAN_QIN,
  type QimenPalaceTab,
  resolveQimenEnum,
} from './settingValues';
import type { QimenPlateConfig, ZiShi } from './types';

/** Settings as stored: key to text. A missing key and the empty text mean the default. */
export type QimenSettings = Readonly<Record<string, string | undefined>> | null | undefined;

/** A switch is on for exactly "1" and "true". */
const flag = (usual: boolean): Setting<boolean> => ({
  read: (stored) => (stored ? stored === '1' || stored === 'true' : usual),
});
const ON = flag(true);
const OFF = flag(false);

/** One of the values, in any of its spellings. The first is the default. */
const oneOf = <const Value extends string>(values: readonly [Value, ...Value[]]) => ({
  values,
  read: (stored: string | undefined) => resolveQimenEnum(stored, values, values[0]),
});

/** The values that a comma-separated text names, in the order of the text. */
const someOf = <Value extends string>(
  values: readonly Value[],
  usual: readonly Value[],
): Setting<Value[]> => ({
  read: (stored = '') => {
    const tokens = stored.split(',').map((token) => token.trim());
    const known = tokens.flatMap((token) => values.find((value) => value === token) ?? []);
    return known.length > 0 ? known : [...usual];
  },
});

const days = (usual: number): Setting<number> => ({
  read: (stored = '') => {
    const value = Number(stored);
    return stored.trim() && Number.isFinite(value) ? value : usual;
  },
});

const at = <const Key extends string, Kind extends Setting>(key: Key, kind: Kind) => ({
  key,
  ...kind,
});

/** The rules by which boards are cast, in the shape and the order of a tab's configuration. */
const RULES = {
  jia: at('qimen.defaultMode', oneOf(QIMEN_JIA)),
  dish: at('qimen.defaultDish', oneOf(QIMEN_DISHES)),
  juMethod: at('qimen.juMethod', oneOf(QIMEN_JU_METHODS)),
  runDays: at('qimen.runDays', days(9)),
  runAnchor: at('qimen.runAnchor', oneOf(QIMEN_RUN_ANCHORS)),
  ziShi: at('qimen.zishi', choice(['currentDay', 'nextDay'], 'nextDay')),
  anGanMethod: at('qimen.anGanMethod', oneOf(QIMEN_AN_GAN_METHODS)),
  godStyle: at('qimen.zhuanpan.godStyle', oneOf(QIMEN_GOD_STYLES)),
  tianQin: at('qimen.zhuanpan.tianQin', oneOf(QIMEN_TIAN_QIN)),
  centerGong: at('qimen.zhuanpan.centerGong', oneOf(QIMEN_CENTER_GONG)),
  maStars: at('qimen.maStars', someOf(MA_STAR_TOKENS, ['tian'])),
  kongWang: at('qimen.kongWang', someOf(KONG_TOKENS, ['day', 'hour'])),
  showAnZhi: at('qimen.showAnZhi', OFF),
  showChangSheng: at('qimen.showChangSheng', OFF),
  changShengMode: at('qimen.changSheng.mode', oneOf(['gan', 'wuxing'])),
  changShengEarthAs: at('qimen.changSheng.earthAs', oneOf(['fire', 'water'])),
  showPatterns: at('qimen.showPatterns', ON),
  palaceHintFullName: at('qimen.palaceHintFullName', ON),
  wangShuaiJson: at('qimen.wangShuai', { read: (stored = '') => stored }),
  ruMuMode: at('qimen.ruMuMode', choice(['both', 'zhi', 'wuxing'])),
  feiPan: {
    tianGanForward: at('qimen.feipan.tianGanForward', OFF),
    shenForward: at('qimen.feipan.shenForward', OFF),
    xingForward: at('qimen.feipan.xingForward', OFF),
    menForward: at('qimen.feipan.menForward', OFF),
    centerMenIn: at('qimen.feipan.centerMenIn', ON),
  },
} satisfies Record<keyof QimenPlateConfig, object>;

/** Every setting of qimen boards: the rules, and what a board shows. */
export const QIMEN_SETTINGS = {
  ...byKey(RULES),
  'qimen.showMenGongPo': ON,
  'qimen.showWangShuai': ON,
  'qimen.palaceColor': ON,
  'qimen.wuxingColor': ON,
  'qimen.showGongTip': OFF,
  'qimen.gongHover': ON,
  'qimen.showGua': ON,
  'qimen.showDiZhi': ON,
  'qimen.board.anGan': ON,
  'qimen.board.showJiLine': OFF,
  'qimen.palace.tab': {
    read: (stored: string | undefined) => canonicalPalaceTabValue(stored) as QimenPalaceTab,
  },
};

export type QimenSettingKey = keyof typeof QIMEN_SETTINGS;
export type QimenSwitchKey = {
  [Key in QimenSettingKey]: (typeof QIMEN_SETTINGS)[Key] extends Setting<boolean> ? Key : never;
}[QimenSettingKey];

export const qimenOn = (settings: QimenSettings, key: QimenSwitchKey): boolean =>
  readValue(settings ?? {}, key, QIMEN_SETTINGS[key]);

/** A copy of the current settings for a new tab, which keeps them when the settings change. */
export const materializeQimenConfig = (settings: QimenSettings): QimenPlateConfig =>
  valuesOf(RULES, settings ?? {});

export const DEFAULT_QIMEN_CONFIG: Readonly<QimenPlateConfig> = materializeQimenConfig({});

/** Qimen has a late-zi rule of its own, apart from that of the birth charts. */
export function resolveQimenZiShi(settings: QimenSettings): {
  value: ZiShi;
  source: 'qimen' | 'default';
} {
  const stored = settings?.[RULES.ziShi.key];
  return { value: RULES.ziShi.read(stored), source: stored?.trim() ? 'qimen' : 'default' };
}
