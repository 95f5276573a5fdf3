export interface WheelFieldProps {
  value: string;
  options: readonly string[];
  suffix?: string;
  labelOf?: (option: string) => string;
  /** Allows a minus sign. */
  allowNegative?: boolean;
  /** In pixels at the standard font size. */
  width?: number;
  /** For screen readers. */
  name: string;
  onChange: (option: string) => void;
}

/**
 * The number of pixels that a drag needs for one option, and the movement that still counts as a
 * click.
 */
const DRAG_STEP = 8;
const CLICK_SLIP = 3;
/**
 * Smooth scrolling changes the value every 24 pixels. After a pause, the first movement always
 * counts.
 */
const TURN_STEP = 24;
const GESTURE_PAUSE_MS = 150;

export const isDrag = (distance: number): boolean => Math.abs(distance) > CLICK_SLIP;

/**
 * Moves `steps` options from `value`, but not beyond the ends. A value that is not in the list
 * counts as the first.
 */
export function optionAt(options: readonly string[], value: string, steps: number): string {
  const index = Math.max(options.indexOf(value), 0) + steps;
  return options[Math.min(Math.max(index, 0), options.length - 1)] ?? value;
}

/** The option after dragging `distance` pixels from `start`. Downward moves forward. */
export function draggedTo(options: readonly string[], start: string, distance: number): string {
  return optionAt(options, start, Math.round(distance / DRAG_STEP));
}

/**
 * Turns wheel events into steps. A notch of a mouse wheel is one step, whatever its size in pixels.
 * The many small events of a touchpad are added up, so that the list doesn't race.
 */
export function turnCounter(): (deltaY: number, time: number) => -1 | 0 | 1 {
  let travelled = 0;
  let last = Number.NEGATIVE_INFINITY;
  return (deltaY, time) => {
    if (deltaY === 0) return 0;
    const isNew = time - last > GESTURE_PAUSE_MS || travelled * deltaY < 0;
    last = time;
    travelled = isNew ? 0 : travelled + deltaY;
    if (!isNew && Math.abs(travelled) < TURN_STEP) return 0;
    travelled = 0;
    return deltaY > 0 ? 1 : -1;
  };
}

/**
 * Removes everything but digits and, if allowed, a leading minus. Full-width digits are converted.
 */
export function cleanTyped(text: string, allowNegative: boolean): string {
  const plain = text.normalize('NFKC').replace(/[^\d-]/g, '');
  const digits = plain.replaceAll('-', '');
  return allowNegative && plain.startsWith('-') ? `-${digits}` : digits;
}

/** The option that is nearest to the typed number. Of two, the first one wins. */
export function nearestOption(options: readonly string[], typed: string): string | undefined {
  const wanted = typed === '' ? Number.NaN : Number(typed);
  let nearest: string | undefined;
  let gap = Number.POSITIVE_INFINITY;
  for (const option of options) {
    const distance = Math.abs(Number(option) - wanted);
    if (distance < gap) [nearest, gap] = [option, distance];
  }
  return nearest;
}
