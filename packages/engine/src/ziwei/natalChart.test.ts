import { beforeEach, describe, expect, test, vi } from 'vitest';
import { CharType } from '../core/charConfig';
import { GenderEnum } from '../core/enums';
import { present } from '../core/utils';
import { ArrangeChartFactory, ArrangeType } from './arrangeChartFactory';
import {
  arrange,
  around,
  branch,
  configure,
  lunarBirth,
  palaceOf,
  placeOf,
  solarBirth,
} from './chart.fixture';
import type { ChartPalaces } from './chartPalaces';
import { PalaceLayerEnum } from './palaceLayer';

beforeEach(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  configure();
});

/** Star and branch in turn: 紫微酉 天机申. */
const expectStars = (chart: ChartPalaces, expected: string): void => {
  const found = expected.split(' ').map((entry) => {
    const star = entry.slice(0, 2);
    return star + placeOf(chart, star);
  });
  expect(found.join(' ')).toBe(expected);
};

const marksOf = (
  chart: ChartPalaces,
  field: 'shengNianStarDecorate' | 'mingStarDecorate',
): string =>
  ['禄', '权', '科', '忌']
    .map((mark) => {
      const stars = [...chart.palaceMap.values()].flatMap(({ starInfoList }) => starInfoList);
      return (stars.find((info) => info[field].name === mark)?.star.name ?? '') + mark;
    })
    .join(' ');

describe('a man born on 1984-02-02 at 00:30, lunar 1984-1-1', () => {
  const man = () => arrange(solarBirth([1984, 2, 2, 0, 30]));

  test('frame', () => {
    const chart = man();
    const context = present(chart.getArrangeCharContext());
    expect(context.mingPalaceDizhi.name + context.shenPalaceDizhi.name + context.ziDou).toBe(
      '寅寅子',
    );
    expect(context.wuXingju.name).toBe('火六局');
    expect([chart.getMingMaster().name, chart.getShenMaster().name]).toEqual(['禄存', '火星']);
    expect(around(chart, (palace) => palace.getGanZhiDesc())).toBe(
      '丙子 丁丑 丙寅 丁卯 戊辰 己巳 庚午 辛未 壬申 癸酉 甲戌 乙亥',
    );
    expect(around(chart, (palace) => palace.benmingPalaceName.name)).toBe(
      '夫妻 兄弟 命宫 父母 福德 田宅 官禄 交友 迁移 疾厄 财帛 子女',
    );
    expect(around(chart, (palace) => (palace.shen ? '身' : '') + (palace.laiYin ? '因' : ''))).toBe(
      '  身        因 ',
    );
  });

  test('stars', () => {
    const chart = man();
    expectStars(
      chart,
      '紫微酉 天机申 太阳午 武曲巳 天同辰 廉贞丑 天府未 太阴申 贪狼酉 巨门戌 天相亥 天梁子 七杀丑 破军巳',
    );
    expectStars(chart, '左辅辰 右弼戌 文曲辰 文昌戌 禄存寅 擎羊卯 陀罗丑 天魁丑 天钺未');
    expectStars(chart, '地空亥 地劫亥 火星寅 铃星戌 红鸾卯 天喜酉 天刑酉 天姚丑 天马寅');
    expectStars(chart, '旬空戌 截空申 大耗未 月德巳 龙德未 天德酉 年解戌 天使酉 天伤未');
    expectStars(chart, '三台辰 八座戌 恩光酉 天贵卯 封诰寅 台辅午 解神申 天巫巳 天月戌 阴煞寅');
    expect(marksOf(chart, 'shengNianStarDecorate')).toBe('廉贞禄 破军权 武曲科 太阳忌');
    // 丙寅
    expect(marksOf(chart, 'mingStarDecorate')).toBe('天同禄 天机权 文昌科 廉贞忌');
    expect(around(chart, ({ boshiStar }) => boshiStar.name)).toBe(
      '伏兵 官符 博士 力士 青龙 小耗 将军 奏书 飞廉 喜神 病符 大耗',
    );
    expect(around(chart, ({ zhangSheng }) => zhangSheng.name)).toBe(
      '胎 养 长生 沐浴 冠带 临官 帝旺 衰 病 死 墓 绝',
    );
    const brightness = palaceOf(chart, '戌').starInfoList.map(
      ({ star, starStatus }) => star.name + starStatus,
    );
    expect(brightness.slice(0, 4)).toEqual(['巨门陷', '右弼庙', '文昌陷', '铃星庙']);
  });

  test('decades, child limit and small limits', () => {
    const chart = man();
    const decades = (): string[] =>
      [...chart.getPalaceSortMap().values()].map(
        (palace) => palace.dizhi.name + palace.getAgeRangeDesc(),
      );
    expect(decades().slice(0, 3)).toEqual(['寅6~15', '卯16~25', '辰26~35']);
    expect(decades()[11]).toBe('丑116~125');
    const ming = palaceOf(chart, '寅');
    expect([ming.startYear, ming.endYear]).toEqual([1989, 1998]);
    expect(ming.daxian.yearGanZhiList?.[0]).toBe('己巳');
    expect(chart.getTongXian().yearList).toEqual(
      [1984, 1985, 1986, 1987, 1988].concat([-1, -1, -1, -1, -1]),
    );
    expect(palaceOf(chart, '子').palaceYearList.slice(0, 2)).toEqual([1984, 1996]);
    expect(palaceOf(chart, '亥').palaceAgeList.at(-1)).toBe(156);
    expect(around(chart, ({ xiaoXian }) => xiaoXian[0])).toBe('3 4 5 6 7 8 9 10 11 12 1 2');

    arrange(solarBirth([1984, 2, 2, 0, 30], GenderEnum.FEMAIL));
    expect(decades().slice(0, 3)).toEqual(['寅6~15', '丑16~25', '子26~35']);
    expect(around(chart, ({ xiaoXian }) => xiaoXian[0])).toBe('11 10 9 8 7 6 5 4 3 2 1 12');
    expect(around(chart, ({ boshiStar }) => boshiStar.name).slice(0, 8)).toBe('青龙 力士 博士');
  });

  test('自化: outward in the palace itself, inward from the opposite one', () => {
    const chart = man();
    // 乙亥 and 己巳: 乙 gives 太阴忌 and 己 gives 武曲禄, 武曲 being in 巳 itself.
    const si = palaceOf(chart, '巳');
    expect([...si.outerStarDecorateMap].map(([star, mark]) => star.name + mark.name)).toEqual([
      '武曲禄',
    ]);
    // 甲戌 sends nothing to 辰; 戊辰 sends 右弼科 to 戌.
    const xu = palaceOf(chart, '戌');
    expect([...xu.innerStarDecorateMap].map(([star, marks]) => star.name + marks[0]?.name)).toEqual(
      ['右弼科'],
    );
    expect(palaceOf(chart, '辰').sendInnerStarDecorate.map(({ code }) => code)).toEqual(['C']);
    expect(xu.hasSendInnerStarDecorate()).toBe(false);
  });
});

