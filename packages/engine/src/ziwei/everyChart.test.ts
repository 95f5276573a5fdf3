import { beforeAll, expect, test, vi } from 'vitest';
import { CharType } from '../core/charConfig';
import { GenderEnum } from '../core/enums';
import { present, SeededRandom } from '../core/utils';
import { arrange, configure, solarBirth } from './chart.fixture';
import type { Palace } from './palace';
import { StarLevelEnum } from './stars';

beforeAll(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  configure();
});

const layerNames = [
  'benmingPalaceName',
  'daxianPalaceName',
  'liunianPalaceName',
  'liuyuePalaceName',
  'liuriPalaceName',
  'liushiPalaceName',
] as const;

test('births from 1900 to 2099: each main star once, each name once per layer, decades without gaps', () => {
  const random = new SeededRandom(20260110);
  for (let run = 0; run < 3000; run++) {
    const birth = [
      random.nextInt(1900, 2099),
      random.nextInt(1, 12),
      random.nextInt(1, 28),
      random.nextInt(0, 23),
      random.nextInt(0, 59),
    ];
    const gender = run % 2 ? GenderEnum.MAIL : GenderEnum.FEMAIL;
    const charType = [CharType.SANHE, CharType.SANHE, CharType.FEIXING, CharType.SIHUA][run % 4];
    const chart = arrange(solarBirth(birth, gender), charType);
    const about = `${birth.join('-')} ${gender} ${charType}`;

    const decades = [...chart.getPalaceSortMap().values()];
    const decade = present(decades[random.nextInt(0, 11)]);
    const year = decade.startYear + random.nextInt(0, 9);
    const month = random.nextInt(1, 12);
    const day = random.nextInt(1, 29);
    chart.arrangeDaxian(decade.dizhi);
    chart.arrangeLiunian(present(chart.findPalaceByYear(year)), year, true);
    chart.arrangeLiuyue(present(chart.findPalaceByMonth(month)), month);
    chart.arrangeLiuri(present(chart.findPalaceByDay(day)), year, month, day);
    chart.arrangeLiushi(present(chart.findPalaceByHour(random.nextInt(1, 12))), year, month, day);

    const palaces = [...chart.getPalaceMap().values()];
    const main = palaces
      .flatMap(({ starInfoList }) => starInfoList)
      .filter(({ star }) => star.starLevel === StarLevelEnum.ONE);
    expect([main.length, new Set(main.map(({ star }) => star)).size], about).toEqual([14, 14]);
    for (const layer of layerNames) {
      const names = new Set(palaces.map((palace: Palace) => palace[layer].name));
      expect([names.size, names.has(undefined)], `${about} ${layer}`).toEqual([12, false]);
    }
    const years = [chart.getTongXian(), ...decades.map(({ daxian }) => daxian)]
      .flatMap(({ yearList = [] }) => yearList)
      .filter((listed) => listed > 0);
    const birthYear = present(chart.getArrangeCharContext()).arrangeCharParam.year;
    expect(years, about).toEqual(years.map((_, i) => birthYear + i));
    expect(years.length, about).toBeGreaterThanOrEqual(121);
  }
});
