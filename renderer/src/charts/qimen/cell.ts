import {
  configOf,
  GAN_WUXING,
  GONG_INFO,
  type KongToken,
  MEN_HOME_9,
  monthOf,
  type QimenChart,
  type QimenPalace,
  STAR_HOME,
  wangShuaiWord,
} from '@vondrel/qimen';
import { jiTipOf } from './lodging';

/** The texts of one palace of the board. Missing ones are empty. */
export interface PalaceView {
  gong: number;
  gua: string;
  direction: string;
  element: string;
  zhiLabel: string;
  isCenter: boolean;
  /** The centre of a flying plate, which has a star, a door or a god of its own. */
  centerLayers: boolean;
  shen: string;
  xing: string;
  men: string;
  shenShort: string;
  xingShort: string;
  menShort: string;
  tianGan: string;
  diGan: string;
  anGan: string;
  anZhi: string;
  isZhiFu: boolean;
  isZhiShi: boolean;
  kongSources: readonly KongToken[];
  maXing: readonly string[];
  wsStar: string;
  wsDoor: string;
  wsGan: string;
  csTian: string;
  menGongPo: string;
  jiXingMark: string;
  ruMuMark: string;
  /** Of the centre only: with which palace it lodges. */
  jiTip: string;
}

const elementOfHome = (gong: number | undefined) => GONG_INFO[gong ?? 0]?.element;

/** The element of the palace where the star is at home. */
export function elementOfStar(xing: string): string | undefined {
  const home = elementOfHome(STAR_HOME.get(xing.slice(0, 2)));
  return home ?? (xing.includes('禽') ? '土' : undefined);
}

export function elementOfMen(men: string): string | undefined {
  return elementOfHome(MEN_HOME_9.get(men));
}

type Prosperity = (subject: 'star' | 'door' | 'gan', element: string | undefined) => string;

/** 旺衰 by the month and by the rules that the board was cast with. */
export function makeWangShuai(chart: QimenChart, on: boolean): Prosperity {
  const month = monthOf(chart)?.wuXing;
  if (!on || !month || !chart.applied?.wangShuai) return () => '';
  const config = configOf(chart, null);
  return (subject, element) => wangShuaiWord(subject, element, month, config) ?? '';
}

/** 寅/丑 */
function zhiLabelOf(zhis: readonly string[]): string {
  return zhis.toReversed().join('/');
}

/** A door by its first character, a star and a god by their last. */
function shortNameOf(name: string): string {
  return name.endsWith('门') ? name.charAt(0) : name.slice(-1);
}

/** An old saved board may lack any of these fields. */
export function buildCell(
  chart: QimenChart,
  palace: Partial<QimenPalace> | undefined,
  gong: number,
  wangShuai: Prosperity,
): PalaceView {
  const { gua = '中', direction = '', element = '土', zhi = [] } = GONG_INFO[gong] ?? {};
  const shen = palace?.shen ?? '';
  const xing = palace?.xing ?? '';
  const men = palace?.men ?? '';
  const tianGan = palace?.tianGan ?? '';
  const isCenter = gong === 5;
  const siXiang = palace?.menGongSiXiang ?? '';
  return {
    gong,
    gua,
    direction,
    element,
    zhiLabel: zhiLabelOf(palace?.zhi ?? zhi),
    isCenter,
    centerLayers: isCenter && Boolean(shen || xing || men),
    shen,
    xing,
    men,
    shenShort: shortNameOf(shen),
    xingShort: shortNameOf(xing),
    menShort: shortNameOf(men),
    tianGan,
    diGan: palace?.diGan ?? '',
    anGan: palace?.anGan ?? '',
    anZhi: palace?.anZhi ?? '',
    isZhiFu: palace?.isZhiFu === true,
    isZhiShi: palace?.isZhiShi === true,
    kongSources: palace?.kongSources ?? [],
    maXing: palace?.maXing ?? [],
    wsStar: wangShuai('star', elementOfStar(xing)),
    wsDoor: wangShuai('door', elementOfMen(men)),
    wsGan: wangShuai('gan', GAN_WUXING.get(tianGan)),
    csTian: palace?.changSheng?.tian ?? '',
    menGongPo: siXiang === '迫' || siXiang === '制' ? siXiang : '',
    jiXingMark: palace?.jiXing ? '刑' : '',
    ruMuMark: palace?.ruMu ? '墓' : '',
    jiTip: isCenter ? jiTipOf(chart, palace) : '',
  };
}
