/*
 * Builds a short reading from a chart's palaces, the vocabulary tables and the detected patterns.
 * The 命宫 palace is looked up first, and without it a reading with empty lists is returned. Its
 * main stars are interpreted once, and the summary is made from that result, so the two agree on
 * brightness. Transformations come from 命宫, whereas hints come from the other palaces in the map's
 * order.
 */
import { ObjectUtil } from '../core/utils';
import type { ChartPattern, PalaceMap } from '../patterns/chartPattern';
import { detectPatterns } from '../patterns/detectPatterns';
import { getMainStars, isBright as isStarBright } from '../patterns/palaceTests';
import type { ArrangeCharContext } from '../ziwei/arrangeCharContext';
import type { Palace } from '../ziwei/palace';
import { StarDecorateCollection } from '../ziwei/starDecorateTable';
import { siHuaBase } from './tables';
import { palaceVocabOf, starVocabOf } from './vocab';

/** The palaces that a basic reading describes besides 命宫, by their codes. */
const KEY_PALACE_NAMES: Readonly<Record<string, string>> = {
  CAIBO: '财帛',
  GUANLU: '官禄',
  FUQI: '夫妻',
  JI_E: '疾厄',
  QIANYI: '迁移',
  TIANZHAI: '田宅',
  FUDE: '福德',
};

/**
 * Membership test for `hintOf`; the order of the keys does not affect the order of the hints.
 */
const KEY_PALACE_CODES: readonly string[] = Object.keys(KEY_PALACE_NAMES);

/** A main star of 命宫, read by its brightness: as 庙旺 or, in all other cases, as 落陷. */
export interface StarInterpretation {
  starName: string;
  /**
   * False also covers a star of middling brightness and one with no brightness recorded.
   */
  isBright: boolean;
  keywords: readonly string[];
  nature: string;
  element: string;
  text: string;
}

/** A star of 命宫 that the birth year transforms. */
export interface SiHuaItem {
  starName: string;
  typeName: string;
  text: string;
}

export interface KeyPalaceHint {
  palaceName: string;
  code: string;
  summary: string;
}

export interface BasicInterpretation {
  mingGongSummary: string;
  starInterpretations: StarInterpretation[];
  siHuaItems: SiHuaItem[];
  palaceHints: KeyPalaceHint[];
  patterns: ChartPattern[];
}

/** A short reading of a natal chart by rules. Brightness exists on 三合 charts only. */
export function generateBasicInterpretation(
  palaceMap: PalaceMap,
  context: Pick<ArrangeCharContext, 'mingPalaceDizhi'>,
): BasicInterpretation {
  // The chart may lack this palace, as an empty map does, and everything below relies on having
  // it.
  const ming = ObjectUtil.getValueFromMap(palaceMap, context.mingPalaceDizhi);
  if (ObjectUtil.isNull(ming)) {
    return {
      mingGongSummary: '排盘数据异常，无法生成解读。',
      starInterpretations: [],
      siHuaItems: [],
      palaceHints: [],
      patterns: [],
    };
  }
  const starInterpretations = interpretStars(ming);
  return {
    mingGongSummary: summarize(starInterpretations),
    starInterpretations,
    siHuaItems: interpretSiHua(ming),
    palaceHints: [...palaceMap.values()].flatMap(hintOf),
    patterns: detectPatterns(palaceMap, context),
  };
}

/**
 * A main star without a vocabulary entry is dropped, and so is missing from the summary as well.
 * The map's order of stars within the palace is kept.
 */
function interpretStars(ming: Palace): StarInterpretation[] {
  return getMainStars(ming).flatMap(({ star: { name } }) => {
    const entry = starVocabOf(name);
    if (!entry) return [];
    const { keywords, nature, element, bright, dim } = entry;
    const isBright = isStarBright(ming, name);
    return { starName: name, isBright, keywords, nature, element, text: isBright ? bright : dim };
  });
}

/**
 * An empty list means a 命宫 without main stars, and the text then points to the opposite palace.
 * One star and several stars are worded differently, but in both cases their texts follow at the
 * end.
 */
function summarize(stars: readonly StarInterpretation[]): string {
  const [first] = stars;
  if (!first) {
    return (
      '命宫为空宫（无主星）。空宫之人可塑性高、不局限于固定模式，命宫需借对宫主星来理解自身特质。' +
      '对宫迁移宫的星曜对您的影响尤为重要。'
    );
  }
  const texts = stars.map(({ text }) => text).join('');
  // There are two states to name, so a star that is not bright is called 落陷 even where its
  // brightness is unknown.
  const state = ({ isBright }: StarInterpretation) => (isBright ? '庙旺' : '落陷');
  if (stars.length === 1) {
    return `命宫主星为${first.starName}（${first.nature}），${state(first)}入命。${texts}`;
  }
  const names = stars.map((star) => `${star.starName}（${star.nature}，${state(star)}）`);
  return `命宫主星为${names.join('、')}，双星/多星同宫。${texts}`;
}

/**
 * Goes through every star of the palace, not just the main ones, so a transformed minor star is
 * listed too.
 */
function interpretSiHua(ming: Palace): SiHuaItem[] {
  return ming.starInfoList.flatMap(({ star: { name }, shengNianStarDecorate }) => {
    // A star without a transformation has no code; the empty text matches no type and the star is
    // skipped.
    const typeName = siHuaCodeToName(shengNianStarDecorate.code ?? '');
    if (!typeName) return [];
    // The suffix follows the star's name directly. Without a table entry 禄 becomes 化禄, as in 太阳化禄.
    const suffix = siHuaBase[typeName]?.starSuffix ?? `化${typeName}`;
    return { starName: name, typeName, text: name + suffix };
  });
}

/**
 * Returns a list of none or one, so that `flatMap` drops the palaces that get no hint.
 */
function hintOf(palace: Palace): KeyPalaceHint[] {
  const { code, name } = palace.benmingPalaceName;
  // 命宫 is not among the key codes, as the summary already covers it.
  if (!code || !KEY_PALACE_CODES.includes(code)) return [];
  const entry = palaceVocabOf(name);
  if (!entry) return [];
  const stars = getMainStars(palace).map(({ star }) => star.name);
  // 天梁 in 官禄 adds 此宫坐天梁。 after the palace's own text; a palace without main stars keeps that text
  // unchanged.
  return [
    {
      palaceName: KEY_PALACE_NAMES[code] ?? name,
      code,
      summary: entry.summary + (stars.length > 0 ? ` 此宫坐${stars.join('、')}。` : ''),
    },
  ];
}

/** 禄 权 科 忌 for the codes A to D; the empty text for every other code. */
function siHuaCodeToName(code: string): string {
  return StarDecorateCollection.StarDecorateList.find((type) => type.code === code)?.name ?? '';
}
