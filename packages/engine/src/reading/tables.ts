import stars from './mainStarInMingGong.json';
import palaces from './palaceBase.json';
import transformations from './siHuaBase.json';

/** One text for a bright star (庙, 旺) and one for a fallen one (落陷). */
export interface BrightnessTexts {
  readonly bright: string;
  readonly dim: string;
}

/** The texts of one of the fourteen main stars, as the star of 命宫. */
export interface StarVocabEntry {
  readonly nature: string;
  readonly element: string;
  readonly elementDetail: string;
  readonly classification: string;
  readonly keywords: readonly string[];
  readonly general: string;
  readonly bright: string;
  readonly neutral: string;
  readonly dim: string;
  readonly personality: BrightnessTexts;
  readonly career: BrightnessTexts;
  readonly wealth: BrightnessTexts;
  readonly relationship: BrightnessTexts;
  readonly health: { readonly general: string };
  readonly tips: string;
}

/** The texts of one of the twelve natal palaces. */
export interface PalaceVocabEntry {
  readonly summary: string;
  readonly detail: string;
  readonly keywords: readonly string[];
  readonly ruling: string;
  readonly trineRelation: string;
  readonly interaction: string;
  readonly readingTips: string;
}

/** The texts of one transformation: 禄, 权, 科 or 忌. */
export interface SiHuaVocabEntry {
  readonly nature: string;
  readonly keywords: readonly string[];
  readonly general: string;
  /** Begins right after a star's name and describes that star. */
  readonly starSuffix: string;
  readonly philosophy: string;
  /** By natal palace name. */
  readonly palaceInfluence: Readonly<Record<string, string>>;
  /** By main star. */
  readonly starInfluence: Readonly<Record<string, string>>;
}

type Table<Entry> = Readonly<Record<string, Entry>>;

export const mainStarInMingGong: Table<StarVocabEntry> = stars;
export const palaceBase: Table<PalaceVocabEntry> = palaces;
export const siHuaBase: Table<SiHuaVocabEntry> = transformations;
