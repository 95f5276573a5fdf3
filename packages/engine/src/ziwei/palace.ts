/*
 * Stores what a chart knows about one branch: its stars and their marks, the ages and years of its
 * limits, and the names and flowing stars of each time layer. Other code fills it step by step, so
 * a palace starts out empty, with `{}`, 0, empty text or an empty list for what is not yet known.
 * The clear methods remove what a time layer has put here and leave the natal data alone.
 * Self-transformations are held twice, in a map by star and in a flat list, and the adders keep
 * the two together.
 */
import type { DizhiRecord } from '../core/dizhi';
import type { TianGanRecord } from '../core/tiangan';
import type { OrEmpty } from '../core/utils';
import type { ZhangShengRecord } from '../core/zhangSheng';
import type { DaxianPalaceLayer } from './daxianPalaceLayer';
import { PalaceLayerEnum } from './palaceLayer';
import type { PalaceNameRecord } from './palaceName';
import type { ShowLiuyueInfo } from './showLiuyueInfo';
import type { StarDecorateRecord } from './starDecorateTable';
import { StarInfo } from './starInfo';
import type { LiuStarRecord, StarRecord } from './stars';

/** One of the twelve palaces of a chart. */
export class Palace {
  /** In the order of placement, which the board shows. */
  starInfoList: StarInfo[] = [];
  /**
   * `{}` stands for no star, so its fields read as undefined and need no null check first.
   */
  boshiStar: OrEmpty<StarRecord> = {};
  liunianStar: OrEmpty<StarRecord> = {};
  jiangQianStar: OrEmpty<StarRecord> = {};
  /** First age of the decade; 0 until there is one. */
  starAge = 0;
  endAge = 0;
  startYear = 0;
  endYear = 0;
  currentDaXian = false;
  tianGan: OrEmpty<TianGanRecord> = {};
  zhangSheng: OrEmpty<ZhangShengRecord> = {};
  /** 来因宫 */
  laiYin = false;
  /** 身宫 */
  shen = false;
  /** The year and the age that a decade shows here; 0 for none. */
  palaceShowYear = 0;
  palaceShowAge = 0;
  palaceShowLiuyue: OrEmpty<ShowLiuyueInfo> = {};
  /** Lunar days of the month layer. */
  palaceShowLiurisLit: number[] = [];
  /** Hour numbers of the day layer, 1 for 子. */
  palaceShowLiushiList: number[] = [];
  /** The ages at which the small limit (小限) stands here. */
  xiaoXian: number[] = [];
  isXiaoXianFlag = false;
  /**
   * Keyed by layer, so that the flowing stars of one layer can be cleared without touching the
   * others.
   */
  liuYaoMap = new Map<PalaceLayerEnum, LiuStarRecord[]>();
  /** 转宫: such as 财之兄. */
  zhuanGong = '';
  /**
   * Each layer names the palaces from its own 命宫, so one palace can have a different name in every
   * layer.
   */
  benmingPalaceName: OrEmpty<PalaceNameRecord> = {};
  daxianPalaceName: OrEmpty<PalaceNameRecord> = {};
  liunianPalaceName: OrEmpty<PalaceNameRecord> = {};
  liuyuePalaceName: OrEmpty<PalaceNameRecord> = {};
  liuriPalaceName: OrEmpty<PalaceNameRecord> = {};
  liushiPalaceName: OrEmpty<PalaceNameRecord> = {};
  xiaoXianPalaceName: OrEmpty<PalaceNameRecord> = {};
  /** The lunar years of this palace's own branch, and the ages in them. */
  palaceYearList: number[] = [];
  palaceAgeList: number[] = [];
  /**
   * An inner entry collects a list of marks for a star, while an outer entry holds a single mark.
   */
  innerStarDecorateMap = new Map<StarRecord, StarDecorateRecord[]>();
  outerStarDecorateMap = new Map<StarRecord, StarDecorateRecord>();
  innerStarDecorate: StarDecorateRecord[] = [];
  outerStarDecorate: StarDecorateRecord[] = [];
  /** What this palace's stem gives to stars of the opposite palace. */
  sendInnerStarDecorate: StarDecorateRecord[] = [];
  daxian: OrEmpty<DaxianPalaceLayer> = {};

  constructor(
    readonly dizhi: DizhiRecord,
    readonly currentPalaceType: PalaceLayerEnum,
  ) {}

  /** A star stands in a palace only once. */
  addStar(star: StarRecord): void {
    // Stars are compared by code, not by object. A repeated star is dropped silently, and the
    // first `StarInfo` stays with the marks it already has.
    if (this.starInfoList.some((info) => info.star.code === star.code)) return;
    this.starInfoList.push(new StarInfo(star));
  }

