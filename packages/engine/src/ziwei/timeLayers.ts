import { type EightChar, Lunar, Solar } from '../calendar';
import { CharConfig, CharType } from '../core/charConfig';
import { add, DizhiCollection, type DizhiRecord, sortAesc, sortDesc, YIN } from '../core/dizhi';
import { TianGanCollection, type TianGanRecord } from '../core/tiangan';
import { ObjectUtil, present } from '../core/utils';
import { type ChartPalaces, NAME_FIELDS } from './chartPalaces';
import { addDyncStarDecorate, addLiuYao, clearDyncDecorates, clearLiuYao } from './layerStars';
import { arrangeLiuNianSuiStars } from './minorStars';
import type { Palace } from './palace';
import { PalaceLayerEnum } from './palaceLayer';
import {
  P_CAIBO,
  P_FUDE,
  P_FUQI,
  P_JI_E,
  P_MING,
  PalaceNameCollection,
  type PalaceNameRecord,
} from './palaceName';
import { ShowLiuyueInfo } from './showLiuyueInfo';

const { BEN_MING, DA_XIAN, LIU_NIAN, LIU_YUE, LIU_RI, LIU_SHI, XIAO_XIAN } = PalaceLayerEnum;

/**
 * 童限: the palace that stands for the decade at the ages 1 to 5, and for the year, too, which is
 * meant (docs/rules-of-the-craft.md).
 */
const TONG_XIAN_PALACES: readonly PalaceNameRecord[] = [P_MING, P_CAIBO, P_JI_E, P_FUQI, P_FUDE];

const isSanHe = (chart: ChartPalaces): boolean => chart.charType === CharType.SANHE;

/** Back to the natal view, with the current decade laid again. */
export function resetBenming(chart: ChartPalaces, dizhi: DizhiRecord): void {
  chart.arrangePalaceName(dizhi, BEN_MING);
  clearDyncDecorates(chart);
  arrangeCurrentDaxian(chart);
  if (!isSanHe(chart)) return;
  arrangeLiuNianSuiStars(chart, present(chart.arrangeCharContext).arrangeCharParam.yearDizhi);
  clearLiuYao(chart, BEN_MING);
}

/** Marks and lays the decade that holds the current lunar year. */
export function arrangeCurrentDaxian(chart: ChartPalaces): void {
  const birthYear = present(chart.arrangeCharContext).lunar.getYear();
  let year = Solar.fromDate().getLunar().getYear();
  if (year - birthYear > 110) year = birthYear + 120;
  const palace = findDaXianPalace(chart, year);
  palace.currentDaXian = true;
  arrangeDaxian(chart, palace.dizhi);
}

/** The palace of the decade that contains a year, or 命宫 if there is none. */
function findDaXianPalace(chart: ChartPalaces, year: number): Palace {
  const found = chart.findPalace((palace) => palace.startYear <= year && year <= palace.endYear);
  return ObjectUtil.isNull(found) ? present(chart.benmingPalace) : found;
}

export function arrangeDaxian(chart: ChartPalaces, dizhi: DizhiRecord): void {
  const palace = chart.palaceAt(dizhi);
  chart.arrangePalaceName(dizhi, DA_XIAN);
  addPalaceShowAgeAndYear(chart, palace);
  if (isSanHe(chart)) layStars(chart, palace, DA_XIAN, present(palace.tianGan), dizhi);
}

/** Each of the ten years of a decade shows on the palace of its own branch. */
function addPalaceShowAgeAndYear(chart: ChartPalaces, daxianPalace: Palace): void {
  const { starAge, startYear } = daxianPalace;
  const start = present(chart.findPalaceByAge(starAge));
  sortAesc(start.dizhi).forEach((dizhi, i) => {
    const palace = chart.palaceAt(dizhi);
    palace.palaceShowAge = i < 10 ? starAge + i : 0;
    palace.palaceShowYear = i < 10 ? startYear + i : 0;
  });
}

export function arrangeLiunian(
  chart: ChartPalaces,
  palace: Palace,
  year: number,
  chooseDaxianBtnFlg: boolean,
): void {
  const isTongXian = present(chart.tongXian).isInDaXian(year);
  const yearPalace = isTongXian ? handleTongXianForYear(chart, year) : palace;
  const ming = present(chart.benmingPalace);
  if (!chooseDaxianBtnFlg && present(ming.daxian).isInDaXian(year)) {
    arrangeDaxian(chart, ming.dizhi);
  }
  handleLiuNian(chart, yearPalace, year);
}

/** Lays the decade layer for a year of the child limit, in every style. It has no flowing stars. */
function handleTongXianForYear(chart: ChartPalaces, year: number): Palace {
  const age = present(chart.tongXian).getAgeByYear(year) ?? 1;
  const palace = present(chart.getPalaceByPalaceName(present(TONG_XIAN_PALACES[age - 1])));
  chart.arrangePalaceName(palace.dizhi, DA_XIAN);
  addDyncStarDecorate(chart, present(palace.tianGan), DA_XIAN);
  clearLiuYao(chart, DA_XIAN);
  return palace;
}

