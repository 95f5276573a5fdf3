import { DEFAULT_QIMEN_CONFIG, juMethodLabel, type StoredConfig } from '@vondrel/qimen';
import {
  AN_GAN_TEXTS,
  CENTER_GONG_TEXTS,
  GOD_STYLE_TEXTS,
  KONG_TEXTS,
  MA_STAR_TEXTS,
  TIAN_QIN_TEXTS,
} from '../../settings/qimenTexts';

/** A rule that this version doesn't know is shown as it is stored. */
const textOf = (texts: Readonly<Record<string, string>>, rule: string): string =>
  texts[rule] ?? rule;
const listOf = (texts: Readonly<Record<string, string>>, rules: readonly string[]): string =>
  rules.map((rule) => textOf(texts, rule)).join('/') || '—';

/** The rules of a tab in one line. A tab from before 1.0.0 may lack some. */
export function configSummary(stored: StoredConfig): string {
  const { maStars = [], kongWang = [] } = stored;
  const config = { ...DEFAULT_QIMEN_CONFIG, ...stored };
  return [
    `取局法 ${juMethodLabel(config.juMethod)}`,
    `暗干取法 ${textOf(AN_GAN_TEXTS, config.anGanMethod)}`,
    // 飞盘 moves through the centre, so these rules don't apply to it.
    ...(config.dish === 'FEIPAN'
      ? []
      : [
          `八神用字 ${textOf(GOD_STYLE_TEXTS, config.godStyle)}`,
          `天禽口径 ${textOf(TIAN_QIN_TEXTS, config.tianQin)}`,
          `中宫寄宫 ${textOf(CENTER_GONG_TEXTS, config.centerGong)}`,
        ]),
    `马星 ${listOf(MA_STAR_TEXTS, maStars)}`,
    `空亡 ${listOf(KONG_TEXTS, kongWang)}`,
    `长生口径 土${config.changShengEarthAs === 'water' ? '寄申(六爻)' : '寄寅(奇门)'}`,
    config.showPatterns ? '出格局' : '不排格局',
    '口径在建页签时定下；改设置后点页头「应用设置」刷新',
  ].join(' · ');
}
