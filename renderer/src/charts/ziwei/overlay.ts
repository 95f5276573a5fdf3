/*
 * Works out what the board's overlay shows from a chart, the plate style, the chosen 分象 and the
 * settings. `overlayArgsOf` gathers the result: `zihuaLinesOf` makes the self-transformation
 * lines, filtered through `resolveFenxiang`, and small functions each settle one switch. Some
 * switches are fixed for certain styles, and then the setting is not read. 三方四正 takes a path of
 * its own, from the 命宫 branch to the branches to shade. Nothing here keeps state or changes its
 * input.
 */
import type { PanType } from '@vondrel/bridge';
import { DIZHI_ORDER, dizhiFrom } from './branches';
import type { ChartData, Hua, OverlayArgs, SanFang, ZihuaLine } from './types';
import { readSetting } from '../../settings/table';
import type { Settings } from '../../settings/types';

/** 分象: what the 四化 plate shows of the transformations. */
export const FENXIANG_OPTIONS = [
  '全部',
  '生年',
  '化禄',
  '化权',
  '化科',
  '化忌',
  '禄权',
  '禄科',
  '禄忌',
  '权科',
  '权忌',
  '科忌',
  '禄权科',
  '禄权忌',
  '禄科忌',
  '权科忌',
  '禄权科忌',
] as const;

/**
 * Read character by character from a choice. 化 has no entry and drops out, so 化禄 gives only `lu`.
 */
const HUA_MAP: Readonly<Record<string, Hua>> = { 禄: 'lu', 权: 'quan', 科: 'ke', 忌: 'ji' };
const CODE_MAP: Readonly<Record<string, Hua>> = { A: 'lu', B: 'quan', C: 'ke', D: 'ji' };

/** The transformations that each choice from 化禄 on names. */
const HUA_SET: ReadonlyMap<string, ReadonlySet<Hua>> = new Map(
  FENXIANG_OPTIONS.slice(2).map((choice) => [
    choice,
    new Set(Array.from(choice).flatMap((name) => HUA_MAP[name] ?? [])),
  ]),
);

/**
 * The two fields are read together: for 生年 `hua` is null as well, and only `birthOnly` tells it
 * from 全部.
 */
interface FenxiangFilter {
  /** The transformations to show; null shows all. */
  hua: ReadonlySet<Hua> | null;
  /** Only the transformations of the birth year, and no self-transformation. */
  birthOnly: boolean;
}

/**
 * 禄权科 gives a set of `lu`, `quan` and `ke`. 全部, 生年 and any unlisted text have no set, so `hua`
 * falls back to null.
 */
export function resolveFenxiang(fenxiang: string, isSihuaPan: boolean): FenxiangFilter {
  if (!isSihuaPan) return { hua: null, birthOnly: false };
  return { hua: HUA_SET.get(fenxiang) ?? null, birthOnly: fenxiang === '生年' };
}

/**
 * Gives one line for each self-transformation, from the palace to the opposite branch. Palaces
 * whose branch is not in `DIZHI_ORDER` are left out.
 */
export function zihuaLinesOf(
  chart: ChartData | null,
  panType: PanType,
  fenxiang: string,
): ZihuaLine[] {
  const { hua: shown, birthOnly } = resolveFenxiang(fenxiang, panType === 'sihua');
  // `birthOnly` has to be tested before the filter, where the null `hua` of 生年 would let every
  // line through.
  if (!chart || birthOnly) return [];
  return chart.palaceBrief
    .filter(({ dizhi }) => DIZHI_ORDER.includes(dizhi))
    .flatMap(({ dizhi: from, zihuaInner, zihuaOuter }): ZihuaLine[] => {
      // Six of twelve places on is the opposite branch, such as 未 to 丑.
      const to = dizhiFrom(from, 6);
      // Inner entries are bare codes, so their lines carry no `star`.
      return [
        ...zihuaInner.map((code) => ({ from, to, hua: huaOfCode(code), type: 'inner' as const })),
        ...zihuaOuter.map(({ star, code }) => ({
          from,
          to,
          hua: huaOfCode(code),
          type: 'outer' as const,
          star,
        })),
      ];
    })
    .filter((line) => !shown || shown.has(line.hua));
}

