import { add, type DizhiRecord, MAO } from '../core/dizhi';
import type { TianGanRecord } from '../core/tiangan';
import { present } from '../core/utils';
import type { ChartPalaces } from './chartPalaces';
import { PalaceLayerEnum } from './palaceLayer';
import { StarDecorateTable } from './starDecorateTable';
import { StarPosition } from './starPosition';
import * as stars from './stars';

type LayerMark = `${'daXian' | 'year' | 'month' | 'day' | 'hour'}StarDecorate`;

/** The field that a layer's stem fills, from the outermost layer in. */
const LAYER_MARKS: readonly (readonly [PalaceLayerEnum, LayerMark])[] = [
  [PalaceLayerEnum.DA_XIAN, 'daXianStarDecorate'],
  [PalaceLayerEnum.LIU_NIAN, 'yearStarDecorate'],
  [PalaceLayerEnum.LIU_YUE, 'monthStarDecorate'],
  [PalaceLayerEnum.LIU_RI, 'dayStarDecorate'],
  [PalaceLayerEnum.LIU_SHI, 'hourStarDecorate'],
];

/** 流四化: sets the transformations by the layer's stem and clears those of the layers below it. */
export function addDyncStarDecorate(
  chart: ChartPalaces,
  tianGan: TianGanRecord,
  layer: PalaceLayerEnum,
): void {
  const row = present(StarDecorateTable.getInstance().fetchStarDecorateTable().get(tianGan));
  const marks = LAYER_MARKS.filter(([markLayer]) => markLayer >= layer);
  for (const palace of chart.palaceMap.values()) {
    for (const info of palace.starInfoList) {
      for (const [markLayer, field] of marks) {
        info[field] = (markLayer === layer && row.get(info.star)) || {};
      }
    }
  }
}

export function clearDyncDecorates(chart: ChartPalaces): void {
  for (const palace of chart.palaceMap.values()) {
    for (const info of palace.starInfoList) {
      for (const [, field] of LAYER_MARKS) info[field] = {};
    }
  }
}

/** 安流曜: the flowing stars of a layer by its stem and branch. */
export function addLiuYao(
  chart: ChartPalaces,
  layer: PalaceLayerEnum,
  tianGan: TianGanRecord,
  dizhi: DizhiRecord,
): void {
  clearLiuYao(chart, layer);
  const luCun = present(StarPosition.LU_CUN.get(tianGan));
  const liuLuan = add(MAO, 1 - dizhi.index);
  const places: readonly (readonly [stars.LiuStarRecord, DizhiRecord | undefined])[] = [
    [stars.S_LIU_CHANG, StarPosition.LIU_CHANG.get(tianGan)],
    [stars.S_LIU_QU, StarPosition.LIU_QU.get(tianGan)],
    [stars.S_LIU_KUI, StarPosition.TIAN_KUI.get(tianGan)],
    [stars.S_LIU_YUE, StarPosition.TIAN_YUE.get(tianGan)],
    [stars.S_LIU_LU, luCun],
    [stars.S_LIU_TUO, add(luCun, -1)],
    [stars.S_LIU_YANG, add(luCun, 1)],
    [stars.S_LIU_MA, StarPosition.TIAN_MA_MONTH.get(dizhi.month)],
    [stars.S_LIU_LUAN, liuLuan],
    [stars.S_LIU_XI, add(liuLuan, 6)],
  ];
  for (const [star, place] of places) {
    chart.palaceAt(present(place)).addLiuStar(layer, star);
  }
}

/** Removes the flowing stars of a layer, or those of all layers for the natal one. */
export function clearLiuYao(chart: ChartPalaces, layer: PalaceLayerEnum): void {
  for (const palace of chart.palaceMap.values()) palace.clearLiuStar(layer);
}
