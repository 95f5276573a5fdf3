/*
 * Builds the catalogue of stars as one constant record for each, which other modules use both by
 * name and as a whole namespace. Two small factories make the records: star gives a fixed label,
 * liuStar a label that depends on the layer asked for. The constants are evaluated once at load,
 * so all importers share the same objects, and a map keyed by a record finds it only by that
 * object, not by a copy with the same code. Export name and code must be the same text, since the
 * brightness table finds its records by export name and its words by code.
 */
import { PalaceLayerEnum } from './palaceLayer';

/**
 * The order of the numbers counts: a comparison such as starLevel <= FOUR keeps the first four
 * levels and leaves out the rings and the flowing stars.
 */
export enum StarLevelEnum {
  /** 主星 */
  ONE = 0,
  /** 左辅 右弼 文昌 文曲 */
  TWO = 1,
  /**
   * 天魁 to 天姚, the one level whose stars are of all three types.
   */
  THREE = 2,
  /** 杂曜 */
  FOUR = 3,
  /** 博士, 岁前 and 将前 rings */
  FIVE = 4,
  /** 流曜 */
  SIX = 5,
}

/**
 * Chosen by hand for each star, not derived from its level. Flowing stars carry no type.
 */
export enum StarTypeEnum {
  /**
   * The four stars of level TWO, with 天魁 and 天钺.
   */
  JI = 0,
  /**
   * 地劫, 地空, 擎羊, 陀罗, 火星 and 铃星.
   */
  XIONG = 1,
  /**
   * The value of all stars not listed under the other two, the main stars included.
   */
  MIDDLE = 2,
}

export interface StarRecord {
  /** Unique, unlike the name, which a ring star may share. */
  readonly code: string;
  /**
   * Not fit as a key: 大耗 is the name of S_DA_HAO in level FOUR and of S_DA_HAOH in a ring.
   */
  readonly name: string;
  readonly starLevel: StarLevelEnum;
  readonly starType: StarTypeEnum;
  desc(): string;
}

/** A flowing star of the time layers; `desc` names it by its layer. */
export interface LiuStarRecord {
  readonly code: string;
  /**
   * Two characters, the first of them 流, which desc replaces.
   */
  readonly name: string;
  readonly starLevel: StarLevelEnum;
  /**
   * Takes the layer as an argument because one record serves all layers and does not know where it
   * has been laid.
   */
  desc(layer: PalaceLayerEnum): string;
}

/**
 * Short names for the rows below. This needs plain enums, which are objects at run time; a const
 * enum could not be destructured. Both lines must stand before the first star, as the rows are
 * evaluated from top to bottom.
 */
const { ONE, TWO, THREE, FOUR, FIVE, SIX } = StarLevelEnum;
const { JI, XIONG, MIDDLE } = StarTypeEnum;

/**
 * Makes the record of a star whose label is the same everywhere, so desc just returns the name.
 * Level and type are separate enums, so swapping the two arguments fails to compile. A code that
 * differs from its constant does compile; only the catalogue test finds it.
 */
const star = (
  code: string,
  name: string,
  starLevel: StarLevelEnum,
  starType: StarTypeEnum,
): StarRecord => ({ code, name, starLevel, starType, desc: () => name });

/**
 * The character that stands for 流 in each layer. Layers without an entry, such as the natal one
 * and the decade, get 大 from liuStar.
 */
const LAYER_PREFIX: ReadonlyMap<PalaceLayerEnum, string> = new Map([
  [PalaceLayerEnum.LIU_NIAN, '年'],
  [PalaceLayerEnum.LIU_YUE, '月'],
  [PalaceLayerEnum.LIU_RI, '日'],
  [PalaceLayerEnum.LIU_SHI, '时'],
]);

/**
 * Makes a flowing star. The level is fixed to SIX, so the caller gives only code and name.
 */
const liuStar = (code: string, name: string): LiuStarRecord => ({
  code,
  name,
  starLevel: SIX,
  // Swaps the first character for that of the layer: 流昌 is 年昌 in the year layer and 大昌 in the
  // decade. The name must therefore keep its one-character prefix.
  desc: (layer) => (LAYER_PREFIX.get(layer) ?? '大') + name.slice(1),
});

/**
 * The fourteen main stars.
 */
