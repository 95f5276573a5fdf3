import type { Solar } from '@vondrel/engine';
import type * as values from './settingValues';

/**
 * The records of the engine. Saved cases and open tabs contain `QimenChart` and `QimenPlateConfig`,
 * so names and order of their fields must not change.
 */

export type Maybe<T> = T | null | undefined;

export type Dun = 'yang' | 'yin';
export type JiXiong = 'ji' | 'xiong' | 'ping';
/**
 * The relation of one element to another: equal, generates, overcomes, is generated, is overcome.
 */
export type WuXingRelation = 'same' | 'sheng' | 'ke' | 'beiSheng' | 'beiKe';

export type ZiShi = 'nextDay' | 'currentDay';
export type AnGanMethod = (typeof values.QIMEN_AN_GAN_METHODS)[number];
export type GodStyle = (typeof values.QIMEN_GOD_STYLES)[number];
export type TianQin = (typeof values.QIMEN_TIAN_QIN)[number];
export type CenterGong = (typeof values.QIMEN_CENTER_GONG)[number];
export type RunAnchor = (typeof values.QIMEN_RUN_ANCHORS)[number];
export type RuMuMode = 'both' | 'zhi' | 'wuxing';
export type ChangShengMode = 'gan' | 'wuxing';
export type EarthAs = 'fire' | 'water';

export type KongToken = (typeof values.KONG_TOKENS)[number];
export type MaStarToken = (typeof values.MA_STAR_TOKENS)[number];
/** The same horses as the board names them. */
export type MaStar = 'hour' | 'month' | 'ding' | 'year' | 'day';

export interface FeiPanFlags {
  tianGanForward: boolean;
  shenForward: boolean;
  xingForward: boolean;
  menForward: boolean;
  centerMenIn: boolean;
}

/** The rules of calculation that a tab freezes. */
export interface QimenPlateConfig {
  jia: string;
  dish: string;
  juMethod: string;
  runDays: number;
  runAnchor: RunAnchor;
  ziShi: ZiShi;
  anGanMethod: AnGanMethod;
  godStyle: GodStyle;
  tianQin: TianQin;
  centerGong: CenterGong;
  maStars: MaStarToken[];
  kongWang: KongToken[];
  showAnZhi: boolean;
  showChangSheng: boolean;
  changShengMode: ChangShengMode;
  changShengEarthAs: EarthAs;
  showPatterns: boolean;
  palaceHintFullName: boolean;
  /** The setting's text, unparsed. */
  wangShuaiJson: string;
  ruMuMode: RuMuMode;
  feiPan: FeiPanFlags;
}

export interface QimenTab {
  id: string;
  name: string;
  /** YYYY-MM-DD HH:mm; moved by the steps of the board. */
  askTime: string;
  /** The ask time the tab was made with, for 复原. */
  baseAskTime: string;
  question: string;
  category: string;
  gender?: 'male' | 'female';
  plateKind: 'zhuanpan';
  config: QimenPlateConfig;
  /** The saved case. */
  savedUid?: string;
  /** The ask time of the saved case; the board may have been stepped since. */
  savedAskTime?: string;
  /** The rules of the saved case; missing if it has none. */
  savedConfig?: QimenPlateConfig;
  /**
   * The rules with which 应用设置 left the saved board, by its hour: the case may be saved again with
   * another one. A half-written note belongs to them until the saved board is back, also if further
   * rules are applied.
   */
  noteConfigs?: Readonly<Record<string, QimenPlateConfig>>;
  /** The same for all hours, in tabs stored by earlier builds. */
  noteConfig?: QimenPlateConfig;
  /**
   * The previous `savedUid`. The tab returns to it if the archive has that case and not the current
   * one.
   */
  lostUid?: string;
}

/** How the month's element (我) stands to the element of a star, door or stem. */
export type WangShuaiRelation = 'woSheng' | 'tongWo' | 'shengWo' | 'woKe' | 'keWo';
export type WangShuaiMap = Record<WangShuaiRelation, string>;
export type WangShuaiPreset = 'star_9' | 'month_wuxing' | 'custom';

export interface WangShuaiConfig {
  preset: WangShuaiPreset;
  bySubject: {
    star: WangShuaiMap;
    door: WangShuaiMap;
    /** For the heaven stem, and for the palace if `applyToGong` is set. */
    gan: WangShuaiMap;
    /** For the earth stem; if absent, it uses `gan`. */
    diGan?: WangShuaiMap;
  };
  stateOrder: string[];
  applyToGong: boolean;
  /** Without it, rows with the words of the stars are from before 1.0.0. */
  version: 2;
}

export interface ManualJu {
  dun: Dun;
  number: number;
}

export interface QimenInput {
  /** Local time. */
  askTime: Solar | Date;
  jia?: string;
  dish?: string;
  yinPan?: boolean;
  juMethod?: string;
  runDays?: number;
  runAnchor?: RunAnchor;
  manualJu?: ManualJu;
  manualJieQi?: string;
  ziShi?: ZiShi;
  trueSolarMinutes?: number;
  anGanMethod?: AnGanMethod;
  godStyle?: GodStyle;
  tianQin?: TianQin;
  centerGong?: CenterGong;
  maStars?: readonly MaStar[];
  kongWang?: Partial<Record<KongToken, boolean>>;
  shenShaPreset?: string;
  wangShuai?: WangShuaiConfig;
  ruMuMode?: RuMuMode;
  palaceHintFullName?: boolean;
  changShengMode?: ChangShengMode;
  changShengEarthAs?: EarthAs;
  showPatterns?: boolean;
  feiPan?: Partial<FeiPanFlags>;
}

