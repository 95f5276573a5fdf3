/*
 * Turns charts into lines of labelled text. The Zi Wei and the 八字 text start with the same head
 * lines, and the text for 合盘 nests two Zi Wei texts under their own headings. Optional parts are
 * spread in as empty arrays or dropped by `join`, so a missing value leaves neither a bare label
 * nor an empty line. The empty strings in the arrays are deliberate: they become the blank lines
 * between sections.
 */
import { Lunar } from '@vondrel/engine';
import { genderText } from '../../birth/personInput';
import type { PersonInput } from '../../birth/types';
import type { BaziCase } from '../../charts/bazi/baziCase';
import { birthMomentText } from '../../charts/personFacts';
import { HUA_KEYS, HUA_LETTER, HUA_TEXT } from '../../charts/ziwei/board/hua';
import type { ChartData, ChartPalace, ChartStar, StarHuaCode } from '../../charts/ziwei/types';

/* Charts as plain text, for the service that writes reports. Its prompts expect this format:
   labels, brackets and the order of the lines are fixed. */

const join = (parts: readonly (string | false | null | undefined)[], separator = ' ') =>
  parts.filter(Boolean).join(separator);

/** The entered time with the solar date. */
function solarText(person: PersonInput): string {
  // Other dates are already solar and need no conversion.
  if (person.dateType !== 'lunar') return birthMomentText(person);
  const { year, month, day, isLeap } = person;
  // A leap month is passed as a negative number: the leap fourth month is -4.
  const { solar } = new Lunar(year, isLeap ? -month : month, day);
  // Just the date is replaced; hour and minute stay as entered. Lunar 1984, month 1, day 4 at
  // 08:05 becomes 1984-02-05 08:05.
  return birthMomentText({ ...person, year: solar.year, month: solar.month, day: solar.day });
}

const headOf = (person: PersonInput, nameLabel = '命主姓名') => [
  `${nameLabel}：${person.name}`,
  `性别：${genderText(person)}`,
  `公历：${solarText(person)}`,
];

/** The text of a Zi Wei chart. */
export function buildFortuneContent(chart: ChartData | null | undefined, nameLabel?: string) {
  // An empty text rather than null lets `buildSynastryContent` join the result without a check.
  if (!chart) return '';
  const { center, palaces } = chart;
  // A decade needs an age or a `ganzhi` to be listed. If none is left, the heading 【大限走势】 goes
  // too.
  const decades = chart.daxian.filter(({ age, ganzhi }) => age || ganzhi);
  return [
    ...headOf(chart.person, nameLabel),
    `农历：${center.lunarDateCn}`,
    `八字：${join(center.bazi.map(({ gz }) => gz))}`,
    ...(center.wuxingju ? [`五行局：${center.wuxingju}`] : []),
    ...(center.mingzhu ? [`命主：${center.mingzhu}`] : []),
    ...(center.shenzhu ? [`身主：${center.shenzhu}`] : []),
    '',
    '【十二宫位】',
    ...palaces.flatMap(palaceLines),
    ...(decades.length > 0 ? ['', '【大限走势】', ...decades.map(decadeLine)] : []),
  ].join('\n');
}

/**
 * The first line describes the palace; the lines below it are indented by two spaces.
 */
function palaceLines(palace: ChartPalace): string[] {
  const { name, ganzhi, zhangSheng, ageRange, mainStars, subStars } = palace;
  // A star that is in both lists is written once, as a main star with its level and state.
  const known = new Set(mainStars.map((star) => star.name));
  const changes = [
    ['向心自化', changesText(palace.zihuaInnerNamed)],
    ['离心自化', changesText(palace.zihuaOuter)],
  ];
  // `shengNianHua` is read by the position of the star in `mainStars`. Sorting or filtering the
  // stars before this step would give them the changes of other stars.
  return [
    join([`${name}(${ganzhi})`, zhangSheng, ageRange && `大限：${ageRange}岁`]),
    ...mainStars.map((star, i) => `  ${starText(star, palace.shengNianHua[i])}`),
    ...subStars.filter((star) => !known.has(star)).map((star) => `  ${star}`),
    ...changes.flatMap(([label, text]) => (text ? [`  ${label}：${text}`] : [])),
    ...(palace.laiYin ? ['  【来因宫】'] : []),
    ...(palace.shen ? ['  【身宫】'] : []),
  ];
}

