/*
 * Turns a UserConfig into the options that the engine reads. CharConfig.initCharConfig passes the
 * whole record to each nested config object, which takes its own part from it. The Zi Wei parts
 * keep the option texts and translate them in getters on every read, whereas the chart list, the
 * default chart and the eight-character day rule are translated once, during initialisation. The
 * nested objects are created with their CharConfig and then changed in place, so a reference to
 * one stays valid and shows the values of the latest initialisation.
 */
import { log } from './log';
import { type UserConfig, UserConfigConst } from './userConfig';

export enum Char {
  ZIWEI = 0,
  BAZI = 1,
}

/** 三合, 飞星 and 四化: the styles of a Zi Wei chart. */
export enum CharType {
  SANHE = 1,
  FEIXING = 2,
  SIHUA = 3,
}

export enum YesNo {
  NO = 0,
  YES = 1,
}

/** The month in which a birth in a leap lunar month is arranged. */
export enum LunarConfigType {
  CUR_MONTH = 0,
  NEXT_MONTH = 1,
  MIDDLE_MONTH = 2,
}

/** Whether a birth from 23:00 to 23:59 keeps its day or takes the next. */
export enum ZiShiType {
  TODY = 0,
  NEXT_DAY = 1,
}

/**
 * Only the exact text "currentDay" keeps the day; an unknown text counts as nextDay.
 */
const toZiShiType = (value: string): ZiShiType =>
  value === UserConfigConst.ZISHI_VALUE_CURDAY ? ZiShiType.TODY : ZiShiType.NEXT_DAY;

/*
 * Each class below copies one part of a `UserConfig`. The compiler reports options that a class
 * lacks, and values that the engine does not know.
 */
type ZiweiCharSet = UserConfig['ziweiCharSet'];

class SanHeConfig implements Readonly<ZiweiCharSet['sanheSet']> {
  showZihuaFlg = true;
  showSmallStar = false;
  showLiuYao = true;

  init({ ziweiCharSet: { sanheSet } }: UserConfig): void {
    // Overwrites just the fields whose keys the record has. A key that is absent keeps its present
    // value, which after an earlier initialisation is not the class default. The same holds for
    // the other init methods that use Object.assign.
    Object.assign(this, sanheSet);
  }

  get drawZiHuaLine(): boolean {
    return this.showZihuaFlg;
  }
}

class FeiXingConfig implements Readonly<ZiweiCharSet['feixingSet']> {
  showMingSihua = true;
  showSanFangLine = true;
  showShen = true;
  showGod = true;
  /**
   * Holds only until init: the default user record switches small stars on, because an absent
   * setting of the `placed` kind reads as "1".
   */
  showSmallStar = false;

  init({ ziweiCharSet: { feixingSet } }: UserConfig): void {
    Object.assign(this, feixingSet);
  }
}

class SiHuaConfig implements Readonly<ZiweiCharSet['sihuaSet']> {
  showMingSihua = true;
  showSanFangLine = true;
  showGod = true;

  init({ ziweiCharSet: { sihuaSet } }: UserConfig): void {
    Object.assign(this, sihuaSet);
  }
}

type StarCharSet = ZiweiCharSet['starCharSet'];

/** Where 天马 goes: by birth month, by year branch, or by both. */
const TIAN_MA: Record<StarCharSet['tianMaSet'], { byMonth: boolean; all: boolean }> = {
  year: { byMonth: false, all: false },
  month: { byMonth: true, all: false },
  all: { byMonth: true, all: true },
};

class StarArrangeConfig implements StarCharSet {
  /**
   * The class starts with "month", but the default user record says "year", the first text of its
   * choice.
   */
  tianMaSet: StarCharSet['tianMaSet'] = 'month';

  init({ ziweiCharSet: { starCharSet } }: UserConfig): void {
    Object.assign(this, starCharSet);
  }

  get tianMaByMonth(): boolean {
    // The type promises a row for every text, yet a record can carry another one at run time.
    // Without the fallback, reading byMonth of undefined would throw; with it, such a text acts as
    // "year".
    return (TIAN_MA[this.tianMaSet] ?? TIAN_MA.year).byMonth;
  }

  get tianMaAll(): boolean {
    return (TIAN_MA[this.tianMaSet] ?? TIAN_MA.year).all;
  }
}

/** Which of two 四化 rows each of the six disputed stems uses. */
export class StarDecorateConfig implements Record<keyof ZiweiCharSet['sihuaStarSet'], string> {
  jia: string = UserConfigConst.SIHUA_STAR_VALUE_JIA_LPWY;
  wu: string = UserConfigConst.SIHUA_STAR_VALUE_WU_TYYJ;
  geng: string = UserConfigConst.SIHUA_STAR_VALUE_GENG_YWYT;
  xin: string = UserConfigConst.SIHUA_STAR_VALUE_XIN_JYQC;
  ren: string = UserConfigConst.SIHUA_STAR_VALUE_REN_LZZW;
  gui: string = UserConfigConst.SIHUA_STAR_VALUE_GUI_PJYT;

  init({ ziweiCharSet: { sihuaStarSet } }: UserConfig): void {
    Object.assign(this, sihuaStarSet);
  }

  ifJiaLPWY(): boolean {
    return this.jia === UserConfigConst.SIHUA_STAR_VALUE_JIA_LPWY;
  }

  ifWuTYYJ(): boolean {
    return this.wu === UserConfigConst.SIHUA_STAR_VALUE_WU_TYYJ;
  }

  ifGengYWYT(): boolean {
    return this.geng === UserConfigConst.SIHUA_STAR_VALUE_GENG_YWYT;
  }

