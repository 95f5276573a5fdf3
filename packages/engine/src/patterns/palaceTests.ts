import { add, type DizhiRecord } from '../core/dizhi';
import type { OrEmpty } from '../core/utils';
import type { Palace } from '../ziwei/palace';
import type { StarDecorateRecord } from '../ziwei/starDecorateTable';
import type { StarInfo } from '../ziwei/starInfo';
import { StarLevelEnum } from '../ziwei/stars';
import type { PalaceMap } from './chartPattern';

/*
 * Questions that the pattern detectors ask about a chart. Stars are found by name, and a missing
 * palace counts as one without stars.
 */

const SHA_HARD_NAMES: readonly string[] = ['擎羊', '陀罗', '火星', '铃星'];
const SHA_KONG_NAMES: readonly string[] = ['地空', '地劫'];

const starOf = (palace: Palace | undefined, name: string): StarInfo | undefined =>
  palace?.starInfoList.find(({ star }) => star.name === name);

export const hasStar = (palace: Palace | undefined, name: string): boolean =>
  starOf(palace, name) !== undefined;

export function findStarPalace(palaceMap: PalaceMap, starName: string): Palace | undefined {
  return [...palaceMap.values()].find((palace) => hasStar(palace, starName));
}

/** The palace in which both stars stand. */
export function sharedPalace(palaceMap: PalaceMap, one: string, other: string): Palace | undefined {
  const palace = findStarPalace(palaceMap, one);
  return hasStar(palace, other) ? palace : undefined;
}

/** The fourteen main stars that stand in a palace. */
export const getMainStars = (palace: Palace): StarInfo[] =>
  palace.starInfoList.filter(({ star }) => star.starLevel === StarLevelEnum.ONE);

/** Without a brightness a star is neither bright nor dim. */
export const isBright = (palace: Palace | undefined, starName: string): boolean =>
  /[庙旺]/.test(starOf(palace, starName)?.starStatus ?? '');

export const isDim = (palace: Palace | undefined, starName: string): boolean =>
  /[陷不]/.test(starOf(palace, starName)?.starStatus ?? '');

/** The transformation that the birth year gives a star of the palace. */
export const starSiHua = (
  palace: Palace | undefined,
  starName: string,
): OrEmpty<StarDecorateRecord> => starOf(palace, starName)?.shengNianStarDecorate ?? {};

const countOf = (palace: Palace, names: readonly string[]): number =>
  palace.starInfoList.filter(({ star }) => names.includes(star.name)).length;

/** How many of 擎羊 陀罗 火星 铃星 stand in a palace. */
export const shaCount = (palace: Palace): number => countOf(palace, SHA_HARD_NAMES);

export const hasKongJie = (palace: Palace): boolean => countOf(palace, SHA_KONG_NAMES) > 0;

/** 三方四正: the palace itself and those 4, 8 and 6 branches on. */
function getSanFangSiZheng(palaceMap: PalaceMap, mingDizhi: DizhiRecord): Palace[] {
  return [0, 4, 8, 6].flatMap((steps) => palaceMap.get(add(mingDizhi, steps)) ?? []);
}

export const isInSanFang = (
  palaceMap: PalaceMap,
  mingDizhi: DizhiRecord,
  palace: Palace | undefined,
): palace is Palace =>
  palace !== undefined && getSanFangSiZheng(palaceMap, mingDizhi).includes(palace);

const sanFangStars = (palaceMap: PalaceMap, mingDizhi: DizhiRecord): StarInfo[] =>
  getSanFangSiZheng(palaceMap, mingDizhi).flatMap(({ starInfoList }) => starInfoList);

/** The names of all stars in 三方四正. */
export function sanFangAllStars(palaceMap: PalaceMap, mingDizhi: DizhiRecord): Set<string> {
  return new Set(sanFangStars(palaceMap, mingDizhi).map(({ star }) => star.name));
}

/** The codes of the birth year's transformations in 三方四正. */
export function sanFangSiHua(palaceMap: PalaceMap, mingDizhi: DizhiRecord): Set<string> {
  return new Set(
    sanFangStars(palaceMap, mingDizhi).flatMap((info) => info.shengNianStarDecorate.code ?? []),
  );
}

export function sanFangShaCount(palaceMap: PalaceMap, mingDizhi: DizhiRecord): number {
  return getSanFangSiZheng(palaceMap, mingDizhi).reduce((sum, each) => sum + shaCount(each), 0);
}

/** The two palaces that flank (夹) a branch. */
function getJiaPalaces(palaceMap: PalaceMap, dizhi: DizhiRecord) {
  return { prev: palaceMap.get(add(dizhi, -1)), next: palaceMap.get(add(dizhi, 1)) };
}

/** The palaces of the two stars, when these flank the branch. */
export function flankOf(
  palaceMap: PalaceMap,
  dizhi: DizhiRecord,
  one: string,
  other: string,
): [one: Palace, other: Palace] | undefined {
  const { prev, next } = getJiaPalaces(palaceMap, dizhi);
  if (!prev || !next) return undefined;
  if (hasStar(prev, one) && hasStar(next, other)) return [prev, next];
  return hasStar(prev, other) && hasStar(next, one) ? [next, prev] : undefined;
}

/** The texts of the conditions that hold. */
export function holding(...conditions: readonly [holds: boolean, text: string][]): string[] {
  return conditions.filter(([holds]) => holds).map(([, text]) => text);
}
