/*
 * Checks the text that describes a board, from a complete cast to damaged stored data. `chartOf`
 * applies settings while casting, whereas those given to `factsForChart` affect only the text, and
 * the tests use the two separately to tell them apart. `FACTS` is the full reference; other tests
 * look at single lines that depart from it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { castJu, HOURS } from './chart.fixture';
import { buildQimenFacts, factsForChart } from './facts';
import { materializeQimenConfig } from './settings';
import { buildChartForSource } from './source';

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});

const chartOf = (settings: Record<string, string> = {}) =>
  buildChartForSource({ askTime: HOURS.丙寅, config: materializeQimenConfig(settings) });

test('a board in lines of text', () => {
  expect(factsForChart(chartOf(), {})).toBe(FACTS);
});

test('display settings apply to an existing board', () => {
  // Cast once with the defaults, so the differences below come only from the second argument.
  const chart = chartOf();
  const lineOf = (settings: Record<string, string>, palace: string) =>
    factsForChart(chart, settings)
      .split('\n')
      .find((line) => line.startsWith(`【${palace}`));
  // Compared with `FACTS`, 暗干癸 gives way to 暗支丑 and the closing 旺衰 part is gone.
  expect(
    lineOf(
      { 'qimen.board.anGan': '0', 'qimen.showAnZhi': '1', 'qimen.showWangShuai': '0' },
      '艮8宫',
    ),
  ).toBe('【艮8宫·东北·土】值符 · 天蓬 · 开门 ｜ 天盘戊 / 地盘丙 / 暗支丑 〔值符〕');
  expect(lineOf({ 'qimen.showChangSheng': '1' }, '坤2宫')).toMatch(
    / ｜ 旺衰：星 囚／门 相／干 相 ｜ 长生：天盘乙 胎\/养／地盘己 沐浴\/冠带$/,
  );
  expect(factsForChart(chart, { 'qimen.palaceHintFullName': '0' })).toContain('宫辞用字：用简称');
  expect(factsForChart(chart, { 'qimen.showWangShuai': '0' })).not.toContain('旺衰');
});

test('an older stored method opens as 换局', () => {
  expect(factsForChart(chartOf({ 'qimen.juMethod': 'futou' }), {})).toContain(
    '取局法：换局法（HUANJU）',
  );
});

test('a prosperity table of the user is marked', () => {
  // Renames one state for stems only. The rows for stars and doors therefore stay as in `FACTS`,
  // while 相旺休死囚 becomes 相当令休死囚.
  const wangShuai = { preset: 'star_9', bySubject: { gan: { tongWo: '当令' } } };
  const text = factsForChart(chartOf({ 'qimen.wangShuai': JSON.stringify(wangShuai) }), {});
  expect(text).toContain(
    '旺衰：当令（自定义口径）｜星 废相旺囚休 / 门 相旺休死囚 / 干 相当令休死囚',
  );
  expect(text).toContain('旺衰：星 旺／门 休／干 当令（自定义口径）');
});

test('an older board gives the facts that it has', () => {
  // The null entry gives no line, the palace without a number appears as 坎1, and 12 keeps its bare
  // number. Headings without data, such as 马星, are left out.
  const text = buildQimenFacts({
    dish: 'FEIPAN',
    ju: { dun: 'yin', number: 3, yuan: '下元', method: 'FUTOU', chaoJie: '接气', chaoJieDays: -2 },
    timeInfo: { jieQi: '大雪', daysFromJieQi: -2 },
    palaces: [null, { shen: '值符', jiGong: 2 }, { gong: 12 }],
  });
  expect(text.split('\n').filter((line) => !line.includes('旺衰'))).toEqual([
    '奇门遁甲 · 时家飞盘',
    '【定局】',
    '节气：大雪（早于交节 2 天）',
    '局：阴遁三局 下元',
    '取局法：换局法',
    '超接：接气（-2 天）',
    '【口径】',
    '取局法：换局法（FUTOU）',
    '【九宫】',
    '【坎1宫·正北·水】值符 〔寄自坤2宫〕',
    '【12宫】（中宫·无神星门）',
  ]);
});

type Json = Record<string, unknown>;

/** Copies of a value, each with one part, at any depth, replaced by a wrong one. */
function* spoilt(value: unknown, wrong: readonly unknown[]): Generator<unknown> {
  // The whole value is replaced first, then its parts. For `{ a: [1] }` and one wrong value `w`
  // this yields `w`, `{ a: w }` and `{ a: [w] }`.
  yield* wrong;
  if (typeof value !== 'object' || value === null) return;
  for (const [key, inner] of Object.entries(value)) {
    for (const other of spoilt(inner, wrong)) {
      // A shallow copy: untouched parts are shared with the source, so a consumer must not modify
      // what it receives.
      const copy: Json | unknown[] = Array.isArray(value) ? [...value] : { ...value };
      (copy as Json)[key] = other;
      yield copy;
    }
  }
}

