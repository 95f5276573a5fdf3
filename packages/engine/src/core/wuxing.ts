export enum WuXingEnum {
  JIN = 0,
  MU = 1,
  SHUI = 2,
  HUO = 3,
  TU = 4,
}

export interface WuXingRecord {
  readonly code: string;
  desc(): string;
}

const element = (code: string, text: string): WuXingRecord => ({ code, desc: () => text });

export const WIXING_JIN = element('WIXING_JIN', '金');
export const WIXING_MU = element('WIXING_MU', '木');
export const WIXING_SHUI = element('WIXING_SHUI', '水');
export const WIXING_HUO = element('WIXING_HUO', '火');
export const WIXING_TU = element('WIXING_TU', '土');

/** 相生: each element and the one that it generates. */
export const XIANG_SHENG: ReadonlyMap<WuXingRecord, WuXingRecord> = new Map([
  [WIXING_JIN, WIXING_SHUI],
  [WIXING_SHUI, WIXING_MU],
  [WIXING_MU, WIXING_HUO],
  [WIXING_HUO, WIXING_TU],
  [WIXING_TU, WIXING_JIN],
]);

/** 相克: each element and the one that it overcomes. */
export const XIANG_KE: ReadonlyMap<WuXingRecord, WuXingRecord> = new Map([
  [WIXING_JIN, WIXING_MU],
  [WIXING_MU, WIXING_TU],
  [WIXING_TU, WIXING_SHUI],
  [WIXING_SHUI, WIXING_HUO],
  [WIXING_HUO, WIXING_JIN],
]);

const byName = (pairs: ReadonlyMap<WuXingRecord, WuXingRecord>): ReadonlyMap<string, string> =>
  new Map([...pairs].map(([one, other]) => [one.desc(), other.desc()]));

/** 相生 and 相克 by the names of the elements. */
export const SHENG_BY_NAME = byName(XIANG_SHENG);
export const KE_BY_NAME = byName(XIANG_KE);
