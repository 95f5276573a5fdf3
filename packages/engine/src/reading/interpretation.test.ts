/*
 * Checks the basic reading from end to end: a birth is arranged into a chart, and the chart's
 * palaces and context go to `generateBasicInterpretation`. Expected texts are partly taken from
 * the vocabulary, so that rewording an entry does not break these tests.
 */
import { beforeAll, expect, it } from 'vitest';
import { CharType } from '../core/charConfig';
import { present } from '../core/utils';
import { arrange, branch, configure, lunarBirth, solarBirth } from '../ziwei/chart.fixture';
import type { InputInfo } from '../ziwei/inputInfo';
import { generateBasicInterpretation } from './interpretation';
import { palaceSummary, starVocabOf } from './vocab';

const BIRTH = [1990, 5, 17, 8, 30];

// Once is enough, since no test here changes the options.
beforeAll(() => configure());

function interpret(birth: InputInfo, charType = CharType.SANHE) {
  const chart = arrange(birth, charType);
  return generateBasicInterpretation(chart.getPalaceMap(), present(chart.getArrangeCharContext()));
}

it('reads two stars of 命宫 as one text, by their brightness', () => {
  const { mingGongSummary, starInterpretations, siHuaItems } = interpret(solarBirth(BIRTH));
  // 太阳 is fallen and takes its `dim` text, 太阴 is bright and takes `bright`, joined without a
  // separator in the order of the stars.
  expect(mingGongSummary).toBe(
    '命宫主星为太阳（贵人星，落陷）、太阴（财富星，庙旺），双星/多星同宫。' +
      `${starVocabOf('太阳')?.dim}${starVocabOf('太阴')?.bright}`,
  );
  expect(starInterpretations.map(({ isBright }) => isBright)).toEqual([false, true]);
  // 庚年: 太阳化禄 太阴化科
  expect(siHuaItems.map(({ starName, typeName }) => starName + typeName)).toEqual([
    '太阳禄',
    '太阴科',
  ]);
  // The colon comes from the table's suffix; the fallback suffix would give 太阳化禄 and fail here.
  expect(siHuaItems[0]?.text).toMatch(/^太阳:/);
});

it('knows the brightness of stars on 三合 charts only', () => {
  // The same birth as above, where 太阴 was bright; without a brightness it falls back to false.
  const { starInterpretations } = interpret(solarBirth(BIRTH), CharType.SIHUA);
  expect(starInterpretations.map(({ isBright }) => isBright)).toEqual([false, false]);
});

it('hints at the key palaces in branch order, with the stars in them', () => {
  // 命宫 at 午, without main stars
  const empty = interpret(lunarBirth([1990, 5, 4, 0, 30]));
  expect(empty.mingGongSummary).toMatch(/^命宫为空宫/);
  // With 命宫 at 午, 迁移 lies at 子 and 官禄 at 戌, so the order runs by branch and not by the order of
  // the key table.
  expect(empty.palaceHints.map(({ palaceName }) => palaceName).join(' ')).toBe(
    '迁移 疾厄 财帛 夫妻 福德 田宅 官禄',
  );

  const { palaceHints } = interpret(solarBirth(BIRTH));
  const summaryOf = (palace: string) =>
    palaceHints.find(({ palaceName }) => palaceName === palace)?.summary;
  // One palace with a main star and one without show that the closing sentence appears just when
  // there is a star to name.
  expect(summaryOf('官禄')).toBe(`${palaceSummary('官禄')} 此宫坐天梁。`);
  expect(summaryOf('财帛')).toBe(palaceSummary('财帛'));
});

it('says so when there is no chart', () => {
  expect(generateBasicInterpretation(new Map(), { mingPalaceDizhi: branch('子') })).toEqual({
    mingGongSummary: '排盘数据异常，无法生成解读。',
    starInterpretations: [],
    siHuaItems: [],
    palaceHints: [],
    patterns: [],
  });
});
