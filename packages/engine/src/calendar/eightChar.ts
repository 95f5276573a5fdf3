/*
 * Derives the four pillars of one lunar date and the readings that hang on them, such as hidden
 * stems, elements, ten gods and empty branches. The pillars come from the `Lunar` as two-character
 * strings; getters take the stem and the branch and look them up in the core collections or the
 * `LunarUtil` tables. Nothing is cached but the ten-god router, so the getters work out their
 * answers on each call. The day stem is the hub: the sect decides it, and both the hour stem and
 * the ten gods follow from it.
 */
import { DizhiCollection, type DizhiRecord } from '../core/dizhi';
import { TianGanCollection, type TianGanRecord } from '../core/tiangan';
import { present } from '../core/utils';
import { ZhangShengUtil } from '../core/zhangSheng';
import type { Lunar } from './dates';
import { Yun } from './luck';
import { hourGanZhiOf, LunarUtil } from './lunarUtil';
import { TenGodRouter } from './tenGod';

const stemRecord = (name: string) => present(TianGanCollection.fetchTianGanByName(name));
const branchRecord = (name: string) => present(DizhiCollection.fetchDizhiByName(name));

/**
 * A branch without an entry hides no stems: the result is an empty list, so callers can loop over
 * it unchecked.
 */
const hiddenStems = (branch: string) => LunarUtil.ZHI_HIDE_GAN.get(branch) ?? [];
const naYin = (pair: string) => LunarUtil.NA_YIN.get(pair) ?? '';

/** The elements of stem and branch, such as 木水 for 甲子. */
const elements = (stem: string, branch: string) =>
  stemRecord(stem).wuxing.desc() + branchRecord(branch).wuxing.desc();

/** 自坐: the growth stage of the pillar's own stem on its branch. */
const growthStage = (stem: string, branch: string) =>
  present(ZhangShengUtil.fetchZhangSheng(stemRecord(stem), branchRecord(branch))).desc();

/**
 * 八字: the four pillars of a lunar date. The year changes at the moment of 立春 and the month at
 * that of each 节; the day from 23:00 is the next one's in sect 1 and its own in sect 2.
 */
export class EightChar {
  /**
   * Built once, when the class loads, in the order of `ZHANG_SHENG_LIST`.
   */
  static readonly CHANG_SHENG: readonly string[] = ZhangShengUtil.ZHANG_SHENG_LIST.map((stage) =>
    stage.desc(),
  );

  private readonly tenGodRouter: TenGodRouter;

  constructor(
    private readonly lunar: Lunar,
    private sect = 1,
  ) {
    // Must come before the router is built, because the day stem depends on the sect. It also
    // replaces the raw argument: a 3 becomes 2 here, while `getDay` would have treated a bare 3
    // like sect 1.
    this.setSect(sect);
    this.tenGodRouter = new TenGodRouter(this.getDayGanEnum());
  }

  getSect(): number {
    return this.sect;
  }

  /**
   * Whatever is not exactly 1 becomes 2, so the field holds one of two values and testing for 2 is
   * enough elsewhere.
   */
  setSect(sect: number): void {
    this.sect = sect === 1 ? 1 : 2;
  }

  getLunar(): Lunar {
    return this.lunar;
  }

  getTenGodRouter(): TenGodRouter {
    return this.tenGodRouter;
  }

  /**
   * The `sect` here is not the day sect of this object. It picks how the start of luck is
   * reckoned: 2 goes by minutes, other values by two-hour blocks. Left out, it is 1 in `Yun`, even
   * if this object has sect 2. Each call builds a new `Yun` with its ten periods.
   */
  getYun(gender: number, sect?: number): Yun {
    return new Yun(this, gender, sect);
  }

  /** Nominal age (虚岁) in the current year. */
  getAgeDesc(): string {
    // A birth in the lunar year 2000, seen in 2024, gives 2024 − 2000 + 1 = 25岁, since the year of
    // birth is already age 1.
    return `${new Date().getFullYear() - this.lunar.getYear() + 1}岁`;
  }

  /** 四柱 as they are written, the hour with the stem that follows from the day before it. */
  getPillars(): [year: string, month: string, day: string, time: string] {
    return [this.getYear(), this.getMonth(), this.getDay(), this.getTimeGan() + this.getTimeZhi()];
  }

  /**
   * On 2024-02-04 this is 癸卯 at 10:00 and 甲辰 at 16:28, with 立春 in between, although the lunar new
   * year is still to come.
   */
  getYear(): string {
    return this.lunar.getYearInGanZhiExact();
  }

  getYearGan(): string {
    return this.lunar.getYearGanExact();
  }

  getYearZhi(): string {
    return this.lunar.getYearZhiExact();
  }

  getMonth(): string {
    return this.lunar.getMonthInGanZhiExact();
  }

  getMonthGan(): string {
    return this.lunar.getMonthGanExact();
  }

  getMonthZhi(): string {
    return this.lunar.getMonthZhiExact();
  }

  /**
   * For 2000-01-01 23:30, sect 1 gives 己未 and sect 2 gives 戊午. Stem, branch, hour stem and empty
   * branches of the day all start from this string, so they change sect together.
   */
  getDay(): string {
    return this.sect === 2 ? this.lunar.getDayInGanZhiExact2() : this.lunar.getDayInGanZhiExact();
  }

  getDayInGanZhi(): string {
    return this.getDay();
  }

