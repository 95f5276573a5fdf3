export interface WheelFieldProps {
  value: string;
  options: readonly string[];
  suffix?: string;
  labelOf?: (option: string) => string;
  /** Whether a minus sign can be typed. */
  allowNegative?: boolean;
  /** In pixels at the standard font size. */
  width?: number;
  /** For screen readers. */
  name: string;
  onChange: (option: string) => void;
}

/** Pixels of a drag that move on by one option, and those that a click may slip. */
const DRAG_STEP = 8;
const CLICK_SLIP = 3;
/** Pixels of a smooth scroll that count as one more turn; a new gesture always counts. */
const TURN_STEP = 24;
const GESTURE_PAUSE_MS = 150;

export const isDrag = (distance: number): boolean => Math.abs(distance) > CLICK_SLIP;

/** Kept within the list; a value that is not in it counts as the first. */
export function optionAt(options: readonly string[], value: string, steps: number): string {
  const index = Math.max(options.indexOf(value), 0) + steps;
  return options[Math.min(Math.max(index, 0), options.length - 1)] ?? value;
}

/** The option that a drag from `start` has come to; downward is onward. */
export function draggedTo(options: readonly string[], start: string, distance: number): string {
  return optionAt(options, start, Math.round(distance / DRAG_STEP));
}

/**
 * Counts the turns of a wheel: a notch is one, whatever its pixels, and a touchpad, which sends many
 * small moves, does not race through the list.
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

/** What remains of a typed text: digits, also full-width ones, and a leading minus where allowed. */
export function cleanTyped(text: string, allowNegative: boolean): string {
  const plain = text.normalize('NFKC').replace(/[^\d-]/g, '');
  const digits = plain.replaceAll('-', '');
  return allowNegative && plain.startsWith('-') ? `-${digits}` : digits;
}

/** The option nearest to the typed number, the first of equally near ones. */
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