/**
 * Any unknown code counts as `lu`, even an empty one. A caller whose code may be empty must test
 * it first.
 */
export function huaOfCode(code: string): Hua {
  return CODE_MAP[code] ?? 'lu';
}

/** 三方四正 of a branch. */
export function sanFangFrom(dizhi: string): SanFang {
  return { from: dizhi, targets: [4, 8, 6].map((steps) => dizhiFrom(dizhi, steps)) };
}

/** 三方四正 of 命宫. */
export function sanFangOf(chart: ChartData | null, enabled: boolean): SanFang | null {
  // Null when switched off, without a chart, or when no palace is marked `ming`.
  const ming = enabled ? chart?.palaces.find((palace) => palace.ming) : undefined;
  return ming ? sanFangFrom(ming.dizhi) : null;
}

/**
 * 三合 is always on, and its stored value is not even read.
 */
export function sanFangEnabledOf(settings: Settings, panType: PanType): boolean {
  return panType === 'sanhe' || readSetting(settings, `mingpan.${panType}.showSanFangLine`);
}

function zihuaVisibleOf(settings: Settings, panType: PanType): boolean {
  return panType !== 'sanhe' || readSetting(settings, 'mingpan.sanhe.showzihua');
}

export function lineOverCenterTextOf(settings: Settings, panType: PanType): boolean {
  return panType === 'sihua' && readSetting(settings, 'mingpan.sihua.lineOverCenterText');
}

/**
 * The colour can be chosen on the 四化 plate only; the other styles ignore that setting.
 */
function zihuaLineColorOf(settings: Settings, panType: PanType): OverlayArgs['zihuaLineColor'] {
  return panType === 'sihua' ? readSetting(settings, 'mingpan.sihua.zihuaLineColor') : 'colorful';
}

function zihuaMarkOf(settings: Settings, panType: PanType): OverlayArgs['zihuaMark'] {
  return readSetting(settings, `mingpan.${panType}.zihuaMark`);
}

function zihuaSpreadOf(settings: Settings, panType: PanType): boolean {
  return panType === 'sihua' && readSetting(settings, 'mingpan.sihua.zihuaSpread');
}

/** Whether 身宫 is marked. */
export function panShowShen(settings: Settings, panType: PanType): boolean {
  return panType === 'sanhe' || readSetting(settings, `mingpan.${panType}.showShen`);
}

export function feiGongLieVisibleOf(settings: Settings): boolean {
  return readSetting(settings, 'mingpan.showFeiGongLie');
}

/** The branches that are shaded for 三方四正. */
export function shadowPalacesOf(settings: Settings, sanFang: SanFang | null): string[] {
  // Without a `SanFang` nothing is shaded, whatever the setting says.
  if (!sanFang || !readSetting(settings, 'mingpan.sanFangShowSpecial')) return [];
  return [sanFang.from, ...sanFang.targets];
}

/**
 * `zihuaLines` is filled even when `zihuaVisible` is false, so whoever draws must look at both.
 */
export function overlayArgsOf(
  chart: ChartData | null,
  settings: Settings,
  panType: PanType,
  fenxiang: string,
): OverlayArgs {
  return {
    zihuaLines: zihuaLinesOf(chart, panType, fenxiang),
    zihuaVisible: zihuaVisibleOf(settings, panType),
    zihuaLineColor: zihuaLineColorOf(settings, panType),
    zihuaMark: zihuaMarkOf(settings, panType),
    zihuaSpread: zihuaSpreadOf(settings, panType),
    shortMode: panType !== 'sihua',
  };
}
