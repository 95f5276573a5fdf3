import { headOf } from '../../lib/cutText';
import { composeTitle } from '../plates/composeTitle';

/** A board to share. `title` and `subtitle` are shown below its picture. */
export interface ShareTarget {
  kind: '紫微斗数' | '八字' | '奇门遁甲' | '六爻';
  title?: string;
  subtitle?: string;
  /** Resolves to a PNG data address, or rejects with a message for the user. */
  capture: () => Promise<string>;
}

const CAPTION_MAX_LEN = 60;

export function plateCaptionOf({ kind, title, subtitle }: ShareTarget): string {
  if (!title?.trim()) return '';
  const whole = composeTitle([kind, title, subtitle]);
  return whole.length <= CAPTION_MAX_LEN ? whole : `${headOf(whole, CAPTION_MAX_LEN - 1)}…`;
}

export const plateFilePrefix = (kind: ShareTarget['kind']): string =>
  kind === '六爻' ? '六爻卦盘' : kind;
