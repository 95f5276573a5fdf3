import { gongShift, JIU_GONG_ORDER, QI_YI_ORDER } from './palaces';
import type { Dun } from './types';

/** What stands in each palace from 1 to 9; undefined for an empty palace. */
export type GongMap = Readonly<Record<number, string | undefined>>;

/** 地盘: 戊 stands in the palace of the bureau's number, the others follow by palace number. */
export function calcDiPan(dun: Dun, juNumber: number): GongMap {
  const start = Math.min(Math.max(Math.floor(juNumber), 1), 9);
  const step = dun === 'yang' ? 1 : -1;
  return Object.fromEntries(QI_YI_ORDER.map((gan, i) => [gongShift(start, i * step), gan]));
}

export function invertDiPan(diPan: GongMap): ReadonlyMap<string | undefined, number> {
  return new Map(JIU_GONG_ORDER.map((gong) => [diPan[gong], gong]));
}
