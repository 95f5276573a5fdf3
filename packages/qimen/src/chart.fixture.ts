import { buildQimenChart } from './chart';
import { parseAskTime } from './tab';
import type { QimenChart, QimenInput } from './types';
import { defaultWangShuaiConfig } from './wangShuai';

/** 2024-01-01 is a 甲子 day, 2024-01-04 a 丁卯 day; 冬至 is in force and the month is 甲子. */
export const HOURS = {
  乙丑: '2024-01-01 02:00',
  丙寅: '2024-01-01 04:00',
  丁卯: '2024-01-01 06:00',
  戊辰: '2024-01-01 08:00',
  癸酉: '2024-01-01 18:00',
  甲辰: '2024-01-04 08:00',
  丁未: '2024-01-04 14:00',
} as const;

export function cast(askTime: string, rules: Partial<QimenInput> = {}): QimenChart {
  const moment = parseAskTime(askTime);
  if (!moment) throw new Error(`no moment: ${askTime}`);
  return buildQimenChart({ askTime: moment, wangShuai: defaultWangShuaiConfig(), ...rules });
}

/** A board of a given bureau, such as 阳1 or 阴9, and hour. */
export function castJu(
  ju: string,
  hour: keyof typeof HOURS,
  rules: Partial<QimenInput> = {},
): QimenChart {
  const dun = ju.startsWith('阳') ? 'yang' : 'yin';
  return cast(HOURS[hour], { manualJu: { dun, number: Number(ju.slice(1)) }, ...rules });
}

/** Heaven stem, star, door and god of the palaces 1 to 9; – for an empty place. */
export function plateOf(chart: QimenChart): string[] {
  return chart.palaces.map(({ tianGan, xing, men, shen }) =>
    [tianGan, xing, men, shen].map((name) => name ?? '–').join(' '),
  );
}