test('stars of a birth that lies off the start of every count: 庚午 year, 12-30, hour 卯', () => {
  const chart = arrange(lunarBirth([1990, 12, 30, 6]));
  expect(chart.getArrangeCharContext().wuXingju?.name).toBe('土五局');
  expectStars(
    chart,
    '紫微未 天机午 太阳辰 武曲卯 天同寅 廉贞亥 天府酉 太阴戌 贪狼亥 巨门子 天相丑 天梁寅 七杀卯 破军未',
  );
  expectStars(
    chart,
    '左辅卯 右弼亥 文曲未 文昌未 地空申 地劫寅 禄存申 陀罗未 擎羊酉 天魁丑 天钺未',
  );
  expectStars(
    chart,
    '火星辰 铃星午 红鸾酉 天喜卯 天刑申 天姚子 天马申 天官亥 天福午 天厨寅 截空午',
  );
  expectStars(
    chart,
    '旬空戌 天空未 天哭子 天虚子 孤辰申 寡宿辰 劫煞亥 大耗丑 蜚廉寅 破碎巳 华盖戌',
  );
  expectStars(
    chart,
    '咸池卯 龙德丑 月德亥 天德卯 年解辰 天才辰 天寿戌 龙池戌 凤阁辰 封诰巳 台辅酉',
  );
  expectStars(chart, '解神午 天巫亥 天月寅 阴煞辰 天使巳 天伤卯 三台申 八座午 恩光亥 天贵亥');
  // Until the natal view is asked for, the two rings are those of the current decade.
  chart.resetBenming(branch('戌'));
  expect(around(chart, ({ liunianStar }) => liunianStar.name)).toBe(
    '岁破 龙德 白虎 天德 吊客 病符 岁建 晦气 丧门 贯索 官符 小耗',
  );
  expect(around(chart, ({ jiangQianStar }) => jiangQianStar.name)).toBe(
    '灾煞 天煞 指背 咸池 月煞 亡神 将星 攀鞍 岁驿 息神 华盖 劫煞',
  );
});

test('a yin year takes the yin branches of 截空 and 旬空', () => {
  expectStars(arrange(lunarBirth([1983, 5, 5, 9])), '截空丑 旬空丑 大耗辰 禄存子 陀罗亥 擎羊丑');
});

