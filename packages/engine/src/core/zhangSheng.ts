import {
  type DizhiRecord,
  HAI,
  MAO,
  SHEN,
  SI,
  sortAesc,
  sortDesc,
  WU,
  YIN,
  YOU,
  ZI,
} from './dizhi';
import {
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
  type TianGanRecord,
} from './tiangan';
import { NumberUtil, ObjectUtil, type OrEmpty } from './utils';

/** 十二长生 */
export interface ZhangShengRecord {
  readonly code: string;
  readonly name: string;
  readonly index: number;
  desc(): string;
}

const stage = (code: string, name: string, index: number): ZhangShengRecord => ({
  code,
  name,
  index,
  desc: () => name,
});

const ZHANG_SHENG_LIST: readonly ZhangShengRecord[] = [
  stage('Z_ZHANG_SHENG', '长生', 1),
  stage('Z_MU_YU', '沐浴', 2),
  stage('Z_GUAN_DAI', '冠带', 3),
  stage('Z_LIN_GUAN', '临官', 4),
  stage('Z_DI_WANG', '帝旺', 5),
  stage('Z_SHUAI', '衰', 6),
  stage('Z_BING', '病', 7),
  stage('Z_SI', '死', 8),
  stage('Z_MU', '墓', 9),
  stage('Z_JUE', '绝', 10),
  stage('Z_TAI', '胎', 11),
  stage('Z_YANG', '养', 12),
];

/**
 * The branch on which each stem has its 长生. 戊 and 己 follow fire (docs/rules-of-the-craft.md).
 */
const ZHANG_SHENG_STAR_MAP: ReadonlyMap<TianGanRecord, DizhiRecord> = new Map([
  [G_JIA, HAI],
  [G_YI, WU],
  [G_BING, YIN],
  [G_DING, YOU],
  [G_WU, YIN],
  [G_JI, YOU],
  [G_GENG, SI],
  [G_XIN, ZI],
  [G_REN, SHEN],
  [G_GUI, MAO],
]);

/**
 * The 长生 branch of each element, which is that of its yang stem. Earth is missing: 六爻 and 奇门 let it
 * follow water or fire.
 */
export const CHANG_SHENG_START: ReadonlyMap<string, string> = new Map(
  [G_JIA, G_BING, G_GENG, G_REN].map((stem) => [
    stem.wuxing.desc(),
    ZHANG_SHENG_STAR_MAP.get(stem)?.name ?? '',
  ]),
);

export const ZhangShengUtil = {
  ZHANG_SHENG_LIST,
  ZHANG_SHENG_STAR_MAP,

  /** The growth stage of a stem on a branch: yang stems count forward, yin stems backward. */
  fetchZhangSheng(tianGan: TianGanRecord, dizhi: DizhiRecord): OrEmpty<ZhangShengRecord> {
    const start = ObjectUtil.getValueFromMap(ZHANG_SHENG_STAR_MAP, tianGan);
    if (ObjectUtil.isNull(start)) return {};
    const run = NumberUtil.isOdd(tianGan.index) ? sortAesc(start) : sortDesc(start);
    return ZHANG_SHENG_LIST[run.indexOf(dizhi)] ?? {};
  },
};
