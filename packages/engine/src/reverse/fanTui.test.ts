/*
 * Tests the inference of births from a chart in both directions: fixed conditions with known
 * dates, and charts arranged from known births that must lead back to them. `infer` makes a new
 * processor for each call and runs its steps in the required order.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { GenderEnum } from '../core/enums';
import { present } from '../core/utils';
import { arrange, configure, lunarBirth, placeOf } from '../ziwei/chart.fixture';
import { CAL_YEAR_ERROR, FanTuiProcessor } from './fanTui';

// One test alters the options, so they are set anew before each test.
beforeEach(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  configure();
});

/** 甲 year, month 1, hour 子, 火六局 with 紫微 on 午. */
const CONDITIONS = {
  sihua: '廉贞 破军 武曲 太阳',
  ziwei: '午',
  zuofu: '辰',
  wenqu: '辰',
  hongluan: '卯',
  santai: '',
  nianzhi: '',
  ming: '丙寅',
  gender: '男',
  timeRange: 1,
};

function infer(change: Partial<typeof CONDITIONS> = {}) {
  const given = { ...CONDITIONS, ...change };
  // Splitting at single spaces keeps a gap: two spaces in a row give an empty name for the star
  // between them.
  const [lu = '', quan = '', ke = '', ji = ''] = given.sihua.split(' ');
  const processor = new FanTuiProcessor();
  processor.initShengNian(lu, quan, ke, ji);
  processor.initXing(
    given.ziwei,
    given.zuofu,
    given.wenqu,
    given.hongluan,
    given.santai,
    given.nianzhi,
  );
  processor.initMing(given.ming.charAt(0), given.ming.charAt(1), given.gender);
  processor.initTimeRange(given.timeRange);
  return processor.genInputInfoList();
}

const dates = (change?: Partial<typeof CONDITIONS>) =>
  infer(change).map(({ year, month, day, hour }) => [year, month, day, hour].join('-'));

test.each<[string, Partial<typeof CONDITIONS>, string[]]>([
  ['three days', {}, ['1984-1-2-23', '1984-1-16-23', '1984-1-30-23']],
  // 正月 has 29 days then.
  ['a short month', { timeRange: 0 }, ['1924-1-2-23', '1924-1-16-23']],
  ['三台', { santai: '未' }, ['1984-1-16-23']],
  ['no day', { santai: '子' }, []],
  ['an unknown 紫微', { ziwei: '' }, []],
  ['水二局', { ming: '甲寅', ziwei: '寅', santai: '巳' }, ['1984-1-2-23', '1984-1-26-23']],
  [
    'the year branch',
    { hongluan: '', nianzhi: '寅', timeRange: 0, santai: '未' },
    ['1974-1-16-23'],
  ],
  ['红鸾 before the year branch', { nianzhi: '寅', santai: '未' }, ['1984-1-16-23']],
  ['甲丑, which is no year', { hongluan: '寅', santai: '未' }, ['-1-1-16-23']],
])('%s', (_, change, expected) => {
  // In the 三台 row, 辰 to 未 is three steps, which fits days 4, 16 and 28; 紫微 on 午 allows 2, 16 and
  // 30, so 16 remains. 甲丑 never occurs in the cycle of sixty, hence the year −1.
  expect(dates(change)).toEqual(expected);
});

// A repeated star fills one map key twice and leaves three transformations, which match no stem.
// With an empty 命宫 the stem is reported, because it is checked before the branch.
test.each<[Partial<typeof CONDITIONS>, string]>([
  [{ sihua: '廉贞 廉贞 武曲 太阳' }, CAL_YEAR_ERROR],
  [{ sihua: '廉贞 破军  太阳' }, CAL_YEAR_ERROR],
  [{ hongluan: '' }, '缺少红鸾的地支或年支'],
  [{ zuofu: '' }, '缺少左辅的地支'],
  [{ wenqu: '' }, '缺少文曲的地支'],
  [{ ming: '' }, '缺少命宫天干'],
  [{ timeRange: 3 }, '缺少时间段'],
])('%o fails', (change, message) => {
  expect(() => infer(change)).toThrow(message);
});

test('the transformations are those that the options choose now', () => {
  const geng = '太阳 武曲 天府 天同';
  expect(() => infer({ sihua: geng })).toThrow(CAL_YEAR_ERROR);
  // The change takes effect without a reload, since the star table is built afresh in each run.
  // The same four stars then identify 庚, and 红鸾 on 卯 gives 子, which makes 2020.
  configure(({ ziweiCharSet }) => {
    ziweiCharSet.sihuaStarSet.geng = 'YWFT';
  });
  expect(dates({ sihua: geng, santai: '未' })).toEqual(['2020-1-16-23']);
});

test('what a chart shows leads back to its birth', () => {
  // Every year of a cycle, every month, 29 days and all hours but 子, which has two ends.
  for (let i = 0; i < 60; i++) {
    // The steps 5 and 7 share no factor with 12 and 29, so all months and days come up. Hours run
    // over the even numbers from 2 to 22, and the years end at 2043, inside the default window.
    const birth = [1984 + i, 1 + ((i * 5) % 12), 1 + ((i * 7) % 29), 2 + 2 * (i % 11)] as const;
    const chart = arrange(lunarBirth(birth, i % 3 ? GenderEnum.MAIL : GenderEnum.FEMAIL));
    const { mingPalaceDizhi, mingPalaceTianGan } = chart.getArrangeCharContext();
    const stars = [...chart.palaceMap.values()].flatMap(({ starInfoList }) => starInfoList);
    const starOf = (mark: string) =>
      stars.find((info) => info.shengNianStarDecorate.name === mark)?.star.name;
    const shown = ['紫微', '左辅', '文曲', '红鸾', '三台'].map((star) => placeOf(chart, star));
    const [ziwei, zuofu, wenqu, hongluan, santai] = shown;

    // Several days can fit the same stars, so the true birth is sought among the candidates
    // instead of being expected alone.
    const candidates = infer({
      sihua: ['禄', '权', '科', '忌'].map(starOf).join(' '),
      ziwei,
      zuofu,
      wenqu,
      hongluan,
      santai,
      ming: present(mingPalaceTianGan).name + present(mingPalaceDizhi).name,
      gender: i % 3 ? '男' : '女',
    });
    const found = candidates.find(({ day }) => day === birth[2]);
    expect([found?.year, found?.month, found?.gender], birth.join('-')).toEqual([
      birth[0],
      birth[1],
      i % 3 ? GenderEnum.MAIL : GenderEnum.FEMAIL,
    ]);
    // The extra candidates must be real alternatives: arranged again, each has to put the five
    // stars on the same branches. This also tests the hour, through 文曲.
    for (const candidate of candidates) {
      const again = arrange(candidate);
      const stands = ['紫微', '左辅', '文曲', '红鸾', '三台'].map((star) => placeOf(again, star));
      expect(stands, birth.join('-')).toEqual(shown);
    }
  }
});
