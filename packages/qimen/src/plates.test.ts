/*
 * Compares whole boards, cell by cell, with plates written out in full. The rotating cases move
 * stars, doors and gods along the ring of eight and leave the centre without them, while the
 * flying cases run through the nine numbers. The remaining tests cover where the centre lodges and
 * how the duty door counts its hours.
 */
import { expect, test } from 'vitest';
import { castJu, plateOf } from './chart.fixture';
import type { QimenInput } from './types';

interface Case {
  ju: string;
  hour: Parameters<typeof castJu>[1];
  rules?: Partial<QimenInput>;
  /** Heaven stem, star, door and god, in the palaces 1 to 9. */
  plate: string;
}

/**
 * In 阳1 the earth stems put 戊 in 1 and 丙 in 8, so at 丙寅 值符 follows the hour stem from 1 to 8. 丙寅
 * is the third hour of its 旬, so the door counts 1, 2, 3.
 */
const rotating: Record<string, Case> = {
  '值符 goes from 1 to 8 and 值使 from 1 to 3': {
    ju: '阳1',
    hour: '丙寅',
    plate: `癸 天心 惊门 九天; 乙 天英 杜门 勾陈; 丙 天任 休门 螣蛇
            庚 天冲 生门 太阴; 乙 – – –; 丁 天柱 死门 九地
            己 天芮天禽 景门 朱雀; 戊 天蓬 开门 值符; 辛 天辅 伤门 六合`,
  },
  '换局 takes 值符 one palace further, and with it all but the doors': {
    ju: '阳1',
    hour: '丙寅',
    rules: { juMethod: 'HUANJU' },
    plate: `乙 天英 惊门 勾陈; 丙 天任 杜门 螣蛇; 丁 天柱 休门 九地
            癸 天心 生门 九天; 丙 – – –; 辛 天辅 死门 六合
            庚 天冲 景门 太阴; 己 天芮天禽 开门 朱雀; 戊 天蓬 伤门 值符`,
  },
  'with the 旬首 in the centre 天芮 leads, and its door counts from the centre': {
    ju: '阴9',
    hour: '丁未',
    plate: `癸 天辅 休门 太阴; 乙 天蓬 死门 玄武; 丙 天芮天禽 伤门 值符
            庚 天柱 杜门 九天; 乙 – – –; 丁 天冲 开门 六合
            己 天任 惊门 白虎; 戊 天英 生门 螣蛇; 辛 天心 景门 九地`,
  },
  'in the 甲 hour everything is at home': {
    ju: '阴9',
    hour: '甲辰',
    rules: { tianQin: 'qin_rui_in_kun', godStyle: 'gouchen_zhuque' },
    plate: `乙 天蓬 休门 朱雀; 丙 天禽天芮 死门 值符; 丁 天冲 伤门 六合
            癸 天辅 杜门 太阴; 丙 – – –; 辛 天心 开门 九地
            庚 天柱 惊门 九天; 己 天任 生门 勾陈; 戊 天英 景门 螣蛇`,
  },
};

/**
 * A yin dun reverses the flight of the layers. A forward switch undoes that for its own layer
 * without moving the palace where the leading star, door, god or stem lands.
 */