test('紫微 and 天府 share 寅 and 申, and the main stars come first in a palace', () => {
  // 甲 year, month 1, hour 申: the Ming palace is 庚午, 土五局; day 5 puts 紫微 on 寅.
  const chart = arrange(lunarBirth([1984, 1, 5, 15]));
  expect(chart.getArrangeCharContext().wuXingju?.name).toBe('土五局');
  const names = palaceOf(chart, '寅').starInfoList.map(({ star }) => star.name);
  expect(names.slice(0, 2)).toEqual(['紫微', '天府']);
});

test('growth stages run with the decades', () => {
  const stagesFromStart = (gender: GenderEnum): string => {
    const chart = arrange(lunarBirth([1984, 1, 1, 0], gender));
    return ['寅', '卯', '丑'].map((name) => palaceOf(chart, name).zhangSheng.name).join(' ');
  };
  expect(stagesFromStart(GenderEnum.MAIL)).toBe('长生 沐浴 养');
  expect(stagesFromStart(GenderEnum.FEMAIL)).toBe('长生 养 沐浴');
});

test('each style places its own groups of stars', () => {
  const { SANHE, FEIXING, SIHUA } = CharType;
  // Main stars and assistants are 18, the 煞曜 group 14, minor stars 36, of which the 三台 group 4.
  const cases = [
    [SANHE, {}, 68],
    [SANHE, { small: false }, 32],
    [FEIXING, {}, 68],
    [FEIXING, { god: false }, 54],
    [FEIXING, { small: false }, 32],
    [FEIXING, { god: false, small: false }, 18],
    [SIHUA, {}, 36],
    [SIHUA, { god: false }, 18],
  ] as const;
  for (const [charType, options, count] of cases) {
    const { god = true, small = true } = options as { god?: boolean; small?: boolean };
    configure(({ ziweiCharSet }) => {
      ziweiCharSet.sanheSet.showSmallStar = small;
      ziweiCharSet.feixingSet.showSmallStar = small;
      ziweiCharSet.feixingSet.showGod = god;
      ziweiCharSet.sihuaSet.showGod = god;
    });
    const chart = arrange(lunarBirth([1987, 8, 20, 9]), charType);
    const stars = [...chart.palaceMap.values()].flatMap(({ starInfoList }) => starInfoList);
    expect(stars, `${CharType[charType]} ${JSON.stringify(options)}`).toHaveLength(count);
    const isSanHe = charType === SANHE;
    const palace = palaceOf(chart, '子');
    expect(stars.some(({ starStatus }) => starStatus !== '')).toBe(isSanHe);
    expect(
      [palace.boshiStar, palace.liunianStar, palace.zhangSheng].map(({ name }) => !!name),
    ).toEqual([isSanHe, isSanHe, isSanHe]);
  }
});

test('天马 by birth month, by year branch or by both', () => {
  const places = (tianMaSet: 'year' | 'month' | 'all', month: number): string => {
    configure(({ ziweiCharSet }) => {
      ziweiCharSet.starCharSet.tianMaSet = tianMaSet;
    });
    return placeOf(arrange(lunarBirth([1984, month, 1, 0])), '天马');
  };
  expect((['year', 'month', 'all'] as const).map((set) => places(set, 1))).toEqual([
    '寅',
    '申',
    '寅申',
  ]);
  expect(places('all', 3)).toBe('寅');
});

test('an alternative row of 四化 applies until the default is chosen again', () => {
  const marks = (jia: 'LPWY' | 'LPQY'): string => {
    configure(({ ziweiCharSet }) => {
      ziweiCharSet.sihuaStarSet.jia = jia;
    });
    return marksOf(arrange(lunarBirth([1984, 1, 1, 0])), 'shengNianStarDecorate');
  };
  expect(marks('LPQY')).toBe('廉贞禄 破军权 文曲科 太阳忌');
  expect(marks('LPWY')).toBe('廉贞禄 破军权 武曲科 太阳忌');
});

test('an adjusted arrangement leaves the remembered input', () => {
  const first = lunarBirth([1984, 1, 1, 0]);
  const chart = arrange(first);
  chart.initPalace(PalaceLayerEnum.BEN_MING);
  chart.arrangeChart(CharType.SANHE, lunarBirth([1990, 1, 1, 0]), ArrangeType.ADJUST);
  expect(chart.getOriInputInfo()).toBe(first);
  expect(chart.getArrangeCharContext().arrangeCharParam?.year).toBe(1990);
});

test('the console shows that a chart is done, but nothing about the person', () => {
  arrange(lunarBirth([1984, 1, 1, 0]));
  expect(vi.mocked(console.log).mock.calls.at(-1)).toEqual(['排盘结束']);
});

test('before any arrangement the chart is empty', () => {
  const chart = new ArrangeChartFactory();
  expect(chart.getPalaceMap().size).toBe(0);
  expect(chart.getMingMaster().name).toBeUndefined();
  expect(chart.getPalaceByDizhi(branch('子')).dizhi).toBeUndefined();
});
