/*
 * Turns one palace or one star of a chart into the titles, fact lines, explanatory text and
 * keywords of a `StudyFacts`. Both builders first look up the palace by its branch, then join
 * chart data with the engine's vocabulary. Parts that do not apply become an empty text, `false`
 * or an empty list and are dropped when the lines are joined, so each helper may return nothing.
 */
import {
  CharType,
  palaceSummary,
  palaceVocabOf,
  starNatureLine,
  starVocabOf,
} from '@vondrel/engine';
import { chips, type StudyFacts } from '../studyFacts';
import { HUA_TEXT } from './board/hua';
import { dizhiFrom } from './branches';
import { mainStarsOf, otherStarNamesOf, starNames, withGong } from './palaceStars';
import type { ChartData, ChartPalace, ChartStar } from './types';

const palaceOn = (chart: ChartData, dizhi: string): ChartPalace | undefined =>
  chart.palaces.find((palace) => palace.dizhi === dizhi);

/** 庙旺 belongs to the 三合 school; the other boards do not show it. */
const brightnessOf = ({ panType }: ChartData, { status }: ChartStar): string =>
  (panType === CharType.SANHE && status) || '';

/**
 * Drops empty parts, so that a missing fact leaves no blank line.
 */
const joined = (lines: readonly (string | false | null | undefined)[]): string =>
  lines.filter(Boolean).join('\n');

/** The facts of one palace; null without one on that branch. `uid` names the chart. */
export function buildPalaceFacts(data: ChartData, dizhi: string, uid: string): StudyFacts | null {
  const palace = palaceOn(data, dizhi);
  if (!palace) return null;
  const { name, ganzhi, ming, shen } = palace;
  const entry = palaceVocabOf(name);
  // A main star without a vocabulary entry adds neither a paragraph nor keywords here, but
  // `palaceDesc` still names it.
  const stars = mainStarsOf(palace).flatMap((star) => {
    const vocab = starVocabOf(star.name);
    return vocab ? [{ name: star.name, ...vocab }] : [];
  });
  // The palace's own text comes first in `brief`, then the note on 命宫, then up to 90 characters
  // for each star. The palace gives all its keywords, the stars at most four together.
  return {
    title: name,
    subtitle: [ganzhi, ming && '命宫', shen && '身宫'].filter(Boolean).join(' · '),
    factLines: [palaceDesc(data, palace), sanFangLine(data, dizhi)].filter(Boolean),
    brief: [
      palaceSummary(name),
      ...introFor(
        palace,
        stars.map((star) => star.name),
      ),
      ...stars.map((star) => `· ${star.name}：${star.general.slice(0, 90)}`),
    ].join('\n\n'),
    keywords: chips(
      [...(entry?.keywords ?? []), ...stars.flatMap(({ keywords }) => keywords).slice(0, 4)],
      Infinity,
    ),
    cacheKey: `${uid}_palace_${dizhi}`,
  };
}

/** The texts about main stars are written for people who have them in 命宫. */
function introFor({ name, ming }: ChartPalace, stars: readonly string[]): string[] {
  // In 命宫 itself the star texts apply as they stand, and without described stars there is nothing
  // to qualify.
  if (ming || stars.length === 0) return [];
  const names = stars.join('、');
  return [`以下${names}的通论，以坐命宫者为准；此盘${names}在${withGong(name)}，请结合宫位来看。`];
}

function palaceDesc(data: ChartData, palace: ChartPalace): string {
  const { name, ganzhi, ming, shen, laiYin } = palace;
  const roles = [ming && '命宫', shen && '身宫', laiYin && '来因'].filter(Boolean).join('、');
  const main = mainStarsOf(palace).map((star) => {
    const brightness = brightnessOf(data, star);
    return brightness ? `${star.name}(${brightness})` : star.name;
  });
  const others = otherStarNamesOf(palace).join('、');
  return joined([
    `${name}（${ganzhi}${roles && ` · ${roles}`}）`,
    `主星：${main.join('、') || '（空宫）'}`,
    others && `辅星：${others}`,
  ]);
}

function sanFangLine(data: ChartData, dizhi: string): string {
  // The two palaces of the triangle come first and the opposite one last. From 丑 (index 1) the
  // steps lead to 巳 (5), 酉 (9) and 未 (7).
  const texts = [4, 8, 6].flatMap((steps) => {
    const palace = palaceOn(data, dizhiFrom(dizhi, steps));
    return palace ? `${palace.name}（${starNames(mainStarsOf(palace))}）` : [];
  });
  // A palace that is not found shortens the list, so the third entry is missing and the whole line
  // is left out.
  const [first, second, opposite] = texts;
  return opposite ? `三方四正：${first} · ${second} · 对宫${opposite}` : '';
}

/** The facts of one star in the palace on a branch; null without a palace there. */
export function buildStarFacts(
  data: ChartData,
  dizhi: string,
  starName: string,
  uid: string,
): StudyFacts | null {
  const palace = palaceOn(data, dizhi);
  if (!palace) return null;
  // Undefined when the star is not in `mainStars`, as with one from `subStars`; brightness and
  // transformation are then left out, but the other facts remain.
  const star = palace.mainStars.find(({ name }) => name === starName);
  const entry = starVocabOf(starName);
  const gong = withGong(palace.name);
  // An empty list leaves `briefIntro` undefined, and the spread below then adds no such key.
  const [briefIntro] = introFor(palace, entry ? [starName] : []);
  return {
    title: starName,
    subtitle: `${gong} · ${palace.ganzhi}`,
    factLines: [
      starDesc(data, starName, star, palace),
      ...(entry ? [`分野：${entry.classification}`, `五行：${entry.element}`] : []),
    ],
    brief: entry
      ? joined([entry.general.slice(0, 220), entry.tips.slice(0, 80)])
      : `「${starName}」暂无词条，可结合其所在${gong}理解。${palaceSummary(palace.name)}`,
    ...(briefIntro && { briefIntro }),
    keywords: chips([...(entry?.keywords ?? []), palace.name], Infinity),
    cacheKey: `${uid}_star_${dizhi}_${starName}`,
  };
}

function starDesc(
  data: ChartData,
  name: string,
  star: ChartStar | undefined,
  palace: ChartPalace,
): string {
  const nature = starNatureLine(name);
  const brightness = star && brightnessOf(data, star);
  return joined([
    `${name} · ${withGong(palace.name)}（${palace.ganzhi}）`,
    brightness && `庙旺：${brightness}`,
    star?.hua && `生年四化：${HUA_TEXT[star.hua]}`,
    nature && `属性：${nature}`,
  ]);
}
