import { composeTitle } from '../plates/composeTitle';

/** A board to share; `title` and `subtitle` stand below its picture. */
export interface ShareTarget {
  kind: '紫微斗数' | '八字' | '奇门遁甲' | '六爻';
  title?: string;
  subtitle?: string;
  /** Answers a PNG data address; fails with a sentence for the user. */
  capture: () => Promise<string>;
}

const CAPTION_MAX_LEN = 60;

function truncateCaption(text: string, most = CAPTION_MAX_LEN): string {
  const whole = text.trim();
  return whole.length <= most ? whole : `${whole.slice(0, Math.max(0, most - 1))}…`;
}

export const plateCaptionOf = ({ kind, title, subtitle }: ShareTarget): string =>
  title?.trim() ? truncateCaption(composeTitle([kind, title, subtitle])) : '';

/** The beginning of a saved picture's name. */
export const plateFilePrefix = (kind: ShareTarget['kind']): string =>
  kind === '六爻' ? '六爻卦盘' : kind;
