import { CharType } from '@vondrel/engine';
import { beforeAll, expect, test, vi } from 'vitest';
import { buildChart } from '../../charts/ziwei/arrange';
import type { PersonInput } from '../../birth/types';
import type { ChartData } from '../../charts/ziwei/types';
import type { Settings } from '../../settings/types';
import { clickPalace, hitsByPalace, type PalaceView } from './flyingPalace';

const person: PersonInput = {
  name: '甲',
  gender: 'male',
  dateType: 'lunar',
  year: 1984,
  month: 1,
  day: 10,
  hour: 0,
  minute: 30,
};
const untouched: PalaceView = { from: null, lines: [], sanFang: null };

beforeAll(() => {
  // The engine reports every arrangement to the console.
  vi.spyOn(console, 'log').mockReturnValue();
});

const chartWith = (settings: Settings) => buildChart(person, CharType.SIHUA, settings);
const flying = (chart: ChartData, dizhi: string) =>
  clickPalace(chart, untouched, dizhi, false).lines.map(({ star, hua }) => `${star} ${hua}`);

test('a palace sends a line to each star that its stem transforms', () => {
  const chart = chartWith({});
  const view = clickPalace(chart, untouched, '寅', true);
  // 丙: 天同禄 天机权 文昌科 廉贞忌.
  expect(view.lines.map(({ star, hua }) => `${star} ${hua}`)).toEqual([
    '天同 lu',
    '天机 quan',
    '文昌 ke',
    '廉贞 ji',
  ]);
  for (const { to, star } of view.lines)
    expect(chart.palaces.find(({ dizhi }) => dizhi === to)?.mainStars).toContainEqual(
      expect.objectContaining({ name: star }),
    );
  expect(view).toMatchObject({ from: '寅', sanFang: { from: '寅', targets: ['午', '戌', '申'] } });
  expect(clickPalace(chart, view, '寅', true)).toEqual(untouched);
});

test("the lines follow the user's own 四化 table", () => {
  // The palace of 午 is 庚午.
  const chart = chartWith({});
  const other = chartWith({ 'mingpan.sihuaStar.geng': 'YWFT' });
  expect(flying(other, '午')[2]).toBe('天府 ke');
  // The engine has arranged another chart since, as for a question to the AI.
  expect(flying(chart, '午')[2]).toBe('太阴 ke');
});

test('a palace without a stem moves 三方四正 and keeps the lines', () => {
  const chart = chartWith({});
  const bare = {
    ...chart,
    palaceBrief: chart.palaceBrief.map((p) => (p.dizhi === '卯' ? { ...p, tianGan: '' } : p)),
  };
  const view = clickPalace(bare, untouched, '寅', true);
  expect(clickPalace(bare, view, '卯', true)).toEqual({
    ...view,
    sanFang: { from: '卯', targets: ['未', '亥', '酉'] },
  });
});

test('a palace lists all transformations that reach it', () => {
  const line = (to: string, star: string, hua: 'lu' | 'ji') => ({ from: '寅', to, star, hua });
  expect(
    hitsByPalace([line('子', '武曲', 'lu'), line('丑', '太阴', 'ji'), line('子', '天府', 'ji')]),
  ).toEqual({
    子: [
      { star: '武曲', hua: 'lu' },
      { star: '天府', hua: 'ji' },
    ],
    丑: [{ star: '太阴', hua: 'ji' }],
  });
});