  /**
   * Unlike `addStar` this makes no check for duplicates: a star added twice to a layer is listed
   * twice.
   */
  addLiuStar(layer: PalaceLayerEnum, star: LiuStarRecord): void {
    const stars = this.liuYaoMap.get(layer);
    if (stars) stars.push(star);
    else this.liuYaoMap.set(layer, [star]);
  }

  /** `BEN_MING` clears all layers. */
  clearLiuStar(layer: PalaceLayerEnum): void {
    // A used layer keeps its key with a new empty list, and an unused one gets no key. The old
    // list is replaced, not emptied, so whoever still holds it sees the old stars.
    if (layer === PalaceLayerEnum.BEN_MING) this.liuYaoMap = new Map();
    else if (this.liuYaoMap.has(layer)) this.liuYaoMap.set(layer, []);
  }

  setBoshi(star: StarRecord): void {
    this.boshiStar = star;
  }

  setLiunianStar(star: StarRecord): void {
    this.liunianStar = star;
  }

  setJiangQianStar(star: StarRecord): void {
    this.jiangQianStar = star;
  }

  /**
   * Both ends are inclusive: `addDaxianInfo` passes 2 and 11 for a decade that starts at age 2.
   */
  addAgeRange(startAge: number, endAge: number): void {
    this.starAge = startAge;
    this.endAge = endAge;
  }

  addYearRange(startYear: number, endYear: number): void {
    this.startYear = startYear;
    this.endYear = endYear;
  }

  addOuterStarDecorateForZiHua(star: StarRecord, mark: StarDecorateRecord): void {
    // A second mark for the same star replaces the first in the map, but the list then holds both.
    this.outerStarDecorateMap.set(star, mark);
    this.outerStarDecorate.push(mark);
  }

  addInnerStarDecorateForZiHua(star: StarRecord, mark: StarDecorateRecord): void {
    const marks = this.innerStarDecorateMap.get(star);
    if (marks) marks.push(mark);
    else this.innerStarDecorateMap.set(star, [mark]);
    this.innerStarDecorate.push(mark);
  }

  /**
   * Belongs on the palace whose stem gives the mark; the receiving palace records it through
   * `addInnerStarDecorateForZiHua`.
   */
  addSendInnerStarDecorate(mark: StarDecorateRecord): void {
    this.sendInnerStarDecorate.push(mark);
  }

  hasInnerStarDecorate(): boolean {
    return this.innerStarDecorateMap.size > 0;
  }

  hasOuterStarDecorate(): boolean {
    return this.outerStarDecorateMap.size > 0;
  }

  hasSendInnerStarDecorate(): boolean {
    return this.sendInnerStarDecorate.length > 0;
  }

  addZhuanGong(current: PalaceNameRecord, other: PalaceNameRecord): void {
    this.zhuanGong = `${current.simpleName()}之${other.simpleName()}`;
  }

  getGanZhiDesc(): string {
    // Until `initTianGan` has set the stem, the text is the branch alone.
    return (this.tianGan.name ?? '') + this.dizhi.name;
  }

  getAgeRangeDesc(): string {
    // There is no blank form here: before a decade is set the text is `0~0`.
    return `${this.starAge}~${this.endAge}`;
  }

  getPalaceShowAgeDesc(): string {
    return this.palaceShowAge === 0 ? '' : `${this.palaceShowAge}岁`;
  }

  getPalaceShowYearDesc(): string {
    return this.palaceShowYear === 0 ? '' : `${this.palaceShowYear}年`;
  }

  getPalaceShowLiuYueDesc(): string {
    // Months count from 1, so a missing or zero month means that none is shown. The test has to
    // come first, because an empty `{}` has no `getShowMonthCn` to call.
    return this.palaceShowLiuyue.lunarMonth ? this.palaceShowLiuyue.getShowMonthCn() : '';
  }

  isDaxianMing(): boolean {
    return this.currentDaXian;
  }

  /**
   * The small limit goes with the year layer. The natal lists `palaceYearList`, `palaceAgeList`
   * and `xiaoXian` stay, and the month, day and hour layers need their own clear calls.
   */
  clearLiuNianInfo(): void {
    this.liunianPalaceName = {};
    this.palaceShowYear = 0;
    this.palaceShowAge = 0;
    this.clearXiaoXianInfo();
  }

  clearLiuYueInfo(): void {
    this.palaceShowLiuyue = {};
    this.liuyuePalaceName = {};
  }

  clearLiuriInfo(): void {
    this.palaceShowLiurisLit = [];
    this.liuriPalaceName = {};
  }

  clearLiushiInfo(): void {
    this.palaceShowLiushiList = [];
    this.liushiPalaceName = {};
  }

  /**
   * Drops only the name and the flag; the ages in `xiaoXian` are natal and stay.
   */
  clearXiaoXianInfo(): void {
    this.xiaoXianPalaceName = {};
    this.isXiaoXianFlag = false;
  }
}
