import { DEFAULT_QIMEN_CONFIG as USUAL, QIMEN_SETTINGS } from './settings';
import { juMethodLabel } from './settingValues';
import type {
  AnGanMethod,
  CenterGong,
  FeiPanFlags,
  GodStyle,
  MaStar,
  MaStarToken,
  QimenInput,
  QimenPlateConfig,
  TianQin,
  WangShuaiConfig,
} from './types';
import { parseWangShuaiSetting } from './wangShuai';

/** A configuration as stored: one from before 1.0.0 may lack some fields. */
export type StoredConfig = Partial<Omit<QimenPlateConfig, 'feiPan'>> & {
  feiPan?: Partial<FeiPanFlags>;
};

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

/** Views read these from the current settings, so changing them never outdates a tab. */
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
  // `wangShuaiJson` is empty until the user sets 旺衰, and a full text after a reset to the default.
  // Both mean the same.
  const rules = ({ wangShuaiJson, ...config }: StoredConfig) => ({
    ...Object.fromEntries(
      Object.entries(config).filter(([key]) => !DISPLAY_ONLY_CONFIG_KEYS.includes(key)),
    ),
    wangShuai: parseWangShuaiSetting(wangShuaiJson),
  });
  return sameValue(rules(a), rules(b));
}

const MA_STAR_OF_TOKEN: Readonly<Record<MaStarToken, MaStar>> = {
  yi: 'hour',
  tian: 'month',
  ding: 'ding',
  year: 'year',
  day: 'day',
};

export function maStarsToEngine(tokens: readonly string[]): MaStar[] {
  const known = new Map(Object.entries(MA_STAR_OF_TOKEN));
  const stars = new Set(tokens.flatMap((token) => known.get(token) ?? []));
  return stars.size > 0 ? [...stars] : ['hour', 'month', 'ding'];
}

/** The stored value; the usual one if the rule has no such value. */
const valueOf = <Value extends string>(
  { values }: { readonly values: readonly Value[] },
  stored: Value | undefined,
  usual: Value,
): Value => values.find((value) => value === stored) ?? usual;

/** Not passed on as they are: two only concern views, and 旺衰 is passed on parsed. */
type Uncast = 'showAnZhi' | 'showChangSheng' | 'wangShuaiJson';

/**
 * The rules in the form that the engine takes. The compiler reports any rule that is missing here.
 */
export function configToInput(
  cfg: StoredConfig,
  parsedWangShuai?: WangShuaiConfig,
): Omit<QimenInput, 'askTime'> {
  const maStars = Array.isArray(cfg.maStars) ? cfg.maStars : USUAL.maStars;
  const kongWang = Array.isArray(cfg.kongWang) ? cfg.kongWang : USUAL.kongWang;
  const rules = {
    jia: cfg.jia,
    dish: cfg.dish,
    juMethod: cfg.juMethod,
    runDays: cfg.runDays,
    runAnchor: cfg.runAnchor,
    ziShi: valueOf(QIMEN_SETTINGS['qimen.zishi'], cfg.ziShi, USUAL.ziShi),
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
    palaceHintFullName: cfg.palaceHintFullName,
    changShengMode: valueOf(
      QIMEN_SETTINGS['qimen.changSheng.mode'],
      cfg.changShengMode,
      USUAL.changShengMode,
    ),
    changShengEarthAs: valueOf(
      QIMEN_SETTINGS['qimen.changSheng.earthAs'],
      cfg.changShengEarthAs,
      USUAL.changShengEarthAs,
    ),
    ruMuMode: valueOf(QIMEN_SETTINGS['qimen.ruMuMode'], cfg.ruMuMode, USUAL.ruMuMode),
    showPatterns: cfg.showPatterns,
    feiPan: {
      tianGanForward: cfg.feiPan?.tianGanForward === true,
      shenForward: cfg.feiPan?.shenForward === true,
      xingForward: cfg.feiPan?.xingForward === true,
      menForward: cfg.feiPan?.menForward === true,
      centerMenIn: cfg.feiPan?.centerMenIn !== false,
    } satisfies FeiPanFlags,
  } as const satisfies Record<Exclude<keyof QimenPlateConfig, Uncast>, unknown>;
  return {
    ...rules,
    shenShaPreset: 'auto',
    ...(parsedWangShuai && { wangShuai: parsedWangShuai }),
  };
}

interface Chips {
  centerGong: Record<CenterGong, string>;
  godStyle: Record<GodStyle, string>;
  tianQin: Record<TianQin, string>;
  anGanMethod: Record<AnGanMethod, string>;
}

/** The default rule has no chip. An unknown stored text gets the last chip of its rule. */
const CHIPS: Chips = {
  centerGong: { kun2: '', gen8: '中宫寄艮8', yin_yang: '中宫寄阳坤阴艮', none: '中宫寄不寄' },
  godStyle: { yin_yang_split: '', gouchen_zhuque: '恒勾陈朱雀', baihu_xuanwu: '恒白虎玄武' },
  tianQin: { with_rui: '', qin_only: '只出天禽', qin_rui_in_kun: '坤宫禽芮' },
  anGanMethod: {
    MEN_DI_PAN: '',
    FEI_GONG: '暗干飞宫',
    GONG_FROM8: '暗干固定8宫',
    NONE: '暗干不排',
  },
};

/** Short texts for the rules in which a configuration differs from the default. */
export function qimenConfigChips(cfg: StoredConfig): string[] {
  const chipOf = (rule: keyof Chips) => {
    const texts: Readonly<Record<string, string>> = CHIPS[rule];
    return texts[cfg[rule] ?? USUAL[rule]] ?? Object.values(texts).at(-1) ?? '';
  };
  const { dish, juMethod = USUAL.juMethod } = cfg;
  return [
    // 飞盘 flies through the centre: nothing lodges elsewhere, 天禽 has its own palace, and the nine 神
    // are fixed.
    ...(dish === 'FEIPAN' ? [] : [chipOf('centerGong'), chipOf('godStyle'), chipOf('tianQin')]),
    chipOf('anGanMethod'),
    juMethod === USUAL.juMethod ? '' : `取局${juMethodLabel(juMethod)}`,
  ].filter(Boolean);
}
