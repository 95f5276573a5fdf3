import type { Rect } from './geometry/shapes';

/** Where a palace lies on the plate. */
export interface PalaceRect extends Rect {
  dizhi: string;
  cx: number;
  cy: number;
}

/** Where a star's label lies on the plate; `x` and `y` are its centre. */
export interface StarChipRect extends Rect {
  dizhi: string;
  starName: string;
  x: number;
  y: number;
  width: number;
  height: number;
}

export function starKey(dizhi: string, starName: string): string {
  return `${dizhi}_${starName}`;
}

/** Shorter moves, in pixels, are layout noise and cause no new render. */
const TOLERANCE = 0.5;

/** The rectangles of one chart, which its board registers after each render. */
export class RectRegistry {
  readonly palaces = new Map<string, PalaceRect>();
  readonly stars = new Map<string, StarChipRect>();
  /** All texts on the board. Measured only while there are flying lines. */
  texts: readonly Rect[] = [];
  readonly #seenPalaces = new Set<string>();
  readonly #seenStars = new Set<string>();
  #changed = false;

  registerPalace = (rect: PalaceRect): void => {
    const old = this.palaces.get(rect.dizhi);
    if (isMoved(old, rect)) this.#changed = true;
    this.palaces.set(rect.dizhi, rect);
    this.#seenPalaces.add(rect.dizhi);
  };

  registerStar = (rect: StarChipRect): void => {
    const key = starKey(rect.dizhi, rect.starName);
    const old = this.stars.get(key);
    if (!old || moved(old, rect, ['x', 'y', 'width', 'height'])) this.#changed = true;
    this.stars.set(key, rect);
    this.#seenStars.add(key);
  };

  registerTexts = (texts: readonly Rect[]): void => {
    if (texts.length !== this.texts.length || texts.some((text, i) => isMoved(this.texts[i], text)))
      this.#changed = true;
    this.texts = texts;
  };

  /**
   * Ends a render: removes what the board no longer registered, and returns whether the lines have
   * to be drawn again.
   */
  settle(): boolean {
    const pruned = prune(this.palaces, this.#seenPalaces) + prune(this.stars, this.#seenStars) > 0;
    const again = this.#changed || pruned;
    this.#changed = false;
    this.#seenPalaces.clear();
    this.#seenStars.clear();
    return again;
  }
}

const isMoved = (old: Rect | undefined, now: Rect): boolean =>
  !old || moved(old, now, ['left', 'top', 'right', 'bottom']);

function moved<K extends string>(
  old: Readonly<Record<K, number>>,
  now: Readonly<Record<K, number>>,
  sides: readonly K[],
): boolean {
  return sides.some((side) => Math.abs(old[side] - now[side]) > TOLERANCE);
}

function prune(map: Map<string, unknown>, seen: ReadonlySet<string>): number {
  const gone = [...map.keys()].filter((key) => !seen.has(key));
  for (const key of gone) map.delete(key);
  return gone.length;
}