test('any stored value gives a readable text', () => {
  // `{ toString: 1 }` makes any plain conversion to a string throw, which a mere `{}` would not.
  const wrong: unknown[] = [
    null,
    undefined,
    'x',
    -7,
    true,
    [],
    {},
    [null, 3, ['x']],
    { toString: 1 },
  ];
  for (const stored of spoilt(castJu('阴9', '丁未'), wrong)) {
    // Both optional parts are switched on so that their code meets the damaged values too.
    const text = factsForChart(stored, { 'qimen.showChangSheng': '1', 'qimen.showAnZhi': '1' });
    // Where the board itself was replaced by null, a text, a number or a list, the result must be
    // empty; an empty record still gets a title.
    const isRecord = typeof stored === 'object' && stored !== null && !Array.isArray(stored);
    expect(text.split('\n')[0]).toMatch(isRecord ? /^奇门遁甲 · 时家[转飞]盘$|阴盘$/ : /^$/);
    expect(text).not.toMatch(/undefined|null|NaN|object/);
  }
});

/**
 * The hour 丙寅 comes two after 甲子, so 值使 moves from palace 1 to 3; 丙 lies in the earth plate of 8,
 * so 值符 goes there.
 */
const FACTS = `奇门遁甲 · 时家转盘
【起局】
起局时刻：2024-01-01 04:00
农历：冬月二十
四柱：癸卯 甲子 甲子 丙寅
月令：水（甲子月）
【定局】
节气：冬至（2023-12-22 11:27，距 10 天）
局：阳遁一局 上元
符头：甲子
取局法：拆补法
【旬与空亡】
旬首：戊（甲子旬）
日空：戌亥／时空：戌亥
【马星】
天马：辰
【值符值使】
值符：天蓬（原宫坎1宫 → 落宫艮8宫）
值使：休门（原宫坎1宫 → 落宫震3宫）
【口径】
取局法：拆补法（CHAIBU）
暗干取法：八门地盘本位（MEN_DI_PAN）
八神用字：阳遁勾陈朱雀／阴遁白虎玄武（主流）（yin_yang_split）
中宫寄宫：寄坤2宫（默认）（kun2）
天禽口径：天芮·天禽同宫（默认）（with_rui）
宫辞用字：神/门/星用全名
旺衰：star_9（奇门专用旺相休囚废）｜星 废相旺囚休 / 门 相旺休死囚 / 干 相旺休死囚
【九宫】
【坎1宫·正北·水】九天 · 天心 · 惊门 ｜ 天盘癸 / 地盘戊 / 暗干丁 ｜ 旺衰：星 旺／门 休／干 旺
【坤2宫·西南·土】勾陈 · 天英 · 杜门 ｜ 天盘乙 / 地盘己 / 暗干辛 ｜ 旺衰：星 囚／门 相／干 相
【震3宫·正东·木】螣蛇 · 天任 · 休门 ｜ 天盘丙 / 地盘庚 / 暗干戊 〔值使〕 ｜ 旺衰：星 休／门 旺／干 死
【巽4宫·东南·木】太阴 · 天冲 · 生门 ｜ 天盘庚 / 地盘辛 / 暗干丙 〔马星:辰〕 ｜ 旺衰：星 废／门 囚／干 休
【中5宫·中宫·土】（中宫·无神星门） ｜ 天盘乙 / 地盘壬 / 暗干壬 〔寄自坤2宫〕 ｜ 旺衰：干 相
【乾6宫·西北·金】九地 · 天柱 · 死门 ｜ 天盘丁 / 地盘癸 / 暗干己 〔空亡〕 ｜ 旺衰：星 旺／门 囚／干 死
【兑7宫·正西·金】朱雀 · 天芮天禽 · 景门 ｜ 天盘己 / 地盘丁 / 暗干乙 ｜ 旺衰：星 休／门 死／干 囚
【艮8宫·东北·土】值符 · 天蓬 · 开门 ｜ 天盘戊 / 地盘丙 / 暗干癸 〔值符〕 ｜ 旺衰：星 相／门 休／干 囚
【离9宫·正南·火】六合 · 天辅 · 伤门 ｜ 天盘辛 / 地盘乙 / 暗干庚 ｜ 旺衰：星 废／门 相／干 休`;
