/*
 * Guards the lookups by name and the agreement between the vocabulary tables, whose keys must
 * match the names used by the chart.
 */
import { expect, it } from 'vitest';
import { S_ZI_WEI } from '../ziwei/stars';
import { PalaceNameCollection } from '../ziwei/palaceName';
import { siHuaBase } from './tables';
import { palaceSummary, palaceVocabOf, starNatureLine, starVocab, starVocabOf } from './vocab';

it('finds an entry by its exact name only', () => {
  expect(starVocabOf(S_ZI_WEI.name)?.keywords.slice(0, 2)).toEqual(['尊贵', '独立']);
  expect(palaceVocabOf('命宫')?.keywords).toHaveLength(7);
  // The near misses lack or add 宫, while `constructor` would be found on a plain object through
  // its prototype.
  for (const name of ['命', '兄弟宫', '大命', 'constructor']) {
    expect(palaceVocabOf(name), name).toBeUndefined();
  }
  for (const name of ['左辅', '天機', 'toString', '']) {
    expect(starVocabOf(name), name).toBeUndefined();
    expect(starNatureLine(name), name).toBe('');
  }
  expect(starNatureLine('紫微')).toBe('阴土（己土） · 帝王星');
  expect(palaceSummary('命')).toBe('命：暂无宫位词条。');
});

it('has every natal palace and every main star in each table that is keyed by them', () => {
  const palaces = PalaceNameCollection.palaceNameList.map(({ name }) => name);
  const stars = Object.keys(starVocab);
  expect(stars).toHaveLength(14);
  // Listing the missing names, rather than counting them, makes a failure say which palace lacks
  // an entry.
  expect(palaces.filter((name) => !palaceVocabOf(name))).toEqual([]);
  for (const entry of Object.values(siHuaBase)) {
    // `toEqual` on arrays also compares order, so the keys must follow the order of the palace
    // list and of the star table.
    expect(Object.keys(entry.palaceInfluence)).toEqual(palaces);
    expect(Object.keys(entry.starInfluence)).toEqual(stars);
  }
});
