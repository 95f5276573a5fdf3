/*
 * Checks the texts that are made from a Zi Wei chart: facts on a palace or star, the facts sent
 * with a question, the current decade and the one-line summary. Nearly all tests read one chart
 * that is built once by the real `buildChart`, so the expected texts also depend on the engine's
 * arrangement and vocabulary. Tests that need another birth place or hour make their own copy or
 * chart.
 */
import { CharType } from '@vondrel/engine';
import { beforeAll, expect, it, vi } from 'vitest';
import type { PersonInput } from '../../birth/types';
import { buildChart } from './arrange';
import { buildChatFacts, chartOneLiner, currentDaxianText } from './chatFacts';
import { buildPalaceFacts, buildStarFacts } from './elementFacts';
import type { ChartData } from './types';

/** 命宫 at 丑 with 太阳 and 太阴, 身宫 in an empty 财帛 at 酉 */
const PERSON: PersonInput = {
  name: '张三',
  gender: 'male',
  year: 1990,
  month: 5,
  day: 17,
  hour: 8,
  minute: 30,
  dateType: 'solar',
};
/**
 * Shared by the tests, so none of them may change it.
 */
let chart: ChartData;

beforeAll(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  chart = buildChart(PERSON, CharType.SANHE, {});
});

it('describes a palace, with only the fourteen as main stars', () => {
  const ming = buildPalaceFacts(chart, '丑', 'p1');
  expect(ming).toMatchObject({ title: '命宫', subtitle: '己丑 · 命宫', cacheKey: 'p1_palace_丑' });
  expect(ming?.factLines).toEqual([
    '命宫（己丑 · 命宫）\n主星：太阳(陷)、太阴(庙)\n辅星：天魁、大耗、龙德',
    '三方四正：官禄（天梁） · 财帛（空） · 对宫迁移（空）',
  ]);
  // The paragraphs of `brief` are separated by a blank line: the palace, then its two main stars.
  // 命宫 gets no note between them.
  const paragraphs = ming?.brief.split('\n\n') ?? [];
  expect(paragraphs.map((text) => text.slice(0, 5))).toEqual(
    ['命宫是全盘', '· 太阳：', '· 太阴：'].map((text, i) =>
      expect.stringMatching(i ? `^${text}` : text),
    ),
  );
  // Star texts are cut after 90 characters, so this fails if the cut falls inside a sentence.
  for (const text of paragraphs) expect(text).toMatch(/。$/);

  expect(buildPalaceFacts(chart, '酉', 'p1')?.factLines[0]).toBe(
    '财帛（乙酉 · 身宫）\n主星：（空宫）\n辅星：擎羊、红鸾、八座',
  );
  // A text that is no branch finds no palace.
  expect(buildPalaceFacts(chart, '猫', 'p1')).toBeNull();
});

it('describes a star, its brightness and its transformation', () => {
  const sun = buildStarFacts(chart, '丑', '太阳', 'p1');
  expect(sun).toMatchObject({ subtitle: '命宫 · 己丑', cacheKey: 'p1_star_丑_太阳' });
  expect(sun?.factLines).toEqual([
    '太阳 · 命宫（己丑）\n庙旺：陷\n生年四化：禄\n属性：阳火（丙火） · 贵人星',
    '分野：中天主星，日之精，化气为贵',
    '五行：火',
  ]);
  // The general text and the tips are cut at 220 and 80 characters; both must still end with a
  // full stop. The dot matches no line break, so the tips are a single line.
  expect(sun?.brief).toMatch(/。\n太阳坐命者一生的功课，.*。$/);
  expect(sun?.keywords).toHaveLength(9);

  const chang = buildStarFacts(chart, '午', '文昌', 'p1');
  // Without a vocabulary entry there is one fact line, with no 分野 or 五行. The pattern ends after
  // one character of brightness, so it also rules out lines on transformation and nature.
  expect(chang?.factLines).toEqual([expect.stringMatching(/^文昌 · 交友宫（壬午）\n庙旺：.$/)]);
  expect(chang?.brief).toMatch(/^「文昌」暂无词条，可结合其所在交友宫理解。./);
  expect(chang?.keywords).toEqual(['交友']);
});

