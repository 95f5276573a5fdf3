/*
 * Gives the Chinese labels for the tokens of the qimen rules. The tokens are imported as types
 * only, so nothing of the package is loaded for them at run time, and a token added there fails to
 * compile until it has a label.
 */
import type {
  AnGanMethod,
  CenterGong,
  GodStyle,
  KongToken,
  MaStarToken,
  TianQin,
} from '@vondrel/qimen';

/** The labels of the values that the rules of a qimen board can have. */

export const MA_STAR_TEXTS: Record<MaStarToken, string> = {
  yi: '驿马',
  tian: '天马（月马）',
  ding: '丁马',
  year: '年马',
  day: '日马',
};

export const KONG_TEXTS: Record<KongToken, string> = {
  year: '年空',
  month: '月空',
  day: '日空',
  hour: '时空',
};

export const AN_GAN_TEXTS: Record<AnGanMethod, string> = {
  MEN_DI_PAN: '八门对应的地盘',
  FEI_GONG: '飞宫法',
  GONG_FROM8: '固定8宫起',
  NONE: '不排暗干',
};

export const GOD_STYLE_TEXTS: Record<GodStyle, string> = {
  yin_yang_split: '阳勾陈朱雀/阴白虎玄武',
  gouchen_zhuque: '恒勾陈朱雀',
  baihu_xuanwu: '恒白虎玄武',
};

export const TIAN_QIN_TEXTS: Record<TianQin, string> = {
  with_rui: '随天芮',
  qin_rui_in_kun: '坤宫写禽芮',
  qin_only: '只出禽',
};

/**
 * Here 'none' is a choice like the others and needs its label too.
 */
export const CENTER_GONG_TEXTS: Record<CenterGong, string> = {
  kun2: '寄坤2宫',
  gen8: '寄艮8宫',
  yin_yang: '阳坤2/阴艮8',
  none: '不寄',
};
