/*
 * Checks that the values stored for the archive lists agree with the charts, and that
 * `restateBirths` brings them up to date. The second test runs the update four times against a
 * fake database: it fails, is overtaken by a change of rules, completes, and then finds the rules
 * up to date. The runs share `settings`, where the marker for the last applied rules is kept, so
 * their order matters.
 */
import type { BirthRow } from '@vondrel/bridge';
import { expect, test, vi } from 'vitest';
import { birthOfRow } from '../birth/personInput';
import { buildChart } from '../charts/ziwei/arrange';
import { fakePage } from '../lib/fakePage';
import type { Settings } from '../settings/types';
import { statedBirth } from './birthRecord';
import { restateBirths } from './restateBirths';

/**
 * By default a solar birth without a place and without any computed values.
 */
const row = (id: number, bornDate: string, more: Partial<BirthRow> = {}): BirthRow => ({
  id,
  uid: `u_${id}`,
  bornDate,
  dateType: 'EN',
  monthType: 'NORMAL',
  longitude: null,
  bazi: '',
  mingDizhi: null,
  ziweiDizhi: null,
  ...more,
});

// The births lie where rules matter: 23:30 in the late hour of 子, a place far west of the clock's
// meridian, a leap month, and the end of a lunar year.
test.each<[BirthRow, Settings]>([
  [row(1, '1984-02-04 23:30'), {}],
  [row(1, '1984-02-04 23:30'), { 'mingpan.zishi': 'currentDay' }],
  [row(1, '1999-12-31 05:10', { longitude: 75.99 }), {}],
  [row(1, '2023-02-20 11:00', { dateType: 'CN', monthType: 'RUN' }), {}],
  [
    row(1, '2023-02-20 11:00', { dateType: 'CN', monthType: 'RUN' }),
    { 'mingpan.leapMonth': 'currentMonth' },
  ],
  [row(1, '1951-12-30 02:00', { dateType: 'CN' }), {}],
])('the lists show the same values as the chart: %o %o', (birth, settings) => {
  vi.spyOn(console, 'log').mockReturnValue();
  const { palaces } = buildChart(birthOfRow(birth)!, undefined, settings);
  const ziwei = palaces.find(({ mainStars }) => mainStars.some(({ name }) => name === '紫微'));
  expect(statedBirth(birth, settings)).toMatchObject({
    mingDizhi: palaces.find(({ ming }) => ming)?.dizhi,
    ziweiDizhi: ziwei?.dizhi,
  });
});

test('a changed rule updates every birth, also if the first try fails', async () => {
  // Only births 1 and 4 can be restated. The others lack a day or an hour, or name a day that
  // doesn't exist, and must keep what they have.
  const births = [
    row(1, '1984-02-04 23:30', { bazi: '甲子丙寅戊辰壬子', mingDizhi: '寅', ziweiDizhi: '辰' }),
    row(2, '1984-02', { bazi: '甲子' }),
    row(3, '1984-02-31 08:30', { bazi: '甲子' }),
    row(4, '1984-02-04 08:30'),
    row(5, '1984-02-04'),
    row(6, '1984-02-04', { bazi: '癸亥乙丑戊辰' }),
  ];
  const settings: Record<string, string> = { 'mingpan.bazi.splitzi': 'true' };
  const asked = new Set<boolean>();
  const stateBirths = vi.fn((_births: BirthRow[]) => Promise.resolve());
  fakePage({
    'db.getAllSettings': () => Promise.resolve({ ...settings }),
    'db.listBirths': (after: number, onlyIncomplete: boolean) => {
      // A set is enough, since only the kinds of request matter, not their number.
      asked.add(onlyIncomplete);
      // Pages of four make six births take two pages, and a third, empty one ends the loop.
      return Promise.resolve(births.filter(({ id }) => id > after).slice(0, 4));
    },
    'db.stateBirths': stateBirths,
  });
  // Writes to the object that `db.getAllSettings` copies, so the next run sees the marker.
  const setSettingValue = (key: string, value: string) => void (settings[key] = value);
  // `shown` is read at each call, so a test step can change the rules of the app while the
  // database keeps its own.
  const restate = () => restateBirths({ read: () => ({ settings: shown }), setSettingValue });
  let shown = settings;

  stateBirths.mockRejectedValueOnce(new Error('磁盘空间不足'));
  await expect(restate()).rejects.toThrow('磁盘空间不足');
  // The rules change during the update.
  stateBirths.mockImplementationOnce(async () => void (shown = {}));
  await restate();
  // The marker was emptied before storing began and isn't set, because the rules in the app no
  // longer match those used. The next run therefore covers everybody again.
  expect(settings['archive.birthRules']).toBe('');
  shown = settings;
  await restate();
  // The fake database never changes `births`, so the third run finds the same two differences. For
  // birth 1, only the day and hour pillars change.
  expect(stateBirths.mock.lastCall).toEqual([
    [
      { ...births[0], bazi: '甲子丙寅己巳甲子' },
      // Before 立春, in the first lunar month.
      { ...births[3], bazi: '癸亥乙丑戊辰丙辰', mingDizhi: '戌', ziweiDizhi: '亥' },
    ],
  ]);
  expect([...asked]).toEqual([false]);

  // From now on, only persons with missing values are read.
  await restate();
  // The third run stored the current rules, so the fourth no longer asks for everybody.
  expect([...asked]).toEqual([false, true]);
});
