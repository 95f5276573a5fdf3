import type { CharType } from '@vondrel/engine';
import type { PersonInput } from '../../birth/types';
import type { PlateSettings } from '../../settings/types';

/** 禄 权 科 忌 */
export type Hua = 'lu' | 'quan' | 'ke' | 'ji';
export type LayerKey = 'benming' | 'daxian' | 'liunian' | 'liuyue' | 'liuri' | 'liushi';
/** Element of a stem; empty when unknown. */
export type WuXing = 'jin' | 'mu' | 'shui' | 'huo' | 'tu' | '';

/** The user's star brightness: star code (`S_ZI_WEI`) → branch code (`ZI`) → status. */
export type MiaoWangMap = Readonly<Record<string, Readonly<Record<string, string>>>>;

export interface ChartStar {
  name: string;
  /** 1 (the fourteen main stars) … 6 */
  level: number;
  type: 'ji' | 'xiong' | 'middle';
  /** Brightness; the empty text hides it, as null does. */
  status: string | null;
  code: string;
  /** Transformation by the birth-year stem. */
  hua?: Hua;
}

/** A transformed star with the engine's code "A" … "D". */
export interface StarHuaCode {
  star: string;
  code: string;
}

export interface LiuYaoStar {
  /** 0 natal … 5 hour */
  layer: number;
  name: string;
}

/** One palace of a chart. The `…Hua` lists and those in `hua` cover its first six stars. */
export interface ChartPalace {
  dizhi: string;
  ganzhi: string;
  /** Natal name: 命宫, 兄弟, 夫妻 … */
  name: string;
  /** 身宫 */
  shen: boolean;
  ming: boolean;
  /** Cell of the 4 × 4 board, 1 … 4. */
  gridCol: number;
  gridRow: number;
  /** Every star of the palace in placement order. `mainStarsOf` finds the 主星 among them. */
  mainStars: ChartStar[];
  /** Names of the stars of level 4 and more. */
  subStars: string[];
  /** Ages of the palace's decade, such as 2-11. */
  ageRange: string | null;
  daxianName: string | null;
  /** 来因宫 */
  laiYin: boolean;
  shengNianHua: (Hua | null)[];
  mingHua: (Hua | null)[];
  boshiStar: string | null;
  jiangQianStar: string | null;
  liunianStar: string | null;
  zhangSheng: string | null;
  xiaoXianName: string | null;
  /** Codes of the transformations that this palace's stem gives to stars of the opposite palace. */
  zihuaInner: string[];
  /** Transformations that this palace's stem gives to its own stars. */
  zihuaOuter: StarHuaCode[];
  /** Transformations that the opposite palace's stem gives to this palace's stars. */
  zihuaInnerNamed: StarHuaCode[];
  hua: Record<LayerKey, (Hua | null)[]>;
  /** The palace's name in each layer that is laid; other layers are absent. */
  layerName: Partial<Record<LayerKey, string>>;
  /** Flowing stars of every layer down to the shown one. */
  liuYao: LiuYaoStar[];
  liunianAges: number[];
  xiaoXianAges: number[];
  liuyueGanZhi: string | null;
  /** Month name · stem and branch. */
  liuyueShow: string | null;
  currentDaXian: boolean;
  palaceShowYear: number | null;
  palaceShowAge: number | null;
  liunianPalaceName: string | null;
  liuyuePalaceName: string | null;
  /** Month name and the month's stem. */
  palaceShowLiuYueDesc: string | null;
}

export interface PalaceBrief {
  dizhi: string;
  tianGan: string;
  starNames: string[];
  zihuaInner: string[];
  zihuaOuter: StarHuaCode[];
}

export interface ChartDaxian {
  /** Position in age order, from 1. */
  idx: number;
  /** First and last age, such as 2-11. */
  age: string;
  ganzhi: string;
  /** Natal name of the decade's palace. */
  name: string;
  dizhi: string;
  years: number[];
}

export interface ChartPillar {
  gz: string;
  /** Element of the stem. */
  wx: WuXing;
}

export interface ChartCenterInfo {
  name: string;
  /** 阳男, 阴女 … */
  typeDesc: string;
  wuxingju: string;
  sevenStarFixed: string;
  ziDou: string;
  mingzhu: string;
  shenzhu: string;
  /** True solar time, YYYY-MM-DD HH:MM:SS; empty without a longitude. */
  localTimeDate: string;
  /** The entered moment as a solar date, in the same form. */
  clockTime: string;
  lunarDateCn: string;
  /** Year, month, day, hour. */
  bazi: ChartPillar[];
  /** Why this lunar date or these pillars differ from the archive and the BaZi chart. */
  reasons: string[];
}

/** A Zi Wei chart as it is drawn: plain data, independent of the engine. */
export interface ChartData {
  person: PersonInput;
  panType: CharType;
  /** Twelve, 子 … 亥. */
  palaces: ChartPalace[];
  /** The same twelve in short. */
  palaceBrief: PalaceBrief[];
  /** In age order. */
  daxian: ChartDaxian[];
  /** 童限: the years before the first decade. */
  tongXianYears: number[];
  center: ChartCenterInfo;
  /** The time layer that is laid. */
  layer: LayerState;
  /** The settings by which the chart was arranged. */
  rules: PlateSettings;
}

/** The time layer shown; a deeper layer keeps the choices above it. */
export interface LayerState {
  layer: LayerKey;
  /** Index into `ChartData.daxian`; −1 is 童限. */
  daxianIdx: number | null;
  liunianYear: number | null;
  /** Lunar month 1 … 12. */
  liuyue: number | null;
  /** Lunar day 1 … 30. */
  liuri: number | null;
  /** 1 (子) … 12 (亥). */
  liushi: number | null;
}

export const DEFAULT_LAYER: Readonly<LayerState> = {
  layer: 'benming',
  daxianIdx: null,
  liunianYear: null,
  liuyue: null,
  liuri: null,
  liushi: null,
};

/** The time layer to which a hot spot of a palace leads. */
export type LayerJump =
  | { kind: 'benming' }
  /** Without a branch: back to the decade of the current selection. */
  | { kind: 'daxian'; dizhi?: string }
  | { kind: 'liunian'; year: number };

/** A self-transformation (自化) from a palace towards its opposite. */
export interface ZihuaLine {
  from: string;
  to: string;
  hua: Hua;
  type: 'inner' | 'outer';
  /** The transformed star, of outer lines only. */
  star?: string;
}

/** 三方四正: the palace of 命宫 and the branches 4, 8 and 6 places on. */
export interface SanFang {
  from: string;
  targets: string[];
}

/** What the board's overlay has to draw. */
export interface OverlayArgs {
  zihuaLines: ZihuaLine[];
  zihuaVisible: boolean;
  zihuaLineColor: 'red' | 'colorful';
  zihuaMark: 'hanzi' | 'letter' | 'none';
  zihuaSpread: boolean;
  /** Short arrows in place of full lines. */
  shortMode: boolean;
}
