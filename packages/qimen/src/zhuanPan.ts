import { type GongMap, invertDiPan } from './diPan';
import { modulo } from './ganZhi';
import {
  BA_SHEN_ORDER,
  gongShift,
  RING_MEN,
  RING_ORDER,
  RING_STARS,
  ringIndexOf,
  ringShift,
} from './palaces';
import type { PanInput, PanResult } from './plate';
import type { CenterGong, Dun, GodStyle, TianQin } from './types';

export function homeStarOf(gong: number): string {
  return RING_STARS[ringIndexOf(gong)] ?? '天禽';
}

export function homeMenOf(gong: number): string {
  return RING_MEN[ringIndexOf(gong)] ?? '死门';
}

/** 天禽 has no palace of its own on the ring: it goes with 天芮. */
export function applyTianQin(xing: string, tianQin: TianQin, gong: number): string {
  if (xing !== '天芮') return xing;
  const names: Record<TianQin, string> = {
    with_rui: '天芮天禽',
    qin_rui_in_kun: gong === 2 ? '天禽天芮' : '天芮天禽',
    qin_only: '天禽',
  };
  return names[tianQin] ?? names.with_rui;
}

/** 值使 moves by palace number through the centre, one step per hour of the 旬. */
export function zhiShiMenLuoGong(start: number, xunIndex: number, dun: Dun): number {
  const steps = xunIndex - 1;
  return gongShift(start, dun === 'yang' ? steps : -steps);
}

/** Moves each name from its home palace `delta` places on along the ring. */
function atRing(home: readonly string[], delta: number): Record<number, string> {
  return Object.fromEntries(RING_ORDER.map((gong, k) => [gong, home[modulo(k - delta, 8)] ?? '']));
}

function ringStepsBetween(from: number, to: number): number {
  return ringIndexOf(to) - ringIndexOf(from);
}

/** The palace where the centre lodges; undefined for `none`. */
export function resolveCenterGong(centerGong: CenterGong, dun: Dun): number | undefined {
  const homes: Record<CenterGong, number | undefined> = {
    kun2: 2,
    gen8: 8,
    yin_yang: dun === 'yang' ? 2 : 8,
    none: undefined,
  };
  return centerGong in homes ? homes[centerGong] : homes.kun2;
}

export function resolveBaShen(slot: string, dun: Dun, godStyle: GodStyle): string {
  const styles: Record<GodStyle, boolean> = {
    yin_yang_split: dun === 'yang',
    gouchen_zhuque: true,
    baihu_xuanwu: false,
  };
  const yangNames = styles[godStyle] ?? styles.yin_yang_split;
  if (slot === 'gouchen') return yangNames ? '勾陈' : '白虎';
  if (slot === 'zhuque') return yangNames ? '朱雀' : '玄武';
  return slot;
}

/** The gods from 值符 on, clockwise in a yang dun. */
function baShenAtRing(zhiFuLuoGong: number, dun: Dun, godStyle: GodStyle): GongMap {
  return Object.fromEntries(
    BA_SHEN_ORDER.map((slot, s) => [
      ringShift(zhiFuLuoGong, dun === 'yang' ? s : -s),
      resolveBaShen(slot, dun, godStyle),
    ]),
  );
}

/**
 * 转盘. That 天禽 is never 值符, and does not carry its stem, is meant
 * (docs/rules-of-the-craft.md).
 */
export function calcZhuanPan(input: PanInput): PanResult {
  const { dun, diPan, centerGong, tianQin, godStyle } = input;
  const gongOf = invertDiPan(diPan);
  const jiGong = resolveCenterGong(centerGong, dun);
  // 值符 and 值使 cannot stay in the centre, even where its stem lodges nowhere.
  const outer = (gong: number): number => (gong === 5 ? (jiGong ?? 2) : gong);

  const xunShouGong = gongOf.get(input.xunShouYi) ?? 5;
  const fuGong = outer(xunShouGong);
  const hourGong = input.hourGan === '甲' ? xunShouGong : (gongOf.get(input.hourGan) ?? fuGong);
  const further = input.zhiFuAnchor === 'nextGong' && hourGong !== 5;
  const fuLuoGong = outer(further ? gongShift(hourGong, 1) : hourGong);
  const delta = ringStepsBetween(fuGong, fuLuoGong);

  const xingAt = atRing(RING_STARS, delta);
  for (const gong of RING_ORDER) xingAt[gong] = applyTianQin(xingAt[gong] ?? '', tianQin, gong);
  const tianGanAt = atRing(
    RING_ORDER.map((gong) => diPan[gong] ?? ''),
    delta,
  );
  tianGanAt[5] = (jiGong ? tianGanAt[jiGong] : diPan[5]) ?? '';

  const menLuoGong = outer(zhiShiMenLuoGong(xunShouGong, input.xunIndex, dun));
  return {
    jiGong,
    zhiFu: { xing: homeStarOf(fuGong), yuanGong: fuGong, luoGong: fuLuoGong },
    zhiShi: { men: homeMenOf(fuGong), yuanGong: fuGong, luoGong: menLuoGong },
    tianGanAt,
    xingAt,
    menAt: atRing(RING_MEN, ringStepsBetween(fuGong, menLuoGong)),
    shenAt: baShenAtRing(fuLuoGong, dun, godStyle),
  };
}
