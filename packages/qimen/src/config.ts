import {
  pickTokens,
  QIMEN_SETTING_KEYS as KEYS,
  qimenNum,
  qimenOn,
  type QimenSettings,
  qimenStr,
  resolveQimenZiShi,
  resolveRuMuMode,
} from './settings';
import {
  canonicalAnchorSettingValue,
  juMethodLabel,
  KONG_TOKENS,
  MA_STAR_TOKENS,
  QIMEN_AN_GAN_METHODS,
  QIMEN_CENTER_GONG,
  QIMEN_DISHES,
  QIMEN_GOD_STYLES,
  QIMEN_JIA,
  QIMEN_JU_METHODS,
  QIMEN_TIAN_QIN,
  resolveQimenEnum,
} from './settingValues';
import type {
  FeiPanFlags,
  KongToken,
  MaStar,
  MaStarToken,
  QimenInput,
  QimenPlateConfig,
  WangShuaiConfig,
} from './types';
import { parseWangShuaiSetting } from './wangShuai';

/** A configuration as stored: one of an older version lacks some fields. */
export type StoredConfig = Partial<Omit<QimenPlateConfig, 'feiPan'>> & {
  feiPan?: Partial<FeiPanFlags>;
};

const DEFAULT_MA_STARS: readonly MaStarToken[] = ['tian'];
const DEFAULT_KONG_WANG: readonly KongToken[] = ['day', 'hour'];

/** What the current settings say, frozen for a new tab. */
export function materializeQimenConfig(settings: QimenSettings): QimenPlateConfig {
  const on = (key: string, def: '0' | '1') => qimenOn(settings, key, def);
  const pick = <T extends string>(key: string, allowed: readonly T[], def: T): T =>
    resolveQimenEnum(qimenStr(settings, key, ''), allowed, def);
  return {
    jia: pick(KEYS.defaultMode, QIMEN_JIA, 'SHI'),
    dish: pick(KEYS.defaultDish, QIMEN_DISHES, 'ZHUANPAN'),
    juMethod: pick(KEYS.juMethod, QIMEN_JU_METHODS, 'CHAIBU'),
    runDays: qimenNum(settings, KEYS.runDays, 9),
    runAnchor: canonicalAnchorSettingValue(qimenStr(settings, KEYS.runAnchor, '')),
    ziShi: resolveQimenZiShi(settings).value,
    anGanMethod: pick(KEYS.anGanMethod, QIMEN_AN_GAN_METHODS, 'MEN_DI_PAN'),
    godStyle: pick(KEYS.godStyle, QIMEN_GOD_STYLES, 'yin_yang_split'),
    tianQin: pick(KEYS.tianQin, QIMEN_TIAN_QIN, 'with_rui'),
    centerGong: pick(KEYS.centerGong, QIMEN_CENTER_GONG, 'kun2'),
    maStars: pickTokens(settings, KEYS.maStars, DEFAULT_MA_STARS, MA_STAR_TOKENS),
    kongWang: pickTokens(settings, KEYS.kongWang, DEFAULT_KONG_WANG, KONG_TOKENS),
    showAnZhi: on(KEYS.showAnZhi, '0'),
    showChangSheng: on(KEYS.showChangSheng, '0'),
    changShengMode: pick(KEYS.changShengMode, ['gan', 'wuxing'], 'gan'),
    changShengEarthAs: pick(KEYS.changShengEarthAs, ['fire', 'water'], 'fire'),
    showPatterns: on(KEYS.showPatterns, '1'),
    palaceHintFullName: on(KEYS.palaceHintFullName, '1'),
    wangShuaiJson: qimenStr(settings, KEYS.wangShuai, ''),
    ruMuMode: resolveRuMuMode(settings),
    feiPan: {
      tianGanForward: on(KEYS.feiPanTianGanForward, '0'),
      shenForward: on(KEYS.feiPanShenForward, '0'),
      xingForward: on(KEYS.feiPanXingForward, '0'),
      menForward: on(KEYS.feiPanMenForward, '0'),
      centerMenIn: on(KEYS.feiPanCenterMenIn, '1'),
    },
  };
}

const isObject = (value: unknown): value is Readonly<Record<string, unknown>> =>
  typeof value === 'object' && value !== null;

/** Deep equality of plain data. */
export function sameValue(a: unknown, b: unknown): boolean {
  if (!isObject(a) || !isObject(b)) return a === b;
  if (Array.isArray(a) !== Array.isArray(b)) return false;
  const keys = Object.keys(a);
  return (
    keys.length === Object.keys(b).length &&
    keys.every((key) => Object.hasOwn(b, key) && sameValue(a[key], b[key]))
  );
}

/** Views read these from the current settings, so they make no tab out of date. */
export const DISPLAY_ONLY_CONFIG_KEYS: readonly string[] = [
  'showAnZhi',
  'showChangSheng',
  'palaceHintFullName',
];

