/*
 * Gathers what the pop-up over a palace shows: a few 克应 lines, the number rows and the omens. The
 * palace detail is read under the board's own rules, and entries with nothing to say are dropped
 * before the rest are cut to the limit. If the board cannot be read, the error is logged and there
 * is no pop-up.
 */
import {
  configOf,
  type KeYingItem,
  type KeYingKind,
  type Maybe,
  palaceDetailOf,
  type PalacePattern,
  type QimenChart,
} from '@vondrel/qimen';
import { type NumberRow, palaceNumberRowsOf } from './numbers';

const HOVER_MAX_LINES = 3;

/**
 * The satisfies clause demands a label for each known kind, while the looser declared type makes
 * toLine provide a fallback for a kind that is not listed.
 */
const KIND_LABEL: Readonly<Partial<Record<string, string>>> = {
  GAN_GAN: '十干克应',
  STAR_DOOR: '星门克应',
  GAN_DOOR: '干×门',
  GAN_STAR: '干×星',
} satisfies Record<KeYingKind, string>;

interface ResponseLine {
  layer: string;
  name?: string;
  grade?: string;
  text: string;
  /** The entry belongs to the centre's stem, which lodges in this palace. */
  fromJi: boolean;
}

/** What the pop-up over a palace says. */
export interface GongHover {
  gong: number;
  gua: string;
  element: string;
  lines: readonly ResponseLine[];
  /** The number of lines left out for lack of room. */
  more: number;
  numbers: readonly NumberRow[];
  omens: readonly Pick<PalacePattern, 'type' | 'label' | 'note'>[];
}

function toLine(item: Maybe<KeYingItem>, fromJi: boolean): ResponseLine | undefined {
  const text = item?.text?.trim() ?? '';
  // An entry with a name but no text is kept; one with neither would be a blank line.
  if (!item || (!text && !item.name)) return undefined;
  return {
    layer: KIND_LABEL[item.kind] ?? '克应',
    name: item.name || undefined,
    grade: item.gradeText || undefined,
    text,
    fromJi,
  };
}

export function qimenGongHoverOf(
  chart: Maybe<QimenChart>,
  gong: Maybe<number>,
): GongHover | undefined {
  if (!chart || typeof gong !== 'number') return undefined;
  try {
    const {
      gong: palace,
      keYingHit,
      patterns,
    } = palaceDetailOf(chart, gong, configOf(chart, null));
    // Entries without a line vanish here, so more counts only lines that could have been shown: 5
    // lines give 3 shown and more = 2.
    const lines = keYingHit.flatMap(({ item, from }) => toLine(item, from === 'ji') ?? []);
    const { gua, element } = palace;
    // Of the patterns only 击刑 counts as an omen here, so the others do not reach the pop-up.
    return {
      gong,
      gua,
      element,
      lines: lines.slice(0, HOVER_MAX_LINES),
      more: Math.max(0, lines.length - HOVER_MAX_LINES),
      numbers: palaceNumberRowsOf(palace),
      omens: patterns.filter(({ type }) => type === '击刑'),
    };
  } catch (error) {
    console.warn('[qimen] 悬停浮窗取 palaceDetailOf 失败（宫 %s）：', gong, error);
    return undefined;
  }
}
