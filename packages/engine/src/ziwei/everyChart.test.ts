import { beforeAll, expect, test, vi } from 'vitest';
import type { EightChar } from '../calendar';
import { CharType } from '../core/charConfig';
import { GenderEnum } from '../core/enums';
import { present, SeededRandom } from '../core/utils';
import { arrange, configure, solarBirth } from './chart.fixture';
import type { Palace } from './palace';
import { StarLevelEnum } from './stars';

beforeAll(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  // Both tables of 天马 have a say.
  configure(({ ziweiCharSet }) => {
    ziweiCharSet.starCharSet.tianMaSet = 'all';
  });
});

const layerNames = [
  'benmingPalaceName',
  'daxianPalaceName',
  'liunianPalaceName',
  'liuyuePalaceName',
  'liuriPalaceName',
  'liushiPalaceName',
] as const;

const starsOf = (palace: Palace): string[] => [
  palace.getGanZhiDesc(),
  ...palace.starInfoList.map(
    ({ star, starStatus, shengNianStarDecorate: mark }) =>
      star.name + starStatus + (mark.name ?? ''),
  ),
];

/** The growth stage, the three rings of twelve and the flowing stars, which only 三合 has. */
const ringsOf = (palace: Palace): unknown[] => [
  [palace.zhangSheng, palace.boshiStar, palace.liunianStar, palace.jiangQianStar].map(
    ({ name }) => name,
  ),
  // The decade of today may have left an empty list.
  [...palace.liuYaoMap].flatMap(([layer, stars]) => stars.map((star) => star.desc(layer))),
];

const pillarOf = (eightChar: EightChar): unknown[] => [
  eightChar.getPillars(),
  eightChar.getDayNaYin(),
  eightChar.getDayXunKong(),
  eightChar.getDayDiShi(),
  eightChar.getDayHideGan(),
  eightChar.getMonthGanTenGod(),
];

/** One short value for many charts. */
async function valueOf(charts: unknown): Promise<string> {
  const text = new TextEncoder().encode(JSON.stringify(charts));
  return Buffer.from(await crypto.subtle.digest('SHA-256', text)).toString('hex', 0, 6);
}

test('births from 1900 to 2099: each main star once, each name once per layer, decades without gaps', async () => {
  const random = new SeededRandom(20260110);
  const stars: Record<CharType, unknown[]> = { 1: [], 2: [], 3: [] };
  const rings: unknown[] = [];
  const pillars: unknown[] = [];
  for (let run = 0; run < 3000; run++) {
    const birth = [
      random.nextInt(1900, 2099),
      random.nextInt(1, 12),
      random.nextInt(1, 28),
      random.nextInt(0, 23),
      random.nextInt(0, 59),
    ];
    const gender = run % 2 ? GenderEnum.MAIL : GenderEnum.FEMAIL;
    const { SANHE, FEIXING, SIHUA } = CharType;
    const charType = present([SANHE, SANHE, FEIXING, SIHUA][run % 4]);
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

    const { arrangeCharParam, mingMaster, shenMaster } = present(chart.getArrangeCharContext());
    stars[charType].push(mingMaster.name, shenMaster.name, palaces.map(starsOf));
    rings.push(palaces.map(ringsOf));
    pillars.push(pillarOf(arrangeCharParam.eightChar));
  }
  // Each value changes with any entry of the tables behind it. Before you write a new one here,
  // print the charts of these births before and after the change, and look up every difference in a
  // printed handbook.
  expect({
    三合: await valueOf(stars[CharType.SANHE]),
    飞星: await valueOf(stars[CharType.FEIXING]),
    四化: await valueOf(stars[CharType.SIHUA]),
    十二神与流曜: await valueOf(rings),
    八字: await valueOf(pillars),
  }).toEqual({
    三合: '0942ade5bf87',
    飞星: '0985c8614ab9',
    四化: '87271d4d5f40',
    十二神与流曜: 'cf9f9807f7fe',
    八字: 'ff37be9eb862',
  });
});
