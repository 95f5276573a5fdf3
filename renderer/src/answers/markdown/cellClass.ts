import { inlineNodes } from './inline';

/** The cell holds more than names, so its column must not become too narrow. */
const isLong = (cell: string) => cell.length > 14;

/** Stars, for example, whose names would be broken beside a sentence. */
function isListOfNames(cell: string): boolean {
  const text = inlineNodes(cell)
    .map((piece) => piece.text)
    .join('');
  const names = text.split('、');
  return (
    names.length > 1 && !/[，。；！？]/.test(text) && names.every((name) => name.trim().length <= 5)
  );
}

/** The ages or years of a 大限, like 14-23岁. */
const isSpan = (cell: string) => /^[*\s]*\d+ ?[-–—~～至] ?\d+ ?[岁歲年]?[*\s]*$/.test(cell);

/** The classes of a cell in the body of a table. */
export const cellClass = (cell: string): string | undefined =>
  [isLong(cell) && 'long', isListOfNames(cell) && 'names', isSpan(cell) && 'span']
    .filter(Boolean)
    .join(' ') || undefined;
