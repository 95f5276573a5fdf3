/*
 * Checks that the two response tables are complete and that the lookups and derived readings give
 * the right entry, grade and verdict. The cases go through the exported functions, so they also
 * cover how the indexes are keyed and how a grade becomes ji, ping or xiong.
 */
import { expect, test } from 'vitest';
import { GAN_GAN_TABLE } from './ganGanTable';
import { derivedGanPairKeYing, ganGanKeYingOf, starDoorKeYingOf } from './keYing';
import { QI_YI_ORDER, RING_MEN } from './palaces';
import { STAR_DOOR_TABLE } from './starDoorTable';

test('every pair of stems and every star with a door has its own text', () => {
  const pairs = QI_YI_ORDER.flatMap((tian) => QI_YI_ORDER.map((di) => tian + di));
  // Sorting both sides ignores the order of the table but still catches a missing or repeated
  // pair: 9 heaven stems by 9 earth stems give 81 keys.
  expect(GAN_GAN_TABLE.map(([gans]) => gans).toSorted()).toEqual(pairs.toSorted());
  expect(new Set(GAN_GAN_TABLE.map(([, , , meaning]) => meaning)).size).toBe(81);

  const stars = '天蓬 天芮 天冲 天辅 天禽 天心 天柱 天任'.split(' ');
  // Here the order counts as well: the doors follow the ring within each star, and 8 stars by 8
  // doors give 64 rows. 天英 has none.
  expect(STAR_DOOR_TABLE.map(([xing, men]) => xing + men)).toEqual(
    stars.flatMap((xing) => RING_MEN.map((men) => xing + men)),
  );
  expect(new Set(STAR_DOOR_TABLE.map(([, , name]) => name)).size).toBe(64);
});

test.each([
  ['戊', '丙', '龙回首（青龙返首） 吉 ji'],
  ['戊', '乙', '青龙和会 中 ping'],
  ['庚', '癸', '大格 凶 xiong'],
  ['癸', '戊', '天乙会合 中 ping'],
  ['甲', '戊', undefined],
])('%s over %s', (tian, di, expected) => {
  const item = ganGanKeYingOf(tian, di);
  expect(item && `${item.name} ${item.gradeText} ${item.jiXiong}`).toBe(expected);
});

test.each([
  ['天芮天禽', '休门', '天芮休门 大吉 ji'],
  ['天禽天芮', '死门', '天芮死门 大凶 xiong'],
  ['天禽', '景门', '天禽景门 小凶 xiong'],
  ['天英', '休门', undefined],
  ['天蓬', '中门', undefined],
])('%s with %s', (xing, men, expected) => {
  const item = starDoorKeYingOf(xing, men);
  expect(item && `${item.key} ${item.gradeText} ${item.jiXiong}`).toBe(expected);
});

test.each([
  ['GAN_DOOR', '戊', '开门', 'ji 天盘戊（土）生开门（金）：顺，事可借力'],
  ['GAN_DOOR', '庚', '伤门', 'xiong 天盘庚（金）克伤门（木）：天盘庚压制伤门，受阻'],
  ['GAN_DOOR', '庚', '景门', 'xiong 景门（火）克天盘庚（金）：天盘庚被景门所制'],
  ['GAN_STAR', '壬', '天心', 'ji 天心（金）生天盘壬（水）：得助'],
  ['GAN_STAR', '己', '天禽天芮', 'ping 天盘己与天禽天芮同属土：比和'],
  ['GAN_DOOR', '戊', '中门', undefined],
] as const)('%s: %s with %s follows from their elements', (kind, gan, other, expected) => {
  const item = derivedGanPairKeYing(kind, gan, other);
  expect(item && `${item.jiXiong} ${item.text}`).toBe(expected);
});
