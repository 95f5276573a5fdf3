import { headOf } from '../../lib/cutText';

/** The height of the column for the title, in pixels. */
const COLUMN = 138;
const LINE_HEIGHT = 1.08;

/** Long titles get a smaller font; only titles from 15 characters on are cut. */
const sizeOf = (length: number): number => {
  if (length <= 8) return 14;
  if (length <= 10) return 12.5;
  return { 11: 11, 12: 10, 13: 9.5 }[length] ?? 9;
};

/** How many characters fit into one column. */
const roomFor = (size: number): number => Math.floor(COLUMN / (size * LINE_HEIGHT));

/** Splits a whole name into as many columns as it needs, from right to left. */
export function titleColumns(name: string): string[] {
  const letters = Array.from(name);
  const room = roomFor(coverTitle(name).size);
  return Array.from({ length: Math.ceil(letters.length / room) }, (_, i) =>
    letters.slice(i * room, (i + 1) * room).join(''),
  );
}

/** The title as it fits on a cover, and its font size in pixels. */
export function coverTitle(name: string): { text: string; size: number } {
  const text = name.replace(/[《》「」]/g, '');
  const size = sizeOf(text.length);
  const limit = roomFor(size);
  if (text.length <= limit) return { text, size };
  return { text: `${headOf(text, Math.max(2, limit - 1))}…`, size };
}
