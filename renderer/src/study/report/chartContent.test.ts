/*
 * Checks the plain text of charts line by line, because labels, brackets and order are fixed. One
 * lunar birth feeds a Zi Wei chart and an eight characters chart, a stripped copy shows what
 * happens to missing parts, and a birth without an hour shows the remark about it.
 */
import { expect, test } from 'vitest';
import { birthOfRow } from '../../birth/personInput';
import type { PersonInput } from '../../birth/types';
import { buildBaziCase } from '../../charts/bazi/baziCase';
import { buildChart } from '../../charts/ziwei/arrange';
import { buildChatFacts } from '../../charts/ziwei/chatFacts';
import { buildBaziContent, buildFortuneContent, buildSynastryContent } from './chartContent';

/** 正月初四 of 1984 was 5 February. */
const person: PersonInput = {
  name: '张三',
  gender: 'male',
  year: 1984,
  month: 1,
  day: 4,
  hour: 8,
  minute: 5,
  dateType: 'lunar',
};
/**
 * Shared by the tests below, which copy it with a spread and leave it unchanged.
 */
const chart = buildChart(person);

test('a Zi Wei chart as text', () => {
  const text = buildFortuneContent(chart);
  expect(text).toMatch(/^命主姓名：张三\n性别：男\n公历：1984-02-05 08:05\n农历：1984年正月初四/);
  expect(text).toContain('\n八字：甲子 丙寅 己巳 戊辰\n五行局：');
  // 甲干：廉贞化禄、破军化权、武曲化科、太阳化忌
  for (const line of ['廉贞 Lv1 中 禄', '破军 Lv1 中 权', '武曲 Lv1 中 科', '太阳 Lv1 中 忌']) {
    // The line breaks and the two spaces prove that the star has a line of its own with nothing
    // after the change.
    expect(text).toContain(`\n  ${line}\n`);
  }
  expect(text).toMatch(/\n\n【大限走势】\n命宫 \S\S \d+-\d+岁（\d{4}-\d{4}年）\n/);
  // The text ends with the last decade's bracket, without a final line break.
  expect(text).toMatch(/）$/);
});

test('missing parts of a chart leave no empty lines', () => {
  const [palace] = chart.palaces;
  // Of the three changes below, one is left: `A` has no star and `X` is no known letter, so just
  // `D` with 天同 is written.
  const bare = {
    ...chart,
    center: { ...chart.center, wuxingju: '', mingzhu: '', shenzhu: '' },
    palaces: [
      {
        ...palace!,
        name: '命宫',
        ganzhi: '丙子',
        zhangSheng: null,
        ageRange: null,
        mainStars: [],
        subStars: ['解神'],
        zihuaInnerNamed: [{ star: '', code: 'A' }],
        zihuaOuter: [
          { star: '天机', code: 'X' },
          { star: '天同', code: 'D' },
        ],
        laiYin: false,
        shen: true,
      },
    ],
    daxian: [],
  };
  // Skips the five lines for name, gender, solar date, lunar date and eight characters.
  expect(buildFortuneContent(bare).split('\n').slice(5)).toEqual([
    '',
    '【十二宫位】',
    '命宫(丙子)',
    '  解神',
    '  离心自化：忌(天同)',
    '  【身宫】',
  ]);
  // The second chart is null, so its heading is followed by an empty text.
  const pair = buildSynastryContent('GENERAL', bare, null).split('\n');
  expect(pair.slice(0, 4)).toEqual(['合盘类型：GENERAL', '', '【甲方命盘】', '姓名：张三']);
  expect(pair.slice(-3)).toEqual(['', '【乙方命盘】', '']);
});

test('eight characters as text', () => {
  // The fixed date, 1 June 2026, keeps the current year stable. The age counts the birth year as
  // one: 2026 - 1984 + 1 = 43.
  const bazi = buildBaziCase(person, {}, new Date(2026, 5, 1))!;
  const lines = buildBaziContent(person, bazi).split('\n');
  expect(lines.slice(2, 6)).toEqual([
    '公历：1984-02-05 08:05',
    '八字：甲子 丙寅 己巳 戊辰',
    '日主：己',
    '月令：寅',
  ]);
  expect(lines).toContain(
    '年柱 甲子 十神：正官 藏干：癸 纳音：海中金 星运：绝 自坐：沐浴 空亡：戌亥',
  );
  expect(lines).toContain('【五行分布】金0 木2 水1 火2 土3');
  expect(lines.at(-1)).toBe('当前流年：丙午（2026年 · 43岁）');
});

test('an unknown hour is said to be unknown, with the one that the chart takes', () => {
  const born = birthOfRow({ bornDate: '1990-05-17' })!;
  const remark = '1990-05-17 12:00（出生时辰不详，命盘暂按 12:00 排出）';
  const bazi = buildBaziCase(born)!;
  const ziwei = buildChart(born);
  // The facts for the chat and the report text must carry the same remark, or the service would
  // get two versions of the birth.
  expect([buildChatFacts(ziwei).fate, bazi.facts.fate]).toEqual(Array(2).fill(`男 公历 ${remark}`));
  for (const text of [buildFortuneContent(ziwei), buildBaziContent(born, bazi)]) {
    expect(text).toContain(`\n公历：${remark}\n`);
  }
});
