/*
 * Checks the city table and the lookups on it against facts written down here: rough province
 * bounds, distances between cities and some known coordinates. The tests share `all`, a flat list
 * in table order in which each city also carries its province. The last test turns each city into
 * its stored name and back.
 */
import { expect, test } from 'vitest';
import { CITIES, findPlace, placeOf } from './places';

/** Rough bounds: west, east, south, north. */
const BOUNDS: Readonly<Record<string, readonly [number, number, number, number]>> = {
  北京: [115.4, 117.6, 39.4, 41.1],
  天津: [116.7, 118.1, 38.5, 40.3],
  上海: [120.8, 122.1, 30.6, 31.9],
  重庆: [105.2, 110.2, 28.1, 32.3],
  河北: [113.4, 119.9, 36, 42.7],
  山西: [110.2, 114.6, 34.5, 40.8],
  内蒙古: [97.1, 126.1, 37.4, 53.4],
  辽宁: [118.8, 125.8, 38.7, 43.5],
  吉林: [121.6, 131.4, 40.8, 46.4],
  黑龙江: [121.1, 135.1, 43.4, 53.6],
  江苏: [116.3, 122, 30.7, 35.2],
  浙江: [118, 123, 27, 31.2],
  安徽: [114.8, 119.7, 29.3, 34.7],
  福建: [115.8, 120.8, 23.5, 28.4],
  江西: [113.5, 118.5, 24.4, 30.1],
  山东: [114.7, 122.8, 34.3, 38.5],
  河南: [110.3, 116.7, 31.3, 36.4],
  湖北: [108.3, 116.2, 29, 33.3],
  湖南: [108.7, 114.3, 24.6, 30.2],
  广东: [109.6, 117.4, 20.2, 25.6],
  广西: [104.4, 112.1, 20.8, 26.4],
  海南: [108.5, 112.6, 16.5, 20.2],
  四川: [97.3, 108.6, 26, 34.4],
  贵州: [103.5, 109.6, 24.6, 29.3],
  云南: [97.5, 106.2, 21.1, 29.3],
  西藏: [78.3, 99.2, 26.8, 36.6],
  陕西: [105.4, 111.3, 31.7, 39.6],
  甘肃: [92.3, 108.8, 32.5, 42.9],
  青海: [89.4, 103.1, 31.6, 39.3],
  宁夏: [104.2, 107.7, 35.2, 39.5],
  新疆: [73.4, 96.4, 34.3, 49.2],
  香港: [113.8, 114.5, 22.1, 22.6],
  澳门: [113.5, 113.7, 22.1, 22.3],
  台湾: [119.9, 122.1, 21.8, 25.4],
};

/**
 * Spreading the map gives pairs of province and cities in table order, which the list of close
 * pairs below relies on.
 */
const all = [...CITIES].flatMap(([province, cities]) =>
  cities.map((entry) => ({ ...entry, province })),
);

test('every city occurs once and lies in its province', () => {
  // Order counts here as well, so a province must have the same position in `BOUNDS` as in the
  // table.
  expect([...CITIES.keys()]).toEqual(Object.keys(BOUNDS));
  expect(all).toHaveLength(357);
  // City names must be unique across provinces, because `findPlace` accepts a bare city name and
  // returns the first match.
  expect(new Set(all.map(({ city }) => city)).size).toBe(357);
  const astray = all.filter(({ province, longitude, latitude }) => {
    const [west, east, south, north] = BOUNDS[province]!;
    // The whole condition is negated so that a coordinate that is not a number also counts as
    // astray: each comparison with NaN is false.
    return !(longitude > west && longitude < east && latitude > south && latitude < north);
  });
  expect(astray).toEqual([]);
});

test('only two pairs of cities are close to each other', () => {
  // `slice(index + 1)` compares each pair once and no city with itself. The distance is in plain
  // degrees, where 0.1 is about 11 km from north to south. A city entered with the coordinates of
  // another would appear here.
  const near = all.flatMap((a, index) =>
    all
      .slice(index + 1)
      .filter((b) => Math.hypot(a.longitude - b.longitude, a.latitude - b.latitude) < 0.1)
      .map((b) => a.city + b.city),
  );
  // One pair is separated by a river, the other by a border.
  expect(near).toEqual(['鄂州黄冈', '珠海澳门']);
});

test('the outermost and the largest cities have the right coordinates', () => {
  const seat = (name: string) => {
    const { longitude, latitude } = all.find(({ city }) => city === name)!;
    return `${longitude} ${latitude}`;
  };
  // `toSorted` returns a copy, so `all` keeps its table order for the other tests.
  const by = (key: 'longitude' | 'latitude') =>
    all.toSorted((a, b) => a[key] - b[key]).map((entry) => `${entry.city} ${entry[key]}`);
  expect([by('longitude')[0], by('longitude').at(-1)]).toEqual(['喀什 75.99', '双鸭山 131.159']);
  expect([by('latitude')[0], by('latitude').at(-1)]).toEqual(['三沙 16.84', '大兴安岭 50.412']);
  expect(['北京', '石家庄', '吉林', '乌鲁木齐', '香港'].map(seat)).toEqual([
    '116.407 39.904',
    '114.515 38.042',
    '126.55 43.838',
    '87.617 43.793',
    '114.17 22.32',
  ]);
});

test('a stored birthplace is found again', () => {
  for (const { province, city } of all) {
    // The stored name is province plus city, or a single name if both are equal, as for 吉林.
    const { city: stored } = placeOf(province, city)!;
    expect(findPlace(stored)).toEqual({ province, citySel: city });
  }
  const names = [placeOf('北京', '北京'), placeOf('青海', '海南州'), placeOf('吉林', '吉林')];
  expect(names.map((place) => place?.city)).toEqual(['北京', '青海海南州', '吉林']);
  // A bare city name is found as well, while an unknown place gives empty texts instead of
  // failing.
  expect(findPlace('乌鲁木齐')).toEqual({ province: '新疆', citySel: '乌鲁木齐' });
  expect(findPlace('沙巴')).toEqual({ province: '', citySel: '' });
});