  ifXinJYQC(): boolean {
    return this.xin === UserConfigConst.SIHUA_STAR_VALUE_XIN_JYQC;
  }

  /**
   * Compares with the first row only. The settings store LZFW for the second row while the
   * constant is LZZJ, so a test for the second constant would miss it; here both give false.
   */
  ifRenLZZW(): boolean {
    return this.ren === UserConfigConst.SIHUA_STAR_VALUE_REN_LZZW;
  }

  ifGuiPJYT(): boolean {
    return this.gui === UserConfigConst.SIHUA_STAR_VALUE_GUI_PJYT;
  }
}

type CommonSet = ZiweiCharSet['commonSet'];

/**
 * Keyed by the texts of the setting, so a text added there does not compile until it has a chart
 * type here.
 */
const CHAR_TYPES: Record<CommonSet['defaultCharSet'], CharType> = {
  sanhe: CharType.SANHE,
  feixing: CharType.FEIXING,
  sihua: CharType.SIHUA,
};
const LEAP_MONTHS: Record<CommonSet['leapMonthSet'], LunarConfigType> = {
  currentMonth: LunarConfigType.CUR_MONTH,
  nextMonth: LunarConfigType.NEXT_MONTH,
  middleMonth: LunarConfigType.MIDDLE_MONTH,
};

/**
 * Holds the common options and owns the five nested configs, but its init fills only the common
 * ones; CharConfig initialises the nested ones itself.
 */
class ZiWeiConfig implements CommonSet {
  defaultCharSet: CommonSet['defaultCharSet'] = 'sanhe';
  sanFangShowSpecial = true;
  showFeiGong = true;
  showFeiGongLie = false;
  zishiSet: CommonSet['zishiSet'] = 'nextDay';
  leapMonthSet: CommonSet['leapMonthSet'] = 'middleMonth';
  readonly sanHeConfig = new SanHeConfig();
  readonly feiXingConfig = new FeiXingConfig();
  readonly siHuaConfig = new SiHuaConfig();
  readonly starArrangeConfig = new StarArrangeConfig();
  readonly starDecorateConfig = new StarDecorateConfig();

  init({ ziweiCharSet: { commonSet } }: UserConfig): void {
    log('starDecorateConfig', JSON.stringify(this.starDecorateConfig));
    // Option names must differ from the getter names below, since Object.assign throws a TypeError
    // when it writes to a property that has only a getter.
    Object.assign(this, commonSet);
  }

  get defaultCharType(): CharType {
    return CHAR_TYPES[this.defaultCharSet] ?? CharType.SANHE;
  }

  get showPalaceShadow(): boolean {
    return this.sanFangShowSpecial;
  }

  get ziShiType(): ZiShiType {
    return toZiShiType(this.zishiSet);
  }

  get lunarConfigType(): LunarConfigType {
    return LEAP_MONTHS[this.leapMonthSet] ?? LunarConfigType.MIDDLE_MONTH;
  }
}

export class EightCharConfig {
  ziShiType = ZiShiType.NEXT_DAY;

  init({ eightCharSet }: UserConfig): void {
    // Unlike the Zi Wei options, this one is stored as an enum value. "currentDay" becomes TODY
    // and makes sect 2; "nextDay" becomes NEXT_DAY and makes sect 1.
    this.ziShiType = toZiShiType(eightCharSet.zishiSet);
  }

  /** The late-Zi rule as the calendar takes it: 2 keeps the day, 1 moves to the next. */
  get sect(): 1 | 2 {
    return this.ziShiType === ZiShiType.TODY ? 2 : 1;
  }
}

/**
 * The engine's options, one instance per process. The steps of an arrangement read them as they
 * run.
 */
export class CharConfig {
  /**
   * Created while the module loads, so the config classes that it constructs must be declared
   * above this class; using a class before its declaration throws a ReferenceError.
   */
  static readonly charConfig = new CharConfig();

  defaultChar = Char.ZIWEI;
  charList = [Char.ZIWEI, Char.BAZI];
  readonly ziweiCharConfig = new ZiWeiConfig();
  readonly eightCharConfig = new EightCharConfig();

  static getInstance(): CharConfig {
    return CharConfig.charConfig;
  }

  /**
   * Changes this object in place and returns it for chaining. On the shared instance, every holder
   * sees the new options at once.
   */
  initCharConfig(userConfig: UserConfig): this {
    // Texts that name neither chart vanish, and order and duplicates stay: eightChar, qimen, ziwei
    // gives BAZI, ZIWEI. An empty list leaves charList empty rather than restoring the class
    // default.
    this.charList = userConfig.charListSet.flatMap((value) => {
      if (value === UserConfigConst.CHAR_ZIWEI_VALUE) return [Char.ZIWEI];
      return value === UserConfigConst.CHAR_EIGHT_VALUE ? [Char.BAZI] : [];
    });
    this.defaultChar =
      userConfig.defaultCharSet === UserConfigConst.CHAR_EIGHT_VALUE ? Char.BAZI : Char.ZIWEI;
    const ziwei = this.ziweiCharConfig;
    ziwei.init(userConfig);
    // Each nested config needs its own call; one left out would keep its former values.
    ziwei.sanHeConfig.init(userConfig);
    ziwei.feiXingConfig.init(userConfig);
    ziwei.siHuaConfig.init(userConfig);
    ziwei.starDecorateConfig.init(userConfig);
    ziwei.starArrangeConfig.init(userConfig);
    this.eightCharConfig.init(userConfig);
    return this;
  }
}