  getDayGan(): string {
    return this.getDay().charAt(0);
  }

  getDayZhi(): string {
    return this.getDay().charAt(1);
  }

  /**
   * Needs the same choice by sect as `getDay`, or the index would belong to another stem than
   * `getDayGan` from 23:00 on.
   */
  getDayGanIndex(): number {
    return this.sect === 2 ? this.lunar.getDayGanIndexExact2() : this.lunar.getDayGanIndexExact();
  }

  /** From 23:00 on this is the 子 hour of the next day, in either sect. */
  getTime(): string {
    return this.lunar.getTimeInGanZhi();
  }

  /**
   * Follows the day stem of the sect, so from 23:00 on sect 2 gives another stem than `getTime`.
   * This is meant (docs/rules-of-the-craft.md).
   */
  getTimeGan(): string {
    // At 23:30 on 2000-01-01 the day stem is 己 in sect 1, which gives 甲 for the 子 hour; in sect 2
    // it is 戊, which gives 壬.
    return hourGanZhiOf(this.getDayGan(), this.lunar.getTimeZhiIndex()).charAt(0);
  }

  getTimeZhi(): string {
    return this.lunar.getTimeZhi();
  }

  getYearGanEnum(): TianGanRecord {
    return stemRecord(this.getYearGan());
  }

  getMonthGanEnum(): TianGanRecord {
    return stemRecord(this.getMonthGan());
  }

  getDayGanEnum(): TianGanRecord {
    return stemRecord(this.getDayGan());
  }

  getTimeGanEnum(): TianGanRecord {
    return stemRecord(this.getTimeGan());
  }

  getYearZhiEnum(): DizhiRecord {
    return branchRecord(this.getYearZhi());
  }

  getMonthZhiEnum(): DizhiRecord {
    return branchRecord(this.getMonthZhi());
  }

  getDayZhiEnum(): DizhiRecord {
    return branchRecord(this.getDayZhi());
  }

  getTimeZhiEnum(): DizhiRecord {
    return branchRecord(this.getTimeZhi());
  }

  getYearHideGan(): readonly string[] {
    return hiddenStems(this.getYearZhi());
  }

  getMonthHideGan(): readonly string[] {
    return hiddenStems(this.getMonthZhi());
  }

  getDayHideGan(): readonly string[] {
    return hiddenStems(this.getDayZhi());
  }

  getTimeHiddenGan(): readonly string[] {
    return hiddenStems(this.getTimeZhi());
  }

  getYearWuXing(): string {
    return elements(this.getYearGan(), this.getYearZhi());
  }

  getMonthWuXing(): string {
    return elements(this.getMonthGan(), this.getMonthZhi());
  }

  getDayWuXing(): string {
    return elements(this.getDayGan(), this.getDayZhi());
  }

  getTimeWuXing(): string {
    return elements(this.getTimeGan(), this.getTimeZhi());
  }

  getYearNaYin(): string {
    return naYin(this.getYear());
  }

  getMonthNaYin(): string {
    return naYin(this.getMonth());
  }

  getDayNaYin(): string {
    return naYin(this.getDay());
  }

  getTimeNaYin(): string {
    return naYin(this.getTime());
  }

  getYearGanTenGod(): string {
    return this.tenGodOf(this.getYearGan());
  }

  getMonthGanTenGod(): string {
    return this.tenGodOf(this.getMonthGan());
  }

  getDayGanTenGod(): string {
    return this.tenGodOf(this.getDayGan());
  }

  getTimeGanTenGod(): string {
    return this.tenGodOf(this.getTimeGan());
  }

  /**
   * A list, because one branch can hide several stems.
   */
  getYearZhiTenGods(): string[] {
    return this.tenGodRouter.getHiddenGenTenGodNams(this.getYearZhi());
  }

  getMonthZhiTenGods(): string[] {
    return this.tenGodRouter.getHiddenGenTenGodNams(this.getMonthZhi());
  }

  getDayZhiTenGods(): string[] {
    return this.tenGodRouter.getHiddenGenTenGodNams(this.getDayZhi());
  }

  getTimeZhiTenGods(): string[] {
    return this.tenGodRouter.getHiddenGenTenGodNams(this.getTimeZhi());
  }

  getYearDiShi(): string {
    return growthStage(this.getYearGan(), this.getYearZhi());
  }

  getMonthDiShi(): string {
    return growthStage(this.getMonthGan(), this.getMonthZhi());
  }

  getDayDiShi(): string {
    return growthStage(this.getDayGan(), this.getDayZhi());
  }

  getTimeDiShi(): string {
    return growthStage(this.getTimeGan(), this.getTimeZhi());
  }

  /** 旬空 of the lunar year's own pillar. */
  getYearXunKong(): string {
    return this.lunar.getYearXunKong();
  }

  getMonthXunKong(): string {
    return this.lunar.getMonthXunKong();
  }

  /**
   * Worked out from `getDay` so that it follows the sect; the other three pillars take theirs from
   * the `Lunar`. The day 戊午 gives 子丑.
   */
  getDayXunKong(): string {
    return LunarUtil.getXunKong(this.getDay());
  }

  getTimeXunKong(): string {
    return this.lunar.getTimeXunKong();
  }

  /**
   * The router already holds the day stem, so only the stem to be compared is passed.
   */
  private tenGodOf(stem: string): string {
    return present(this.tenGodRouter.getGanTenGod(stemRecord(stem))).name();
  }
}
