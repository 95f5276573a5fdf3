export * from './calendar';
export {
  CHEN,
  CHOU,
  DizhiCollection,
  type DizhiRecord,
  HAI,
  MAO,
  SHEN,
  SI,
  WEI,
  WU,
  XU,
  YIN,
  YOU,
  ZI,
} from './core/dizhi';
export {
  G_BING,
  G_DING,
  G_GENG,
  G_GUI,
  G_JI,
  G_JIA,
  G_REN,
  G_WU,
  G_XIN,
  G_YI,
  TianGanCollection,
  type TianGanRecord,
} from './core/tiangan';
export { GAN_HE, isPair, LIU_CHONG, LIU_HAI, LIU_HE, ZHI_SAN_HE } from './core/relations';
export { KE_BY_NAME, SHENG_BY_NAME, WuXingEnum, type WuXingRecord } from './core/wuxing';
export { WuXingJuCollection, type WuXingJuRecord } from './core/wuxingju';
export { CHANG_SHENG_START, type ZhangShengRecord, ZhangShengUtil } from './core/zhangSheng';
export { DateTypeEnum, GenderEnum } from './core/enums';
export { NumberUtil, ObjectUtil, type OrEmpty, present } from './core/utils';
export {
  Char,
  CharConfig,
  CharType,
  type EightCharConfig,
  LunarConfigType,
  YesNo,
  ZiShiType,
} from './core/charConfig';
export {
  buildUserConfig,
  CHART_SETTINGS,
  createDefaultUserConfig,
  type UserConfig,
  UserConfigConst,
} from './core/userConfig';
export { byKey, choice, off, on, placed, readValue, type Setting, valuesOf } from './core/setting';
export { CAL_YEAR_ERROR, FanTuiProcessor } from './reverse/fanTui';
export { ArrangeCharContext } from './ziwei/arrangeCharContext';
export { ArrangeCharParam } from './ziwei/arrangeCharParam';
export { ArrangeChartFactory, ArrangeType } from './ziwei/arrangeChartFactory';
export { DaxianPalaceLayer } from './ziwei/daxianPalaceLayer';
export { InputInfo, ZiZhanTypeEnum } from './ziwei/inputInfo';
export { Palace } from './ziwei/palace';
export { PalaceLayerEnum } from './ziwei/palaceLayer';
export { PalaceNameCollection, type PalaceNameRecord } from './ziwei/palaceName';
export { ShowLiuyueInfo } from './ziwei/showLiuyueInfo';
export {
  StarDecorateCollection,
  type StarDecorateRecord,
  StarDecorateTable,
} from './ziwei/starDecorateTable';
export { StarInfo } from './ziwei/starInfo';
export { BRIGHT_STARS, StarStatusTable } from './ziwei/starStatusTable';
export {
  type LiuStarRecord,
  S_ZI_WEI,
  StarLevelEnum,
  type StarRecord,
  StarTypeEnum,
} from './ziwei/stars';
export type { ChartPattern } from './patterns/chartPattern';
export { detectPatterns, getPatternsSummary } from './patterns/detectPatterns';
export { type BasicInterpretation, generateBasicInterpretation } from './reading/interpretation';
export type { PalaceVocabEntry, StarVocabEntry } from './reading/tables';
export {
  palaceSummary,
  palaceVocab,
  palaceVocabOf,
  starNatureLine,
  starVocab,
  starVocabOf,
} from './reading/vocab';
