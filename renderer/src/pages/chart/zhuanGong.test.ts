/*
 * Checks the renamed palaces that result from taking another palace as the first. The cases cover
 * a base-layer name, a name from a time layer, and a time layer without one, which falls back to
 * the palace's own name.
 */
import { expect, test } from 'vitest';
import type { ChartPalace, LayerKey } from '../../charts/ziwei/types';
import { buildZhuanGongMap } from './zhuanGong';

const palaces = [
  { dizhi: '寅', name: '夫妻', layerName: { daxian: '大财' } },
  { dizhi: '午', name: '交友', layerName: {} },
] as ChartPalace[];

test.each<[from: string, layer: LayerKey, expected: Record<string, string>]>([
  ['寅', 'benming', { 寅: '夫之命', 丑: '夫之兄', 子: '夫之夫', 亥: '夫之子', 卯: '夫之父' }],
  ['寅', 'daxian', { 寅: '财之命', 卯: '财之父' }],
  ['午', 'daxian', { 午: '友之命', 巳: '友之兄', 未: '友之父' }],
])('from %s in the layer %s', (from, layer, expected) => {
  const map = buildZhuanGongMap(palaces, from, layer);
  expect(map).toMatchObject(expected);
  // toMatchObject ignores entries that aren't listed, so the count covers the remaining branches.
  expect(Object.keys(map)).toHaveLength(12);
});