export const S_ZI_WEI = star('S_ZI_WEI', '紫微', ONE, MIDDLE);
export const S_TIAN_JI = star('S_TIAN_JI', '天机', ONE, MIDDLE);
export const S_TAI_YANG = star('S_TAI_YANG', '太阳', ONE, MIDDLE);
export const S_WU_QU = star('S_WU_QU', '武曲', ONE, MIDDLE);
export const S_TIAN_TONG = star('S_TIAN_TONG', '天同', ONE, MIDDLE);
export const S_LIAN_ZHEN = star('S_LIAN_ZHEN', '廉贞', ONE, MIDDLE);
export const S_TIAN_FU = star('S_TIAN_FU', '天府', ONE, MIDDLE);
export const S_TAI_YIN = star('S_TAI_YIN', '太阴', ONE, MIDDLE);
export const S_TAN_LANG = star('S_TAN_LANG', '贪狼', ONE, MIDDLE);
export const S_JU_MEN = star('S_JU_MEN', '巨门', ONE, MIDDLE);
export const S_TIAN_XIANG = star('S_TIAN_XIANG', '天相', ONE, MIDDLE);
export const S_TIAN_LIANG = star('S_TIAN_LIANG', '天梁', ONE, MIDDLE);
export const S_QI_SHA = star('S_QI_SHA', '七杀', ONE, MIDDLE);
export const S_PO_JUN = star('S_PO_JUN', '破军', ONE, MIDDLE);

/**
 * Here the type changes to JI, though a brightness is still given for each of these.
 */
export const S_ZUO_FU = star('S_ZUO_FU', '左辅', TWO, JI);
export const S_YOU_BI = star('S_YOU_BI', '右弼', TWO, JI);
export const S_WEN_CHANG = star('S_WEN_CHANG', '文昌', TWO, JI);
export const S_WEN_QU = star('S_WEN_QU', '文曲', TWO, JI);

/**
 * Level THREE begins with its two JI stars, then come six of XIONG and six of MIDDLE.
 */
export const S_TIAN_KUI = star('S_TIAN_KUI', '天魁', THREE, JI);
export const S_TIAN_YUE = star('S_TIAN_YUE', '天钺', THREE, JI);
export const S_DI_JIE = star('S_DI_JIE', '地劫', THREE, XIONG);
export const S_DI_KONG = star('S_DI_KONG', '地空', THREE, XIONG);
export const S_QING_YANG = star('S_QING_YANG', '擎羊', THREE, XIONG);
export const S_TUO_LUO = star('S_TUO_LUO', '陀罗', THREE, XIONG);
export const S_HUO_XING = star('S_HUO_XING', '火星', THREE, XIONG);
export const S_LING_XING = star('S_LING_XING', '铃星', THREE, XIONG);
export const S_LU_CUN = star('S_LU_CUN', '禄存', THREE, MIDDLE);
export const S_TIAN_MA = star('S_TIAN_MA', '天马', THREE, MIDDLE);
export const S_HONG_LUAN = star('S_HONG_LUAN', '红鸾', THREE, MIDDLE);
export const S_TIAN_XI = star('S_TIAN_XI', '天喜', THREE, MIDDLE);
export const S_TIAN_XING = star('S_TIAN_XING', '天刑', THREE, MIDDLE);
export const S_TIAN_YAO = star('S_TIAN_YAO', '天姚', THREE, MIDDLE);

/**
 * Level FOUR, all of type MIDDLE. Within levels ONE to FOUR no name occurs twice.
 */
export const S_TIAN_GUAN = star('S_TIAN_GUAN', '天官', FOUR, MIDDLE);
/**
 * 天福, not the main star 天府, whose code lacks the last letter.
 */