it('says that the text on main stars is about people who have them in 命宫', () => {
  const intro = '以下武曲的通论，以坐命宫者为准；此盘武曲在兄弟宫，请结合宫位来看。';
  const brothers = chart.palaces.find(({ name }) => name === '兄弟')!.dizhi;
  // For a star the note has a field of its own, and `brief` starts with the star's text at once.
  expect(buildStarFacts(chart, brothers, '武曲', 'p1')).toMatchObject({
    briefIntro: intro,
    brief: expect.stringMatching(/^武曲属/),
  });
  // No note in either case: 太阳 sits in 命宫 here, and 文昌 has no text that would need one.
  expect(buildStarFacts(chart, '丑', '太阳', 'p1')?.briefIntro).toBeUndefined();
  expect(buildStarFacts(chart, '午', '文昌', 'p1')?.briefIntro).toBeUndefined();
  // The text on the palace itself comes first.
  const paragraphs = buildPalaceFacts(chart, brothers, 'p1')!.brief.split('\n\n');
  expect(paragraphs.map((text) => text.slice(0, 8))).toEqual([
    '手足、同辈与合伙',
    '以下武曲、天府的',
    expect.stringMatching('· 武曲：'),
    expect.stringMatching('· 天府：'),
  ]);
  // An empty palace has no star texts, so the note is left out too.
  expect(buildPalaceFacts(chart, '酉', 'p1')?.brief).not.toMatch('通论');
});

it('describes a whole chart in the order in which it is sent', () => {
  // The place is added to a copy after the chart was built without one, so `fate` names the place
  // but no true solar time.
  const born = { ...PERSON, cityName: '北京', longitude: 116.4, latitude: 39.9 };
  const facts = buildChatFacts({ ...chart, person: born }, new Date('2026-01-10T12:00:00'));
  // `Object.keys` gives the order of insertion, which is also the order in the JSON text.
  expect(Object.keys(facts).join(' ')).toBe(
    'stars sihua fate gender calendar birthPlace wuxingju mingzhu shenzhu mingSihua daxian ' +
      'palaces today currentDaxian',
  );
  // The transformations follow the order of the palaces, not 禄 权 科 忌.
  expect(facts).toMatchObject({
    sihua: [
      { sihua: '权', star: '武曲', palace: '兄弟' },
      { sihua: '禄', star: '太阳', palace: '命宫' },
      { sihua: '科', star: '太阴', palace: '命宫' },
      { sihua: '忌', star: '天同', palace: '夫妻' },
    ],
    fate: '男 公历 1990-05-17 08:30 出生地 北京（东经 116.4，北纬 39.9）',
    today: '2026-01-10',
    currentDaxian: '36-45岁（庚辰 · 田宅 · 2025-2034）',
  });
  // A person without a place must leave the key out, not set it to undefined.
  expect(Object.keys(buildChatFacts(chart))).not.toContain('birthPlace');
});

it('says that a chart uses true solar time when its hour differs from the clock', () => {
  // 104.73° is 15.27° west of 120°, at four minutes a degree. The shift moves the birth from the
  // double hour 巳 (9 to 11) into 辰 (7 to 9).
  const born = { ...PERSON, hour: 9, minute: 5, cityName: '绵阳', longitude: 104.73 };
  // True solar time: 61 minutes behind the clock of 120° east, 3½ ahead by the equation of time.
  expect(buildChatFacts(buildChart(born, CharType.SANHE, {})).fate).toBe(
    '男 公历 1990-05-17 09:05 出生地 绵阳（东经 104.73） 按真太阳时排盘（公历 1990-05-17 08:07）',
  );
});

it('keeps the old decade until the lunar new year', () => {
  // The lunar year 2025 began on 29 January, so 20 January still counts as 2024, the last year of
  // the decade before.
  expect(currentDaxianText(chart, new Date('2025-01-20T12:00:00'))).toMatch(/^26-35岁/);
  expect(currentDaxianText(chart, new Date('2025-01-30T12:00:00'))).toMatch(/^36-45岁/);
});

it('sums up a chart in one line', () => {
  // 财帛 is listed because it holds 身宫, though it has no main star.
  expect(chartOneLiner(chart)).toBe(
    '张三；三合；紫微在田宅宫；命宫（己丑）主 太阳、太阴；财帛（乙酉）主 空',
  );
});
