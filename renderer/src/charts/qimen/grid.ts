interface GridPlace {
  readonly gong: number;
  /** Both counted from 1 at the top left. */
  readonly col: number;
  readonly row: number;
}

/** The palaces in reading order, south at the top. */
export const QIMEN_GRID: readonly GridPlace[] = [4, 9, 2, 3, 5, 7, 8, 1, 6].map((gong, i) => ({
  gong,
  col: (i % 3) + 1,
  row: Math.floor(i / 3) + 1,
}));

export function qimenGongCoord(gong: number): GridPlace | undefined {
  return QIMEN_GRID.find((place) => place.gong === gong);
}

/** Nothing outside the grid. */
export function qimenGongAt(col: number, row: number): number | undefined {
  return QIMEN_GRID.find((place) => place.col === col && place.row === row)?.gong;
}
