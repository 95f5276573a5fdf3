import { expect, test } from 'vitest';
import { type ChartData, DEFAULT_LAYER, type LayerState } from '../../../charts/ziwei/types';
import { pickedTimeText } from './pickedTime';

const daxian = [{ age: '26-35', name: '夫妻', ganzhi: '丁酉' }] as ChartData['daxian'];

// 腊月 of 2024 begins with a 己巳 day.
test.each<[Partial<LayerState>, string]>([
  [{}, ''],
  [{ daxianIdx: -1 }, '童限（起限前）'],
  [{ daxianIdx: 0 }, '大限 26-35岁 夫妻 丁酉'],
  [{ daxianIdx: 0, liunianYear: 2032 }, '大限 26-35岁 夫妻 丁酉，流年 2032 壬子'],
  [
    { daxianIdx: 0, liunianYear: 2024, liuyue: 12, liuri: 1, liushi: 1 },
    '大限 26-35岁 夫妻 丁酉，流年 2024 甲辰，流月 腊月 丁丑，流日 初一 己巳，流时 子时 甲子',
  ],
])('%j', (layer, text) => {
  expect(pickedTimeText({ daxian, layer: { ...DEFAULT_LAYER, ...layer } })).toBe(text);
});
