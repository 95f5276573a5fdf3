/*
 * Builds a board for one fixed moment and checks the 宫辞 lines of palace 4, with the pattern marks
 * switched on and off.
 */
import { buildChartForSource, materializeQimenConfig, palaceDetailOf } from '@vondrel/qimen';
import { expect, test } from 'vitest';
import { buildGongCiModel } from './gongCi';

test.each([
  ['1', '迫（门迫） · 反吟（反吟（八门）） ｜ 盘面格局：门迫、反吟（八门）'],
  ['0', '迫（门迫） · 反吟（反吟（八门））'],
])('with 格局标记 at %s the digest says %s', (showPatterns, line) => {
  const config = materializeQimenConfig({ 'qimen.showPatterns': showPatterns });
  const chart = buildChartForSource({ askTime: '2026-02-10 10:30', config })!;
  const shown = { showAnGan: true, showAnZhi: false, showChangSheng: false };
  const model = buildGongCiModel({ chart, config, detail: palaceDetailOf(chart, 4), ...shown });
  expect(model.patternsLine).toBe(line);
  // The 76 is floor(hours / 2) + 1, so the board lies at least 150 and less than 152 hours after
  // the term.
  expect(model.traceLine).toBe('节气 立春 · 中元 · 距交节 6 天 · 交节后第 76 个时辰 · 阳遁');
});