function handleLiuNian(chart: ChartPalaces, palace: Palace, year: number): void {
  chart.arrangePalaceName(palace.dizhi, LIU_NIAN);
  addMonthInfo(chart, year);
  if (!isSanHe(chart)) return;
  const yearDizhi = present(DizhiCollection.calDizhiByYear(year));
  layStars(chart, palace, LIU_NIAN, TianGanCollection.calTianByYear(year), yearDizhi);
  addXiaoXianInfo(chart, year);
}

function addMonthInfo(chart: ChartPalaces, year: number): void {
  sortAesc(findYearStartMonth(chart).dizhi).forEach((dizhi, i) => {
    const info = new ShowLiuyueInfo();
    info.addLunarMonthInfo(year, i + 1);
    chart.palaceAt(dizhi).palaceShowLiuyue = info;
  });
}

/** 起正月: the palace whose year name is the natal name of 寅. */
function findYearStartMonth(chart: ChartPalaces): Palace {
  const natalName = chart.palaceAt(YIN).benmingPalaceName;
  return present(chart.findPalace((palace) => palace.liunianPalaceName === natalName));
}

/** 小限 is defined for the ages 1 to 144. In other years none is shown. */
function addXiaoXianInfo(chart: ChartPalaces, year: number): void {
  const age = present(chart.arrangeCharContext).calAgeByYear(year);
  const palace = chart.findPalace(({ xiaoXian }) => xiaoXian.includes(age));
  if (ObjectUtil.isNull(palace)) return;
  palace.isXiaoXianFlag = true;
  chart.arrangePalaceName(palace.dizhi, XIAO_XIAN);
}

export function arrangeLiuyue(chart: ChartPalaces, palace: Palace, lunarMonth: number): void {
  chart.arrangePalaceName(palace.dizhi, LIU_YUE);
  addLiuriInfo(chart, palace.dizhi);
  if (!isSanHe(chart)) return;
  const monthDizhi = DizhiCollection.calDizhiByMonth(lunarMonth);
  layStars(chart, palace, LIU_YUE, present(palace.palaceShowLiuyue.tianGan ?? {}), monthDizhi);
}

function addLiuriInfo(chart: ChartPalaces, start: DizhiRecord): void {
  for (let day = 1; day <= 30; day++) {
    const dizhi = add(start, day - 1);
    chart.palaceAt(dizhi).palaceShowLiurisLit.push(day);
  }
}

/** Fails for a day that the lunar month does not have. */
function dayPillar(year: number, lunarMonth: number, day: number): EightChar {
  const { sect } = CharConfig.getInstance().eightCharConfig;
  return new Lunar(year, lunarMonth, day).getEightChar(sect);
}

export function arrangeLiuri(
  chart: ChartPalaces,
  palace: Palace,
  year: number,
  lunarMonth: number,
  day: number,
): void {
  const pillar = dayPillar(year, lunarMonth, day);
  chart.arrangePalaceName(palace.dizhi, LIU_RI);
  sortAesc(palace.dizhi).forEach((dizhi, i) => {
    chart.palaceAt(dizhi).palaceShowLiushiList.push(i + 1);
  });
  const dayTianGan = present(pillar.getDayGanEnum());
  layStars(chart, palace, LIU_RI, dayTianGan, present(pillar.getDayZhiEnum()));
}

export function arrangeLiushi(
  chart: ChartPalaces,
  palace: Palace,
  year: number,
  lunarMonth: number,
  day: number,
): void {
  const dayTianGan = present(dayPillar(year, lunarMonth, day).getDayGanEnum());
  const hourNumber = palace.palaceShowLiushiList[0] ?? 1;
  const hourDizhi = present(DizhiCollection.fetchDizhiByIndex(hourNumber));
  const hourTianGan = TianGanCollection.calTianGanByHourZhiAndDayTian(dayTianGan, hourDizhi);
  chart.arrangePalaceName(palace.dizhi, LIU_SHI);
  layStars(chart, palace, LIU_SHI, hourTianGan, hourDizhi);
}

/** The transformations, rings and flowing stars of a layer. Its rings begin at its own 命宫. */
function layStars(
  chart: ChartPalaces,
  palace: Palace,
  layer: PalaceLayerEnum,
  tianGan: TianGanRecord,
  dizhi: DizhiRecord,
): void {
  addDyncStarDecorate(chart, tianGan, layer);
  arrangeLiuNianSuiStars(chart, palace.dizhi);
  if (CharConfig.getInstance().ziweiCharConfig.sanHeConfig.showLiuYao) {
    addLiuYao(chart, layer, tianGan, dizhi);
  }
}

/** 转宫: labels every palace as seen from one palace of a layer, such as 财之兄. */
export function addZhuanGongInfo(chart: ChartPalaces, code: string, layer: PalaceLayerEnum): void {
  const start = present(chart.getPalaceByDizhiCode(code));
  // 转宫 cannot start from 小限, so it uses the natal name there.
  const current = start[NAME_FIELDS[layer === XIAO_XIAN ? BEN_MING : layer]];
  if (ObjectUtil.isNull(current)) return clearZhuanGongInfo(chart);
  sortDesc(start.dizhi).forEach((dizhi, i) => {
    const other = present(PalaceNameCollection.getPalaceNameByOrder(i + 1));
    chart.palaceAt(dizhi).addZhuanGong(current, other);
  });
}

export function clearZhuanGongInfo(chart: ChartPalaces): void {
  for (const palace of chart.palaceMap.values()) palace.zhuanGong = '';
}
