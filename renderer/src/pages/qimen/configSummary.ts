import { juMethodLabel, type QimenPlateConfig } from '@vondrel/qimen';
import { textOfOption } from '../../settings/controls/options';
import {
  AN_GAN_OPTS,
  CENTER_GONG_OPTS,
  GOD_STYLE_OPTS,
  KONG_OPTS,
  MA_STAR_OPTS,
  TIAN_QIN_OPTS,
} from '../../settings/qimen/options';

/** Tabs of older versions may lack the lists. */
type Lists = 'maStars' | 'kongWang';
type TabConfig = Omit<QimenPlateConfig, Lists> & Partial<Pick<QimenPlateConfig, Lists>>;

/** The rules of a tab in one line. */
export function configSummary(config: TabConfig): string {
  const { maStars = [], kongWang = [] } = config;
  return [
    `取局法 ${juMethodLabel(config.juMethod)}`,
    `暗干取法 ${textOfOption(AN_GAN_OPTS, config.anGanMethod)}`,
    // 飞盘 flies through the centre and knows none of these.
    ...(config.dish === 'FEIPAN'
      ? []
      : [
          `八神用字 ${textOfOption(GOD_STYLE_OPTS, config.godStyle)}`,
          `天禽口径 ${textOfOption(TIAN_QIN_OPTS, config.tianQin)}`,
          `中宫寄宫 ${textOfOption(CENTER_GONG_OPTS, config.centerGong)}`,
        ]),
    `马星 ${maStars.map((star) => textOfOption(MA_STAR_OPTS, star)).join('/') || '—'}`,
    `空亡 ${kongWang.map((pillar) => textOfOption(KONG_OPTS, pillar)).join('/') || '—'}`,
    `长生口径 土${config.changShengEarthAs === 'water' ? '寄申(六爻)' : '寄寅(奇门)'}`,
    config.showPatterns ? '出格局' : '不排格局',
    '口径在建页签时定下；改设置后点页头「应用设置」刷新',
  ].join(' · ');
}