/**
 * Types that are not listed here are written as 中.
 */
const TYPE_TEXT: Readonly<Record<string, string>> = { ji: '吉', xiong: '凶' };

/**
 * A star with level 1, an unlisted type, no status and the change 禄 becomes `廉贞 Lv1 中 禄`.
 */
const starText = (
  { name, level, type, status }: ChartStar,
  hua: ChartPalace['shengNianHua'][number] | undefined,
) =>
  join([
    name,
    `Lv${level}`,
    TYPE_TEXT[type] ?? '中',
    status && `[${status}]`,
    hua && HUA_TEXT[hua],
  ]);

const changesText = (changes: readonly StarHuaCode[]) =>
  join(
    changes.map(({ star, code }) => {
      // Looks up the key by its letter. An unknown letter gives undefined, and `join` then drops
      // the entry, as it does for an empty star. `D` with 天同 becomes 忌(天同).
      const hua = HUA_KEYS.find((key) => HUA_LETTER[key] === code);
      return hua && star && `${HUA_TEXT[hua]}(${star})`;
    }),
  );

/**
 * The years shrink to the first and the last one. An empty age or list of years adds nothing, and
 * `trim` removes the space left at the end.
 */
function decadeLine({ name, ganzhi, age, years }: ChartData['daxian'][number]): string {
  const span = years.length > 0 ? `（${years[0]}-${years.at(-1)}年）` : '';
  return `${name} ${ganzhi} ${age && `${age}岁`}${span}`.trim();
}

/**
 * Limits the listed 大运. The current one has its own line and is named even if it lies beyond the
 * limit.
 */
const MOST_DECADES = 10;

/** The text of a 八字 chart. `bazi` has its current data. */
export function buildBaziContent(person: PersonInput, { pillarsText, facts }: BaziCase): string {
  // `now` keeps the remaining fields; the current 大运 and 流年 are read from it. Both are written
  // inside the 大运 section, so they are left out when `dayun` is empty.
  const { rizhu, yueling, qiyun, pillars, wuxingCount, dayun, ...now } = facts.bazi;
  return [
    ...headOf(person),
    `八字：${pillarsText}`,
    ...(rizhu ? [`日主：${rizhu}`] : []),
    ...(yueling ? [`月令：${yueling}`] : []),
    ...(qiyun ? [`起运：${qiyun}`] : []),
    '',
    '【四柱】',
    ...pillars.map((pillar) =>
      join([
        pillar.name,
        pillar.ganzhi,
        pillar.tenGod && `十神：${pillar.tenGod}`,
        pillar.hiddenGans.length > 0 && `藏干：${pillar.hiddenGans.join('')}`,
        pillar.nayin && `纳音：${pillar.nayin}`,
        pillar.dishi && `星运：${pillar.dishi}`,
        pillar.zizuo && `自坐：${pillar.zizuo}`,
        pillar.xunkong && `空亡：${pillar.xunkong}`,
      ]),
    ),
    '',
    `【五行分布】${join(Object.entries(wuxingCount).map(([wx, count]) => `${wx}${count}`))}`,
    ...(dayun.length > 0
      ? [
          '',
          '【大运】',
          ...dayun
            .slice(0, MOST_DECADES)
            .map(
              ({ ganzhi, startAge, endAge, startYear, endYear }) =>
                `${ganzhi} ${startAge}-${endAge}岁（${startYear}-${endYear}）`,
            ),
          ...(now.currentDayun ? [`当前大运：${now.currentDayun}`] : []),
          ...(now.currentLiunian ? [`当前流年：${now.currentLiunian}`] : []),
        ]
      : []),
  ].join('\n');
}

/** The text of two Zi Wei charts for 合盘. */
export function buildSynastryContent(
  hepanSubtype: string,
  user1: ChartData | null | undefined,
  user2: ChartData | null | undefined,
): string {
  // Both charts get the label 姓名 instead of the default 命主姓名.
  return [
    `合盘类型：${hepanSubtype}`,
    '',
    '【甲方命盘】',
    buildFortuneContent(user1, '姓名'),
    '',
    '【乙方命盘】',
    buildFortuneContent(user2, '姓名'),
  ].join('\n');
}
