/*
 * Times `buildChart` and `applyChartLayer` and reports medians for a fresh chart, for each depth
 * of time layer and for a layer laid after another person's chart. `applyChartLayer` arranges the
 * natal chart again on each call, so the layer figures include that work.
 */
import { CharType } from '@vondrel/engine';
import { test } from 'vitest';
import { figure, medianMs, percentile } from '../../../../scripts/bench/figure';
import { applyChartLayer, buildChart } from './arrange';
import type { PersonInput } from '../../birth/types';
import { DEFAULT_LAYER, type LayerState } from './types';

const person: PersonInput = {
  name: '甲',
  gender: 'male',
  dateType: 'solar',
  year: 1984,
  month: 2,
  day: 11,
  hour: 8,
  minute: 20,
  longitude: 104.06,
};
const other: PersonInput = { ...person, year: 1990, month: 6 };

/**
 * Each state spreads the one above it, because laying stops at the first choice that is null: 流时
 * needs year, month and day as well.
 */
const decade: LayerState = { ...DEFAULT_LAYER, layer: 'daxian', daxianIdx: 3 };
const year: LayerState = { ...decade, layer: 'liunian', liunianYear: 2024 };
const month: LayerState = { ...year, layer: 'liuyue', liuyue: 5 };
const day: LayerState = { ...month, layer: 'liuri', liuri: 12 };
const hour: LayerState = { ...day, layer: 'liushi', liushi: 7 };

test('arranging a chart and changing its layer', () => {
  // The engine reports every arrangement to the console.
  console.log('');
  const log = console.log;
  console.log = () => {};
  // Alternating two births keeps consecutive runs from arranging the same person.
  const build = medianMs(300, (run) => buildChart(run % 2 ? person : other, CharType.SANHE));
  const chart = buildChart(person, CharType.SANHE);
  const figures = [DEFAULT_LAYER, decade, year, month, day, hour].map(
    (layer) => [layer.layer, medianMs(300, () => applyChartLayer(chart, layer))] as const,
  );
  const between: number[] = [];
  for (let run = 0; run < 200; run++) {
    // Puts the other person into the engine's single shared chart first; this call stays outside
    // the measured span.
    buildChart(other, CharType.SANHE);
    const start = performance.now();
    applyChartLayer(chart, hour);
    between.push(performance.now() - start);
  }
  console.log = log;

  figure('build a chart', build, 'ms');
  for (const [layer, ms] of figures) figure(`change to ${layer}`, ms, 'ms', 3);
  figure('change to liushi after another chart', percentile(between, 0.5), 'ms', 3);
  figure('the same, 95th percentile', percentile(between, 0.95), 'ms');
});
