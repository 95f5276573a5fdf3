import { juMethodLabel, type QimenPlateConfig } from '@vondrel/qimen';
import {
  AN_GAN_TEXTS,
  CENTER_GONG_TEXTS,
  GOD_STYLE_TEXTS,
  KONG_TEXTS,
  MA_STAR_TEXTS,
  TIAN_QIN_TEXTS,
} from '../../settings/qimenTexts';

/** Tabs of older versions may lack the lists. */
type Lists = 'maStars' | 'kongWang';
type TabConfig = Omit<QimenPlateConfig, Lists> & Partial<Pick<QimenPlateConfig, Lists>>;

/** The rules of a tab in one line. */
export function configSummary(config: TabConfig): string {
  const { maStars = [], kongWang = [] } = config;
  return [
    `取局法 ${juMethodLabel(config.juMethod)}`,
    `暗干取法 ${AN_GAN_TEXTS[config.anGanMethod]}`,
    // 飞盘 moves through the centre, so these rules don't apply to it.
    ...(config.dish === 'FEIPAN'
      ? []
      : [
          `八神用字 ${GOD_STYLE_TEXTS[config.godStyle]}`,
          `天禽口径 ${TIAN_QIN_TEXTS[config.tianQin]}`,
          `中宫寄宫 ${CENTER_GONG_TEXTS[config.centerGong]}`,
        ]),
    `马星 ${maStars.map((star) => MA_STAR_TEXTS[star]).join('/') || '—'}`,
    `空亡 ${kongWang.map((pillar) => KONG_TEXTS[pillar]).join('/') || '—'}`,
    `长生口径 土${config.changShengEarthAs === 'water' ? '寄申(六爻)' : '寄寅(奇门)'}`,
    config.showPatterns ? '出格局' : '不排格局',
    '口径在建页签时定下；改设置后点页头「应用设置」刷新',
  ].join(' · ');
}
