import { CharType } from '../core/charConfig';
import { DizhiCollection, type DizhiRecord, sortDesc } from '../core/dizhi';
import { ObjectUtil, type OrEmpty, present } from '../core/utils';
import type { ArrangeCharContext } from './arrangeCharContext';
import type { DaxianPalaceLayer } from './daxianPalaceLayer';
import { Palace } from './palace';
import { PalaceLayerEnum } from './palaceLayer';
import { P_MING, PalaceNameCollection, type PalaceNameRecord } from './palaceName';

/** The field in which a palace keeps its name on a layer. */
export const NAME_FIELDS = {
  [PalaceLayerEnum.BEN_MING]: 'benmingPalaceName',
  [PalaceLayerEnum.DA_XIAN]: 'daxianPalaceName',
  [PalaceLayerEnum.LIU_NIAN]: 'liunianPalaceName',
  [PalaceLayerEnum.LIU_YUE]: 'liuyuePalaceName',
  [PalaceLayerEnum.LIU_RI]: 'liuriPalaceName',
  [PalaceLayerEnum.LIU_SHI]: 'liushiPalaceName',
  [PalaceLayerEnum.XIAO_XIAN]: 'xiaoXianPalaceName',
} as const;

/** The palaces of the chart arranged last, their names on each layer, and the ways to find one. */
export class ChartPalaces {
  charType = CharType.SANHE;
  arrangeCharContext: OrEmpty<ArrangeCharContext> = {};
  /** In branch order from 子. */
  palaceMap: ReadonlyMap<DizhiRecord, Palace> = new Map();
  /** The same palaces in the order of their decades. */
  palaceSortMap: ReadonlyMap<DizhiRecord, Palace> = new Map();
  benmingPalace: OrEmpty<Palace> = {};
  /** 童限 */
  tongXian: OrEmpty<DaxianPalaceLayer> = {};

  /** Creates twelve new palaces. Every arrangement needs new ones, because it only adds to them. */
  initPalace(layer: PalaceLayerEnum): void {
    this.palaceMap = new Map(
      DizhiCollection.dizhiList.map((dizhi) => [dizhi, new Palace(dizhi, layer)]),
    );
  }

  getPalaceByDizhi(dizhi: DizhiRecord): OrEmpty<Palace> {
    return ObjectUtil.getValueFromMap(this.palaceMap, dizhi);
  }

  /** Throws if there is no such palace. During an arrangement every branch has one. */
  palaceAt(dizhi: DizhiRecord): Palace {
    return present(this.getPalaceByDizhi(dizhi));
  }

  getPalaceByDizhiCode(code: string): OrEmpty<Palace> {
    return this.findPalace((palace) => palace.dizhi.code === code);
  }

  getPalaceByPalaceName(name: PalaceNameRecord): OrEmpty<Palace> {
    return this.findPalace((palace) => palace.benmingPalaceName === name);
  }

  findPalaceByAge(age: number): OrEmpty<Palace> {
    return this.findPalace((palace) => palace.palaceAgeList.includes(age));
  }

  findPalaceByYear(year: number): OrEmpty<Palace> {
    return this.findPalace((palace) => palace.palaceYearList.includes(year));
  }

  /** By lunar month, once a year layer is laid. */
  findPalaceByMonth(lunarMonth: number): OrEmpty<Palace> {
    return this.findPalace((palace) => palace.palaceShowLiuyue.lunarMonth === lunarMonth);
  }

  /** By lunar day, once a month layer is laid. */
  findPalaceByDay(day: number): OrEmpty<Palace> {
    return this.findPalace((palace) => palace.palaceShowLiurisLit.includes(day));
  }

  /** By hour number (1 is 子), once a day layer is laid. */
  findPalaceByHour(hourNumber: number): OrEmpty<Palace> {
    return this.findPalace((palace) => palace.palaceShowLiushiList.includes(hourNumber));
  }

  /** The first match in branch order. */
  findPalace(matches: (palace: Palace) => boolean): OrEmpty<Palace> {
    for (const palace of this.palaceMap.values()) {
      if (matches(palace)) return palace;
    }
    return {};
  }

  /** Names the twelve palaces on a layer, backward from its 命宫, and empties the layers below. */
  arrangePalaceName(start: DizhiRecord, layer: PalaceLayerEnum): void {
    sortDesc(start).forEach((dizhi, i) => {
      const palace = this.palaceAt(dizhi);
      const name = present(PalaceNameCollection.getPalaceNameByOrder(i + 1));
      clearBelow(palace, layer);
      palace[NAME_FIELDS[layer]] = name;
      if (layer === PalaceLayerEnum.BEN_MING && name === P_MING) this.benmingPalace = palace;
    });
  }
}

function clearBelow(palace: Palace, layer: PalaceLayerEnum): void {
  if (layer < PalaceLayerEnum.LIU_NIAN) palace.clearLiuNianInfo();
  if (layer < PalaceLayerEnum.LIU_YUE) palace.clearLiuYueInfo();
  if (layer < PalaceLayerEnum.LIU_RI) palace.clearLiuriInfo();
  if (layer < PalaceLayerEnum.LIU_SHI) palace.clearLiushiInfo();
}
