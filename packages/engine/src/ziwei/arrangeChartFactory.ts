import { CharType } from '../core/charConfig';
import type { DizhiRecord } from '../core/dizhi';
import { log } from '../core/log';
import { type OrEmpty, present } from '../core/utils';
import { WuXingJuCollection } from '../core/wuxingju';
import type { ArrangeCharContext } from './arrangeCharContext';
import { ChartPalaces } from './chartPalaces';
import type { DaxianPalaceLayer } from './daxianPalaceLayer';
import type { InputInfo } from './inputInfo';
import {
  addAgeAndYearList,
  addDaxianInfo,
  addTongXian,
  addXiaoxian,
  initTianGan,
} from './natalFrame';
import {
  arrangeStarDecorate,
  arrangeStars,
  arrangeStarStatus,
  arrangeZhangSheng,
} from './natalStars';
import type { Palace } from './palace';
import { PalaceLayerEnum } from './palaceLayer';
import type { StarRecord } from './stars';
import * as timeLayers from './timeLayers';

export enum ArrangeType {
  NORMAL = 0,
  /** Keeps `oriInputInfo` as it was. */
  ADJUST = 1,
}

/**
 * Arranges Zi Wei charts and lays their time layers.
 *
 * There is one instance per process, and it holds one chart: the next arrangement replaces it, and
 * time layers are laid on the chart arranged last. Callers must read what they need right after
 * each call.
 */
export class ArrangeChartFactory extends ChartPalaces {
  private static readonly instance = new ArrangeChartFactory();

  oriInputInfo: OrEmpty<InputInfo> = {};

  static getInstance(): ArrangeChartFactory {
    return ArrangeChartFactory.instance;
  }

  /** Needs `initPalace` before it, and returns with the current decade laid. */
  arrangeChart(charType: CharType, inputInfo: InputInfo, arrangeType = ArrangeType.NORMAL): void {
    if (arrangeType === ArrangeType.NORMAL) this.oriInputInfo = inputInfo;
    this.charType = charType;
    const context = inputInfo.createArrangeCharContext();
    this.arrangeCharContext = context;

    initTianGan(this, context.arrangeCharParam.yearTianGan);
    const mingTianGan = present(this.palaceAt(context.mingPalaceDizhi).tianGan);
    context.mingPalaceTianGan = mingTianGan;
    this.arrangePalaceName(context.mingPalaceDizhi, PalaceLayerEnum.BEN_MING);
    const wuXingJu = WuXingJuCollection.calWuXingJu(mingTianGan, context.mingPalaceDizhi);
    context.wuXingju = wuXingJu;

    arrangeStars(this, context, wuXingJu);
    arrangeStarDecorate(this, context);
    if (charType === CharType.SANHE) {
      arrangeStarStatus(this);
      arrangeZhangSheng(this, context);
    }

    addAgeAndYearList(this, context);
    addDaxianInfo(this, context);
    this.palaceSortMap = new Map(
      [...this.palaceMap].sort(([, one], [, other]) => one.starAge - other.starAge),
    );
    timeLayers.arrangeCurrentDaxian(this);
    addTongXian(this, context);
    addXiaoxian(this, context);
    // The chart itself stays out of the console: it holds birth data.
    log('排盘结束');
  }

  getPalaceMap(): ReadonlyMap<DizhiRecord, Palace> {
    return this.palaceMap;
  }

  getPalaceSortMap(): ReadonlyMap<DizhiRecord, Palace> {
    return this.palaceSortMap;
  }

  getBenmingPalace(): OrEmpty<Palace> {
    return this.benmingPalace;
  }

  getArrangeCharContext(): OrEmpty<ArrangeCharContext> {
    return this.arrangeCharContext;
  }

  getOriInputInfo(): OrEmpty<InputInfo> {
    return this.oriInputInfo;
  }

  getMingMaster(): OrEmpty<StarRecord> {
    return this.arrangeCharContext.mingMaster ?? {};
  }

  getShenMaster(): OrEmpty<StarRecord> {
    return this.arrangeCharContext.shenMaster ?? {};
  }

  getTongXian(): OrEmpty<DaxianPalaceLayer> {
    return this.tongXian;
  }

  resetBenming(dizhi: DizhiRecord): void {
    timeLayers.resetBenming(this, dizhi);
  }

  arrangeDaxian(dizhi: DizhiRecord): void {
    timeLayers.arrangeDaxian(this, dizhi);
  }

  /** `chooseDaxianBtnFlg`: the user has already chosen a decade, so the year does not lay one. */
  arrangeLiunian(palace: Palace, year: number, chooseDaxianBtnFlg: boolean): void {
    timeLayers.arrangeLiunian(this, palace, year, chooseDaxianBtnFlg);
  }

  arrangeLiuyue(palace: Palace, lunarMonth: number): void {
    timeLayers.arrangeLiuyue(this, palace, lunarMonth);
  }

  /** Fails, and changes nothing, for a day that the lunar month does not have. */
  arrangeLiuri(palace: Palace, year: number, lunarMonth: number, day: number): void {
    timeLayers.arrangeLiuri(this, palace, year, lunarMonth, day);
  }

  /** Fails, and changes nothing, for a day that the lunar month does not have. */
  arrangeLiushi(palace: Palace, year: number, lunarMonth: number, day: number): void {
    timeLayers.arrangeLiushi(this, palace, year, lunarMonth, day);
  }

  addZhuanGongInfo(code: string, layer: PalaceLayerEnum): void {
    timeLayers.addZhuanGongInfo(this, code, layer);
  }

  clearZhuanGongInfo(): void {
    timeLayers.clearZhuanGongInfo(this);
  }
}
