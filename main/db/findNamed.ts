import { isSameName } from '@vondrel/bridge/chinese';

/**
 * Finds the row that has this name for the user. An archive may have several whose names look the
 * same, so one with exactly this name comes first.
 */
export function findNamed<Row>(
  rows: readonly Row[],
  name: string,
  nameOf: (row: Row) => string | null,
): Row | undefined {
  return (
    rows.find((row) => nameOf(row) === name) ??
    rows.find((row) => isSameName(nameOf(row) ?? '', name))
  );
}