/** Whether two configurations give the same board. */
export function sameQimenConfig(
  a: StoredConfig | null | undefined,
  b: StoredConfig | null | undefined,
): boolean {
  if (!a || !b) return !a && !b;
  // 旺衰 that was set back to its default is stored in full, and never set it is empty.
  const rules = ({ wangShuaiJson, ...config }: StoredConfig) => ({
    ...Object.fromEntries(
      Object.entries(config).filter(([key]) => !DISPLAY_ONLY_CONFIG_KEYS.includes(key)),
    ),
    wangShuai: parseWangShuaiSetting(wangShuaiJson),
  });
  return sameValue(rules(a), rules(b));
}

const MA_STAR_OF_TOKEN: ReadonlyMap<string, MaStar> = new Map([
  ['yi', 'hour'],
  ['tian', 'month'],
  ['ding', 'ding'],
  ['year', 'year'],
  ['day', 'day'],
]);

export function maStarsToEngine(tokens: readonly string[]): MaStar[] {
  const stars = new Set(tokens.flatMap((token) => MA_STAR_OF_TOKEN.get(token) ?? []));
  return stars.size > 0 ? [...stars] : ['hour', 'month', 'ding'];
}

export function configToInput(
  cfg: StoredConfig,
  parsedWangShuai?: WangShuaiConfig,
): Omit<QimenInput, 'askTime'> {
  const maStars = Array.isArray(cfg.maStars) ? cfg.maStars : DEFAULT_MA_STARS;
  const kongWang = Array.isArray(cfg.kongWang) ? cfg.kongWang : DEFAULT_KONG_WANG;
  return {
    jia: cfg.jia,
    dish: cfg.dish,
    juMethod: cfg.juMethod,
    runDays: cfg.runDays,
    runAnchor: cfg.runAnchor,
    ziShi: cfg.ziShi === 'currentDay' ? 'currentDay' : 'nextDay',
    anGanMethod: cfg.anGanMethod,
    godStyle: cfg.godStyle,
    tianQin: cfg.tianQin,
    centerGong: cfg.centerGong,
    maStars: maStarsToEngine(maStars),
    kongWang: {
      day: kongWang.includes('day'),
      hour: kongWang.includes('hour'),
      year: kongWang.includes('year'),
      month: kongWang.includes('month'),
    },
    shenShaPreset: 'auto',
    palaceHintFullName: cfg.palaceHintFullName,
    changShengMode: cfg.changShengMode === 'wuxing' ? 'wuxing' : 'gan',
    changShengEarthAs: cfg.changShengEarthAs === 'water' ? 'water' : 'fire',
    ruMuMode: cfg.ruMuMode === 'zhi' || cfg.ruMuMode === 'wuxing' ? cfg.ruMuMode : 'both',
    showPatterns: cfg.showPatterns,
    feiPan: {
      tianGanForward: cfg.feiPan?.tianGanForward === true,
      shenForward: cfg.feiPan?.shenForward === true,
      xingForward: cfg.feiPan?.xingForward === true,
      menForward: cfg.feiPan?.menForward === true,
      centerMenIn: cfg.feiPan?.centerMenIn !== false,
    },
    ...(parsedWangShuai && { wangShuai: parsedWangShuai }),
  };
}

const CENTER_GONG_CHIPS: ReadonlyMap<string, string> = new Map([
  ['gen8', '艮8'],
  ['yin_yang', '阳坤阴艮'],
]);
const AN_GAN_CHIPS: ReadonlyMap<string, string> = new Map([
  ['FEI_GONG', '飞宫'],
  ['GONG_FROM8', '固定8宫'],
]);

/** Short texts that name what a configuration does differently from the default. */
export function qimenConfigChips(cfg: StoredConfig): string[] {
  const {
    dish,
    centerGong = 'kun2',
    godStyle = 'yin_yang_split',
    tianQin = 'with_rui',
    anGanMethod = 'MEN_DI_PAN',
    juMethod = 'CHAIBU',
  } = cfg;
  const chips: string[] = [];
  // 飞盘 flies through the centre: nothing lodges elsewhere, 天禽 has its own palace, the nine 神 are fixed.
  if (dish !== 'FEIPAN') {
    if (centerGong !== 'kun2') chips.push(`中宫寄${CENTER_GONG_CHIPS.get(centerGong) ?? '不寄'}`);
    if (godStyle !== 'yin_yang_split') {
      chips.push(godStyle === 'gouchen_zhuque' ? '恒勾陈朱雀' : '恒白虎玄武');
    }
    if (tianQin !== 'with_rui') chips.push(tianQin === 'qin_only' ? '只出天禽' : '坤宫禽芮');
  }
  if (anGanMethod !== 'MEN_DI_PAN') chips.push(`暗干${AN_GAN_CHIPS.get(anGanMethod) ?? '不排'}`);
  if (juMethod !== 'CHAIBU') chips.push(`取局${juMethodLabel(juMethod)}`);
  return chips;
}
