import { expect, test } from 'vitest';
import { DEFAULT_LAYER, type LayerState } from '../../../charts/ziwei/types';
import { type PickedLayer, pickLayer } from './pickLayer';

const at = (choice: Partial<LayerState>): LayerState => ({ ...DEFAULT_LAYER, ...choice });
const decade = at({ layer: 'daxian', daxianIdx: 2 });
const year = at({ ...decade, layer: 'liunian', liunianYear: 2010 });
const month = at({ ...year, layer: 'liuyue', liuyue: 3 });
const day = at({ ...month, layer: 'liuri', liuri: 5 });
const hour = at({ ...day, layer: 'liushi', liushi: 1 });

test.each<[string, LayerState, PickedLayer, number, LayerState]>([
  ['open a decade', DEFAULT_LAYER, 'daxian', 2, decade],
  ['open 童限', decade, 'daxian', -1, at({ layer: 'daxian', daxianIdx: -1 })],
  ['open a year', decade, 'liunian', 2010, year],
  ['open a month', year, 'liuyue', 3, month],
  ['open a day', month, 'liuri', 5, day],
  ['open an hour', day, 'liushi', 1, hour],
  ['up from the hour', hour, 'liushi', 1, day],
  ['up from the day', day, 'liuri', 5, month],
  ['up from the month', month, 'liuyue', 3, year],
  ['up from the year', year, 'liunian', 2010, decade],
  ['up from the decade', decade, 'daxian', 2, DEFAULT_LAYER],
  ['a marked entry above the current layer opens that layer', hour, 'liunian', 2010, year],
  ['another month drops the day and the hour', hour, 'liuyue', 4, { ...month, liuyue: 4 }],
])('%s', (_, current, layer, value, expected) => {
  expect(pickLayer(current, layer, value)).toEqual(expected);
});