export const S_TIAN_FUF = star('S_TIAN_FUF', '天福', FOUR, MIDDLE);
export const S_TIAN_CHU = star('S_TIAN_CHU', '天厨', FOUR, MIDDLE);
export const S_JIE_KONG = star('S_JIE_KONG', '截空', FOUR, MIDDLE);
export const S_KONG_WANG = star('S_KONG_WANG', '空亡', FOUR, MIDDLE);
export const S_XUN_KONG = star('S_XUN_KONG', '旬空', FOUR, MIDDLE);
export const S_TIAN_KONG = star('S_TIAN_KONG', '天空', FOUR, MIDDLE);
export const S_TIAN_KU = star('S_TIAN_KU', '天哭', FOUR, MIDDLE);
export const S_TIAN_XU = star('S_TIAN_XU', '天虚', FOUR, MIDDLE);
export const S_GU_CHEN = star('S_GU_CHEN', '孤辰', FOUR, MIDDLE);
export const S_GUA_XIU = star('S_GUA_XIU', '寡宿', FOUR, MIDDLE);
export const S_JIE_SHA = star('S_JIE_SHA', '劫煞', FOUR, MIDDLE);
export const S_DA_HAO = star('S_DA_HAO', '大耗', FOUR, MIDDLE);
export const S_FEI_LIAN = star('S_FEI_LIAN', '蜚廉', FOUR, MIDDLE);
export const S_PO_SUI = star('S_PO_SUI', '破碎', FOUR, MIDDLE);
export const S_HUA_GAI = star('S_HUA_GAI', '华盖', FOUR, MIDDLE);
export const S_XIAN_CHI = star('S_XIAN_CHI', '咸池', FOUR, MIDDLE);
export const S_LONG_DE = star('S_LONG_DE', '龙德', FOUR, MIDDLE);
export const S_YUE_DE = star('S_YUE_DE', '月德', FOUR, MIDDLE);
export const S_TIAN_DE = star('S_TIAN_DE', '天德', FOUR, MIDDLE);
/**
 * The one star of levels ONE to FOUR without a row in the brightness table, so its brightness is
 * empty on every branch.
 */
export const S_NIAN_JIE = star('S_NIAN_JIE', '年解', FOUR, MIDDLE);
export const S_TIAN_CAI = star('S_TIAN_CAI', '天才', FOUR, MIDDLE);
export const S_TIAN_SHOU = star('S_TIAN_SHOU', '天寿', FOUR, MIDDLE);
export const S_LONG_CHI = star('S_LONG_CHI', '龙池', FOUR, MIDDLE);
export const S_FENG_GE = star('S_FENG_GE', '凤阁', FOUR, MIDDLE);
export const S_FENG_GAO = star('S_FENG_GAO', '封诰', FOUR, MIDDLE);
export const S_TAI_FU = star('S_TAI_FU', '台辅', FOUR, MIDDLE);
export const S_JIE_SHEN = star('S_JIE_SHEN', '解神', FOUR, MIDDLE);
export const S_TIAN_WU = star('S_TIAN_WU', '天巫', FOUR, MIDDLE);
/**
 * 天月; the code without the final Y belongs to 天钺.
 */
export const S_TIAN_YUEY = star('S_TIAN_YUEY', '天月', FOUR, MIDDLE);
export const S_YIN_SHA = star('S_YIN_SHA', '阴煞', FOUR, MIDDLE);
export const S_TIAN_SHANG = star('S_TIAN_SHANG', '天伤', FOUR, MIDDLE);
export const S_TIAN_SHI = star('S_TIAN_SHI', '天使', FOUR, MIDDLE);
export const S_SAN_TAI = star('S_SAN_TAI', '三台', FOUR, MIDDLE);
export const S_BA_ZUO = star('S_BA_ZUO', '八座', FOUR, MIDDLE);
export const S_EN_GUANG = star('S_EN_GUANG', '恩光', FOUR, MIDDLE);
export const S_TIAN_GUI = star('S_TIAN_GUI', '天贵', FOUR, MIDDLE);

/* The three rings, each in the order in which it is laid. */
export const S_BO_SHI = star('S_BO_SHI', '博士', FIVE, MIDDLE);
/**
 * Each ring has twelve stars, one for each branch, so adding or removing one would break the
 * round.
 */
export const S_LI_SHI = star('S_LI_SHI', '力士', FIVE, MIDDLE);
export const S_QING_LONG = star('S_QING_LONG', '青龙', FIVE, MIDDLE);
export const S_XIAO_HAO = star('S_XIAO_HAO', '小耗', FIVE, MIDDLE);
export const S_JIANG_JUN = star('S_JIANG_JUN', '将军', FIVE, MIDDLE);
export const S_ZOU_SHU = star('S_ZOU_SHU', '奏书', FIVE, MIDDLE);
/**
 * 飞廉 of the ring; 蜚廉 in level FOUR is another star with another name.
 */