/** 局. */
export interface JuInfo {
  dun: Dun;
  number: number;
  yuan: string;
  /** The 甲 or 己 day that heads the five days; empty for a bureau set by hand. */
  fuTou: string;
  method: string;
  label: string;
  chaoJie: string | null;
  chaoJieDays: number | null;
  note?: string;
  /** The label that a saved case had before the rule of its method was changed. */
  former?: string;
}

/** 六仪击刑. */
export interface JiXingRow {
  yi: string;
  xingGong: number;
  note: string;
}

export type RuMuBasis = 'zhi' | 'wuxing';

/** 三奇入墓. */
export interface RuMuRow {
  qi: string;
  muGong: number;
  zhi: string;
  bases: RuMuBasis[];
}

export interface QimenPalace {
  gong: number;
  gua: string;
  direction: string;
  element: string;
  zhi: string[];
  shen: string | null;
  xing: string | null;
  men: string | null;
  tianGan: string | null;
  diGan: string | null;
  /** Of the centre only: the palace it lodges with. */
  jiGong: number | null;
  anGan: string | null;
  anZhi: string | null;
  isZhiFu: boolean;
  isZhiShi: boolean;
  kongWang: boolean;
  kongSources: KongToken[];
  maXing: string[];
  jiXiong: JiXiong;
  changSheng?: { tian: string | null; di: string | null };
  menGongSiXiang?: string | null;
  jiXing?: JiXingRow | null;
  ruMu?: RuMuRow | null;
  patterns?: { name: string; kind: JiXiong; source: string }[];
}

export interface QimenTimeInfo {
  solar: string;
  lunar: string;
  yearGanZhi: string;
  monthGanZhi: string;
  dayGanZhi: string;
  hourGanZhi: string;
  jieQi: string;
  jieQiTime: string;
  daysFromJieQi: number;
}

export interface QimenApplied {
  juMethod: string;
  runDays?: number;
  runAnchor?: RunAnchor;
  anGanMethod: AnGanMethod;
  godStyle: GodStyle;
  shenShaPreset?: string;
  palaceHintFullName: boolean;
  centerGong: CenterGong;
  tianQin: TianQin;
  wangShuai: WangShuaiConfig;
  ruMuMode: RuMuMode;
}

export interface QimenChart {
  engineVersion: string;
  jia: string;
  dish: string;
  yinPan: boolean;
  applied: QimenApplied;
  timeInfo: QimenTimeInfo;
  ju: JuInfo;
  zhiFuZhiShi: {
    xing: string;
    yuanGong: number;
    luoGong: number;
    men: string;
    menYuanGong: number;
    menLuoGong: number;
  };
  /** 六仪 of the hour's 旬. */
  xunShou: string;
  xunKong: Record<KongToken, string[]>;
  palaces: QimenPalace[];
  maXing: {
    yiMa: string | null;
    tianMa: string | null;
    dingMa: string | null;
    yearMa: string | null;
    dayMa: string | null;
  };
  shenSha: never[];
  trace: {
    jieQi: string;
    yuan: string;
    fuTou: string;
    method: string;
    dun: Dun;
    yuanFromFuTou: string;
    daysFromJieQi: number;
    hoursFromJieQi: number;
  };
}

export type KeYingKind = 'GAN_GAN' | 'STAR_DOOR' | 'GAN_DOOR' | 'GAN_STAR';

/** 克应. Name and grade are empty if it follows from the elements alone. */
export interface KeYingItem {
  readonly kind: KeYingKind;
  readonly key: string;
  readonly name: string;
  readonly jiXiong: JiXiong;
  readonly gradeText: string;
  readonly text: string;
  readonly source: 'UNVERIFIED' | 'DERIVED';
}

/** The 克应 of one palace. */
export interface KeYingSlots {
  ganGan?: KeYingItem;
  ganDoor?: KeYingItem;
  ganStar?: KeYingItem;
  starDoor?: KeYingItem;
}

export type RelationDirection = 'in' | 'out' | 'both';

export interface RelationItem {
  type: string;
  /** Seen from the subject of the edge. */
  direction: RelationDirection;
  note: string;
  keYing?: KeYingItem;
}

/** One part of a palace. */
export interface RelationNode {
  kind: 'palace' | 'tiangan' | 'digan' | 'door' | 'star';
  label: string;
  element: string;
  wangShuai?: string;
}

export interface PalaceEdge {
  target: RelationNode;
  /** Strongest first. */
  items: RelationItem[];
  relations: string[];
  dominant: string;
  /** The first note names both ends, such as 边：开门 → 坎1宫. */
  notes: string[];
}

export interface PalaceRelations {
  gong: number;
  edges: PalaceEdge[];
  notes: string[];
}

/** 凶象. */
export interface PalacePattern {
  type: string;
  label: string;
  note: string;
  source: 'UNVERIFIED' | 'DERIVED';
}

export interface KeYingHit {
  kind: KeYingKind;
  item: KeYingItem;
  /** `ji` for the centre's earth stem, which lodges in the palace. */
  from: 'self' | 'ji';
}

export interface PalaceDetail extends KeYingSlots {
  gong: QimenPalace;
  edges: PalaceEdge[];
  patterns: PalacePattern[];
  keYingHit: KeYingHit[];
}
