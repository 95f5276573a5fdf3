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

const toZiShiType = (value: string): ZiShiType =>
  value === UserConfigConst.ZISHI_VALUE_CURDAY ? ZiShiType.TODY : ZiShiType.NEXT_DAY;

class SanHeConfig {
  drawZiHuaLine = true;
  showSmallStar = false;
  showLiuYao = true;

  init({ ziweiCharSet: { sanheSet } }: UserConfig): void {
    this.drawZiHuaLine = sanheSet.showZihuaFlg;
    this.showSmallStar = sanheSet.showSmallStar;
    this.showLiuYao = sanheSet.showLiuYao;
  }
}

class FeiXingConfig {
  showMingSihua = true;
  showSanFangLine = true;
  showShen = true;
  showGod = true;
  showSmallStar = false;

  init({ ziweiCharSet: { feixingSet } }: UserConfig): void {
    this.showMingSihua = feixingSet.showMingSihua;
    this.showSanFangLine = feixingSet.showSanFangLine;
    this.showShen = feixingSet.showShen;
    this.showGod = feixingSet.showGod;
    this.showSmallStar = feixingSet.showSmallStar;
  }
}

class SiHuaConfig {
  showMingSihua = true;
  showSanFangLine = true;
  showGod = true;

  init({ ziweiCharSet: { sihuaSet } }: UserConfig): void {
    this.showMingSihua = sihuaSet.showMingSihua;
    this.showSanFangLine = sihuaSet.showSanFangLine;
    this.showGod = sihuaSet.showGod;
  }
}

/** Where 天马 goes: by birth month, by year branch, or by both. */
class StarArrangeConfig {
  tianMaByMonth = true;
  tianMaAll = false;

  init({ ziweiCharSet: { starCharSet } }: UserConfig): void {
    this.tianMaAll = starCharSet.tianMaSet === UserConfigConst.STAR_TIAN_MA_VALUE_ALL;
    this.tianMaByMonth =
      this.tianMaAll || starCharSet.tianMaSet === UserConfigConst.STAR_TIAN_MA_VALUE_MONTH;
  }
}

/** Which of two 四化 rows each of the six disputed stems uses. */
export class StarDecorateConfig {
  jia: string = UserConfigConst.SIHUA_STAR_VALUE_JIA_LPWY;
  wu: string = UserConfigConst.SIHUA_STAR_VALUE_WU_TYYJ;
  geng: string = UserConfigConst.SIHUA_STAR_VALUE_GENG_YWYT;
  xin: string = UserConfigConst.SIHUA_STAR_VALUE_XIN_JYQC;
  ren: string = UserConfigConst.SIHUA_STAR_VALUE_REN_LZZW;
  gui: string = UserConfigConst.SIHUA_STAR_VALUE_GUI_PJYT;

  init({ ziweiCharSet: { sihuaStarSet } }: UserConfig): void {
    this.jia = sihuaStarSet.jia;
    this.wu = sihuaStarSet.wu;
    this.geng = sihuaStarSet.geng;
    this.xin = sihuaStarSet.xin;
    this.ren = sihuaStarSet.ren;
    this.gui = sihuaStarSet.gui;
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

  ifRenLZZW(): boolean {
    return this.ren === UserConfigConst.SIHUA_STAR_VALUE_REN_LZZW;
  }

  ifGuiPJYT(): boolean {
    return this.gui === UserConfigConst.SIHUA_STAR_VALUE_GUI_PJYT;
  }
}

class ZiWeiConfig {
  defaultCharType = CharType.SANHE;
  showPalaceShadow = true;
  showFeiGong = true;
  showFeiGongLie = false;
  ziShiType = ZiShiType.NEXT_DAY;
  lunarConfigType = LunarConfigType.MIDDLE_MONTH;
  readonly sanHeConfig = new SanHeConfig();
  readonly feiXingConfig = new FeiXingConfig();
  readonly siHuaConfig = new SiHuaConfig();
  readonly starArrangeConfig = new StarArrangeConfig();
  readonly starDecorateConfig = new StarDecorateConfig();

  init({ ziweiCharSet: { commonSet } }: UserConfig): void {
    log('starDecorateConfig', JSON.stringify(this.starDecorateConfig));
    this.defaultCharType =
      commonSet.defaultCharSet === UserConfigConst.ZIWEI_CHAR_VALUE_SIHUA
        ? CharType.SIHUA
        : commonSet.defaultCharSet === UserConfigConst.ZIWEI_CHAR_VALUE_FEIXING
          ? CharType.FEIXING
          : CharType.SANHE;
    this.showPalaceShadow = commonSet.sanFangShowSpecial;
    this.showFeiGong = commonSet.showFeiGong;
    this.showFeiGongLie = commonSet.showFeiGongLie;
    this.ziShiType = toZiShiType(commonSet.zishiSet);
    this.lunarConfigType =
      commonSet.leapMonthSet === UserConfigConst.LEAP_MONTH_VALUE_CURMONTH
        ? LunarConfigType.CUR_MONTH
        : commonSet.leapMonthSet === UserConfigConst.LEAP_MONTH_VALUE_NEXTMONTH
          ? LunarConfigType.NEXT_MONTH
          : LunarConfigType.MIDDLE_MONTH;
  }
}

export class EightCharConfig {
  ziShiType = ZiShiType.NEXT_DAY;

  init({ eightCharSet }: UserConfig): void {
    this.ziShiType = toZiShiType(eightCharSet.zishiSet);
  }

  /** The late-Zi rule as the calendar takes it: 2 keeps the day, 1 moves to the next. */
  get sect(): 1 | 2 {
    return this.ziShiType === ZiShiType.TODY ? 2 : 1;
  }
}

/** The engine's options, one set a process. Steps read them at the moment they run. */
export class CharConfig {
  static readonly charConfig = new CharConfig();

  defaultChar = Char.ZIWEI;
  charList = [Char.ZIWEI, Char.BAZI];
  readonly ziweiCharConfig = new ZiWeiConfig();
  readonly eightCharConfig = new EightCharConfig();

  static getInstance(): CharConfig {
    return CharConfig.charConfig;
  }

  initCharConfig(userConfig: UserConfig): this {
    this.charList = userConfig.charListSet.flatMap((value) => {
      if (value === UserConfigConst.CHAR_ZIWEI_VALUE) return [Char.ZIWEI];
      return value === UserConfigConst.CHAR_EIGHT_VALUE ? [Char.BAZI] : [];
    });
    this.defaultChar =
      userConfig.defaultCharSet === UserConfigConst.CHAR_EIGHT_VALUE ? Char.BAZI : Char.ZIWEI;
    const ziwei = this.ziweiCharConfig;
    ziwei.init(userConfig);
    ziwei.sanHeConfig.init(userConfig);
    ziwei.feiXingConfig.init(userConfig);
    ziwei.siHuaConfig.init(userConfig);
    ziwei.starDecorateConfig.init(userConfig);
    ziwei.starArrangeConfig.init(userConfig);
    this.eightCharConfig.init(userConfig);
    return this;
  }
}
