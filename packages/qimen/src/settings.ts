import type { RuMuMode, ZiShi } from './types';

/** Settings as stored: key to text. A missing key and the empty text mean the default. */
export type QimenSettings = Readonly<Record<string, string | undefined>> | null | undefined;

export const QIMEN_SETTING_KEYS = {
  defaultMode: 'qimen.defaultMode',
  defaultDish: 'qimen.defaultDish',
  juMethod: 'qimen.juMethod',
  runDays: 'qimen.runDays',
  runAnchor: 'qimen.runAnchor',
  ziShi: 'qimen.zishi',
  anGanMethod: 'qimen.anGanMethod',
  showAnZhi: 'qimen.showAnZhi',
  palaceHintFullName: 'qimen.palaceHintFullName',
  maStars: 'qimen.maStars',
  kongWang: 'qimen.kongWang',
  godStyle: 'qimen.zhuanpan.godStyle',
  tianQin: 'qimen.zhuanpan.tianQin',
  centerGong: 'qimen.zhuanpan.centerGong',
  feiPanTianGanForward: 'qimen.feipan.tianGanForward',
  feiPanShenForward: 'qimen.feipan.shenForward',
  feiPanXingForward: 'qimen.feipan.xingForward',
  feiPanMenForward: 'qimen.feipan.menForward',
  feiPanCenterMenIn: 'qimen.feipan.centerMenIn',
  showChangSheng: 'qimen.showChangSheng',
  showMenGongPo: 'qimen.showMenGongPo',
  showWangShuai: 'qimen.showWangShuai',
  showPatterns: 'qimen.showPatterns',
  palaceColor: 'qimen.palaceColor',
  wuxingColor: 'qimen.wuxingColor',
  showGongTip: 'qimen.showGongTip',
  gongHover: 'qimen.gongHover',
  showGua: 'qimen.showGua',
  showDiZhi: 'qimen.showDiZhi',
  boardAnGan: 'qimen.board.anGan',
  boardShowJiLine: 'qimen.board.showJiLine',
  palaceTab: 'qimen.palace.tab',
  dock: 'qimen.dock',
  wangShuai: 'qimen.wangShuai',
  changShengEarthAs: 'qimen.changSheng.earthAs',
  changShengMode: 'qimen.changSheng.mode',
  ruMuMode: 'qimen.ruMuMode',
} as const;

export function qimenStr(settings: QimenSettings, key: string, def: string): string {
  return settings?.[key] || def;
}

/** A switch is on for exactly "1" and "true". */
export function qimenOn(settings: QimenSettings, key: string, def = '0'): boolean {
  return ['1', 'true'].includes(qimenStr(settings, key, def));
}

export function qimenNum(settings: QimenSettings, key: string, def: number): number {
  const text = qimenStr(settings, key, '').trim();
  const value = Number(text);
  return text && Number.isFinite(value) ? value : def;
}

/** The tokens of a comma-separated text, in their stored order. */
export function qimenList(settings: QimenSettings, key: string, def: readonly string[]): string[] {
  const tokens = qimenStr(settings, key, '')
    .split(',')
    .map((token) => token.trim())
    .filter(Boolean);
  return tokens.length > 0 ? tokens : [...def];
}

export function pickTokens<T extends string>(
  settings: QimenSettings,
  key: string,
  def: readonly T[],
  allowed: readonly T[],
): T[] {
  const known = qimenList(settings, key, def).flatMap(
    (token) => allowed.find((value) => value === token) ?? [],
  );
  return known.length > 0 ? known : [...def];
}

export function resolveRuMuMode(settings: QimenSettings): RuMuMode {
  const mode = qimenStr(settings, QIMEN_SETTING_KEYS.ruMuMode, 'both');
  return mode === 'zhi' || mode === 'wuxing' ? mode : 'both';
}

/** Qimen has a late-zi rule of its own, apart from that of the birth charts. */
export function resolveQimenZiShi(settings: QimenSettings): {
  value: ZiShi;
  source: 'qimen' | 'default';
} {
  const text = qimenStr(settings, QIMEN_SETTING_KEYS.ziShi, '');
  if (!text.trim()) return { value: 'nextDay', source: 'default' };
  return { value: text === 'currentDay' ? text : 'nextDay', source: 'qimen' };
}