const flying: Record<string, Case> = {
  'forward in a yang dun': {
    ju: '阳1',
    hour: '丙寅',
    plate: `庚 天冲 生门 太阴; 辛 天辅 景门 六合; 壬 天禽 休门 勾陈
            癸 天心 死门 太常; 丁 天柱 伤门 朱雀; 丙 天任 杜门 九地
            乙 天英 中门 九天; 戊 天蓬 开门 值符; 己 天芮 惊门 螣蛇`,
  },
  'eight doors pass the centre by': {
    ju: '阳1',
    hour: '丙寅',
    rules: { feiPan: { centerMenIn: false } },
    plate: `庚 天冲 生门 太阴; 辛 天辅 景门 六合; 壬 天禽 休门 勾陈
            癸 天心 死门 太常; 丁 天柱 – 朱雀; 丙 天任 伤门 九地
            乙 天英 杜门 九天; 戊 天蓬 开门 值符; 己 天芮 惊门 螣蛇`,
  },
  'backward in a yin dun': {
    ju: '阴9',
    hour: '丁未',
    plate: `丁 天柱 开门 太阴; 癸 天心 中门 螣蛇; 壬 天禽 杜门 值符
            辛 天辅 伤门 九天; 庚 天冲 死门 九地; 己 天芮 休门 玄武
            戊 天蓬 景门 太常; 乙 天英 生门 白虎; 丙 天任 惊门 六合`,
  },
  'gods, stars and doors forward in a yin dun too': {
    ju: '阴9',
    hour: '丁未',
    rules: { feiPan: { shenForward: true, xingForward: true, menForward: true } },
    plate: `丁 天冲 惊门 九地; 癸 天辅 生门 九天; 壬 天禽 景门 值符
            辛 天心 休门 螣蛇; 庚 天柱 死门 太阴; 己 天任 伤门 六合
            戊 天英 杜门 白虎; 乙 天蓬 中门 太常; 丙 天芮 开门 玄武`,
  },
  'heaven stems forward in a yin dun too': {
    ju: '阴9',
    hour: '丁未',
    rules: { feiPan: { tianGanForward: true } },
    plate: `庚 天柱 开门 太阴; 辛 天心 中门 螣蛇; 壬 天禽 杜门 值符
            癸 天辅 伤门 九天; 丁 天冲 死门 九地; 丙 天芮 休门 玄武
            乙 天蓬 景门 太常; 戊 天英 生门 白虎; 己 天任 惊门 六合`,
  },
};

const all = [
  ...Object.entries(rotating).map(([what, given]) => ({ what, dish: 'ZHUANPAN', ...given })),
  ...Object.entries(flying).map(([what, given]) => ({ what, dish: 'FEIPAN', ...given })),
];

test.each(all)('$dish: $what', ({ ju, hour, rules, dish, plate }) => {
  // Trimming makes the indentation of the plates irrelevant; palace n is cell n − 1.
  const expected = plate.split(/;|\n/).map((cell) => cell.trim());
  expect(plateOf(castJu(ju, hour, { dish, ...rules }))).toEqual(expected);
});

test.each([
  ['kun2', '天芮 2→3 死门 2→2', 2, '乙'],
  ['gen8', '天任 8→3 生门 8→2', 8, '乙'],
  ['yin_yang', '天任 8→3 生门 8→2', 8, '乙'],
  ['none', '天芮 2→3 死门 2→2', null, '壬'],
] as const)('the centre lodges by %s', (centerGong, duty, jiGong, gan) => {
  // The 旬首 stem 壬 lies in the centre. The star therefore leaves from a substitute palace, but the
  // door counts down from 5 itself: the fourth hour gives 5, 4, 3, 2 in all four rows.
  const { zhiFuZhiShi: at, palaces } = castJu('阴9', '丁未', { centerGong });
  const star = `${at.xing} ${at.yuanGong}→${at.luoGong}`;
  expect(`${star} ${at.men} ${at.menYuanGong}→${at.menLuoGong}`).toBe(duty);
  // A lodged centre shows the heaven stem of its host palace; under none it keeps its own 壬.
  expect([palaces[4]?.jiGong, palaces[4]?.tianGan]).toEqual([jiGong, gan]);
});

test.each([
  ['阴9', '丁未', '中门'],
  ['阳1', '戊辰', '休门'],
] as const)('without 中门 there is no %s board at %s', (ju, hour, men) => {
  // At 丁未 the duty door is 中门 itself; at 戊辰 休门 counts from 1 to 5 and would land in the centre.
  // Neither works when the centre takes no door.
  const flown = (centerMenIn: boolean) =>
    castJu(ju, hour, { dish: 'FEIPAN', feiPan: { centerMenIn } });
  expect(() => flown(false)).toThrow(/^\[qimen\] .*「中门参与飞宫」已关/);
  expect(flown(true).zhiFuZhiShi.men).toBe(men);
});

test('the tenth hour of a 旬 brings the flying 值使 home', () => {
  // Nine steps from 1 through nine palaces lead back to 1.
  expect(castJu('阳1', '癸酉', { dish: 'FEIPAN' }).zhiFuZhiShi.menLuoGong).toBe(1);
});