export const S_FEI_LIANL = star('S_FEI_LIANL', '飞廉', FIVE, MIDDLE);
export const S_XI_SHEN = star('S_XI_SHEN', '喜神', FIVE, MIDDLE);
export const S_BING_FU = star('S_BING_FU', '病符', FIVE, MIDDLE);
export const S_DA_HAOH = star('S_DA_HAOH', '大耗', FIVE, MIDDLE);
export const S_FU_BING = star('S_FU_BING', '伏兵', FIVE, MIDDLE);
export const S_GUAN_FU = star('S_GUAN_FU', '官符', FIVE, MIDDLE);

/**
 * The second ring. When a layer is laid, 岁建 stands on the palace where that layer begins.
 */
export const S_SUI_JIAN = star('S_SUI_JIAN', '岁建', FIVE, MIDDLE);
export const S_HUI_QI = star('S_HUI_QI', '晦气', FIVE, MIDDLE);
export const S_SANG_MEN = star('S_SANG_MEN', '丧门', FIVE, MIDDLE);
export const S_GUAN_SUO = star('S_GUAN_SUO', '贯索', FIVE, MIDDLE);
/**
 * 官符 occurs in two rings, so even name and level together do not identify a star; only the code
 * does.
 */
export const S_GUAN_FUF = star('S_GUAN_FUF', '官符', FIVE, MIDDLE);
export const S_XIAO_HAOH = star('S_XIAO_HAOH', '小耗', FIVE, MIDDLE);
export const S_SUI_PO = star('S_SUI_PO', '岁破', FIVE, MIDDLE);
export const S_LONG_DED = star('S_LONG_DED', '龙德', FIVE, MIDDLE);
export const S_BAI_HU = star('S_BAI_HU', '白虎', FIVE, MIDDLE);
export const S_TIAN_DED = star('S_TIAN_DED', '天德', FIVE, MIDDLE);
export const S_DIAO_KE = star('S_DIAO_KE', '吊客', FIVE, MIDDLE);
export const S_BING_FUF = star('S_BING_FUF', '病符', FIVE, MIDDLE);

/**
 * The third ring. 华盖, 劫煞 and 咸池 repeat names of level FOUR, and their codes end in an extra
 * letter.
 */
export const S_JIANG_XING = star('S_JIANG_XING', '将星', FIVE, MIDDLE);
export const S_PAN_AN = star('S_PAN_AN', '攀鞍', FIVE, MIDDLE);
export const S_SUI_YI = star('S_SUI_YI', '岁驿', FIVE, MIDDLE);
export const S_XI_SHENS = star('S_XI_SHENS', '息神', FIVE, MIDDLE);
export const S_HUA_GAIG = star('S_HUA_GAIG', '华盖', FIVE, MIDDLE);
export const S_JIE_SHAJ = star('S_JIE_SHAJ', '劫煞', FIVE, MIDDLE);
export const S_ZAI_SHA = star('S_ZAI_SHA', '灾煞', FIVE, MIDDLE);
export const S_TIAN_SHA = star('S_TIAN_SHA', '天煞', FIVE, MIDDLE);
export const S_ZHI_BEI = star('S_ZHI_BEI', '指背', FIVE, MIDDLE);
export const S_XIAN_CHIC = star('S_XIAN_CHIC', '咸池', FIVE, MIDDLE);
export const S_YUE_SHA = star('S_YUE_SHA', '月煞', FIVE, MIDDLE);
export const S_WANG_SHEN = star('S_WANG_SHEN', '亡神', FIVE, MIDDLE);

/**
 * The flowing stars. The same ten records are used for every layer, and the layer is passed to
 * desc when the label is needed.
 */
export const S_LIU_CHANG = liuStar('S_LIU_CHANG', '流昌');
export const S_LIU_QU = liuStar('S_LIU_QU', '流曲');
export const S_LIU_KUI = liuStar('S_LIU_KUI', '流魁');
export const S_LIU_YUE = liuStar('S_LIU_YUE', '流钺');
export const S_LIU_LU = liuStar('S_LIU_LU', '流禄');
export const S_LIU_YANG = liuStar('S_LIU_YANG', '流羊');
export const S_LIU_TUO = liuStar('S_LIU_TUO', '流陀');
export const S_LIU_MA = liuStar('S_LIU_MA', '流马');
export const S_LIU_LUAN = liuStar('S_LIU_LUAN', '流鸾');
export const S_LIU_XI = liuStar('S_LIU_XI', '流喜');
