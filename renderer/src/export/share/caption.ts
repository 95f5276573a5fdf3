import { headOf } from '../../lib/cutText';
import { composeTitle } from '../plates/composeTitle';
import type { ExportHeading } from '../plates/headings';

/** A board to share. */
export interface ShareTarget {
  kind: '紫微斗数' | '八字' | '奇门遁甲' | '六爻';
  /** Read when the picture is taken. */
  caption: () => BoardCaption;
  /** Resolves to a PNG data address, or rejects with a message for the user. */
  capture: () => Promise<string>;
}

/** What stands below a picture of a board. */
export interface BoardCaption {
  lines: readonly string[];
  /** Names of persons in it. They are not converted to traditional characters. */
  names?: readonly string[];
}

const CAPTION_MAX_LEN = 60;

/** The caption of a hexagram or a qimen board. */
export function questionCaption(
  kind: ShareTarget['kind'],
  { title, subtitle }: Partial<ExportHeading> = {},
): BoardCaption {
  if (!title?.trim()) return { lines: [] };
  const whole = composeTitle([kind, title, subtitle]);
  return {
    lines: [whole.length <= CAPTION_MAX_LEN ? whole : `${headOf(whole, CAPTION_MAX_LEN - 1)}…`],
  };
}

export const plateFilePrefix = (kind: ShareTarget['kind']): string =>
  kind === '六爻' ? '六爻卦盘' : kind;
