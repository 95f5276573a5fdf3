import { DizhiCollection } from '../core/dizhi';
import * as stars from './stars';

/**
 * A letter for each branch from 子 to 亥; a dot where the star has no brightness. The gaps of 天马,
 * 禄存 and 右弼 are meant (docs/rules-of-the-craft.md).
 */
const BRIGHTNESS = {
  S_ZI_WEI: '闲庙庙旺闲旺庙庙旺平陷旺', // 紫微
  S_TIAN_JI: '庙陷旺旺旺平庙陷旺旺旺平', // 天机
  S_TAI_YANG: '陷陷旺庙旺旺庙旺平平陷陷', // 太阳
  S_WU_QU: '旺庙平陷庙平旺庙平旺庙平', // 武曲
  S_TIAN_TONG: '旺陷平庙旺庙陷陷旺平平庙', // 天同
  S_LIAN_ZHEN: '平旺庙闲旺陷平庙庙平旺陷', // 廉贞
  S_TIAN_FU: '旺庙庙平庙旺旺庙旺平庙旺', // 天府
  S_TAI_YIN: '庙庙陷陷陷陷陷陷旺旺庙庙', // 太阴
  S_TAN_LANG: '旺庙平旺庙陷庙旺平旺庙陷', // 贪狼
  S_JU_MEN: '旺陷庙旺陷庙旺陷庙旺陷庙', // 巨门
  S_TIAN_XIANG: '庙庙庙陷旺平旺平庙陷陷平', // 天相
  S_TIAN_LIANG: '庙旺庙庙旺陷庙旺陷平旺陷', // 天梁
  S_QI_SHA: '旺旺庙陷庙平旺旺庙平庙平', // 七杀
  S_PO_JUN: '庙庙陷旺旺平庙庙陷陷旺平', // 破军
  S_ZUO_FU: '旺庙旺庙庙旺旺庙旺旺庙旺', // 左辅
  S_YOU_BI: '旺庙旺庙庙·旺庙旺旺庙庙', // 右弼
  S_WEN_CHANG: '旺庙陷平旺庙闲平旺庙陷平', // 文昌
  S_WEN_QU: '庙旺陷平旺庙平旺旺庙陷平', // 文曲
  S_TIAN_KUI: '旺旺·庙··庙····旺', // 天魁
  S_TIAN_YUE: '··旺··旺·旺庙庙··', // 天钺
  S_DI_JIE: '陷陷平平陷闲庙平庙平平旺', // 地劫
  S_DI_KONG: '平陷陷平陷庙庙平庙庙陷陷', // 地空
  S_QING_YANG: '陷庙得陷庙利陷庙庙陷庙平', // 擎羊
  S_TUO_LUO: '·庙陷·庙陷·庙陷·庙陷', // 陀罗
  S_HUO_XING: '陷平庙旺陷平庙旺陷平旺旺', // 火星
  S_LING_XING: '陷平庙旺陷平庙旺陷平庙旺', // 铃星
  S_LU_CUN: '旺·庙·旺庙旺·庙旺·庙', // 禄存
  S_TIAN_MA: '··旺··平旺····平', // 天马
  S_HONG_LUAN: '庙陷旺庙陷旺旺陷庙旺陷庙', // 红鸾
  S_TIAN_XI: '旺陷庙旺陷庙庙陷旺庙陷旺', // 天喜
  S_TIAN_XING: '············', // 天刑
  S_TIAN_YAO: '············', // 天姚
  S_TIAN_GUAN: '··平旺旺旺庙庙·平平旺', // 天官
  S_TIAN_FUF: '平·旺平·旺平·庙庙·庙', // 天福
  S_TIAN_CHU: '············', // 天厨
  S_JIE_KONG: '陷闲陷平陷庙庙庙庙庙··', // 截空
  S_KONG_WANG: '············', // 空亡
  S_XUN_KONG: '陷平陷平陷庙庙陷庙庙陷平', // 旬空
  S_TIAN_KONG: '陷平陷平庙庙庙陷旺旺陷平', // 天空
  S_TIAN_KU: '平庙平庙平得陷平庙闲平平', // 天哭
  S_TIAN_XU: '陷庙旺庙陷旺平陷庙旺陷平', // 天虚
  S_GU_CHEN: '··平··陷··平··陷', // 孤辰
  S_GUA_XIU: '·平··陷··闲··陷·', // 寡宿
  S_JIE_SHA: '··平··陷··平··陷', // 劫煞
  S_DA_HAO: '旺平陷闲平陷旺平陷闲平陷', // 大耗
  S_FEI_LIAN: '············', // 蜚廉
  S_PO_SUI: '·陷···陷···平··', // 破碎
  S_HUA_GAI: '·陷··庙··陷··平·', // 华盖
  S_XIAN_CHI: '陷··平··陷··平··', // 咸池
  S_LONG_DE: '············', // 龙德
  S_YUE_DE: '············', // 月德
  S_TIAN_DE: '庙庙平平庙旺旺庙平闲庙平', // 天德
  S_TIAN_CAI: '旺平庙旺陷庙旺平庙旺陷庙', // 天才
  S_TIAN_SHOU: '平庙旺陷庙平平旺旺平庙旺', // 天寿
  S_LONG_CHI: '旺平平庙庙陷闲庙平庙陷旺', // 龙池
  S_FENG_GE: '庙平庙旺陷庙平陷陷庙庙旺', // 凤阁
  S_FENG_GAO: '············', // 封诰
  S_TAI_FU: '············', // 台辅
  S_JIE_SHEN: '庙平庙庙庙旺庙平闲旺庙闲', // 解神
  S_TIAN_WU: '············', // 天巫
  S_TIAN_YUEY: '············', // 天月
  S_YIN_SHA: '············', // 阴煞
  S_TIAN_SHANG: '陷平平陷平平陷陷平平平旺', // 天伤
  S_TIAN_SHI: '陷陷平平陷平平平平陷陷旺', // 天使
  S_SAN_TAI: '平庙平陷庙平旺庙平庙旺平', // 三台
  S_BA_ZUO: '陷庙庙平旺庙旺平庙庙平庙', // 八座
  S_EN_GUANG: '平庙平庙庙平庙旺平陷庙陷', // 恩光
  S_TIAN_GUI: '庙旺平旺旺平庙旺陷庙旺平', // 天贵
};

const RECORDS: Readonly<Record<keyof typeof BRIGHTNESS, stars.StarRecord>> = stars;
/** The stars of the table, in its order. */
export const BRIGHT_STARS = (Object.keys(BRIGHTNESS) as (keyof typeof BRIGHTNESS)[]).map(
  (code) => RECORDS[code],
);

/** 庙旺得利平闲陷: the brightness of each star on each branch. */
export class StarStatusTable {
  static readonly table = new StarStatusTable();

  /** Star code → branch code → word. */
  readonly statusTableMap: ReadonlyMap<string, ReadonlyMap<string, string>> = new Map(
    Object.entries(BRIGHTNESS).map(([code, words]) => [
      code,
      new Map(
        DizhiCollection.dizhiList.map((dizhi) => [
          dizhi.code,
          words.charAt(dizhi.index - 1).replace('·', ''),
        ]),
      ),
    ]),
  );

  static getTable(): StarStatusTable {
    return StarStatusTable.table;
  }

  getStarStatus(star: { readonly code: string }, dizhi: { readonly code: string }): string {
    return this.statusTableMap.get(star.code)?.get(dizhi.code) ?? '';
  }
}
