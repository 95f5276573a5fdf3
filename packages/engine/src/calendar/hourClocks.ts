type Clock = readonly [hour: number, minute: number];

/**
 * The clock times that a search by pillars tries for a two-hour block: the middle first, then the
 * ends, because a 节 within the block divides it between two months. The 子 hour has two parts, one
 * on either side of midnight.
 */
export function hourClocks(branch: number): readonly (readonly Clock[])[] {
  if (branch === 0) {
    return [0, 23].map((hour): Clock[] => [
      [hour, 0],
      [hour, 59],
    ]);
  }
  const middle = branch * 2;
  return [
    [
      [middle, 0],
      [middle - 1, 0],
      [middle, 59],
    ],
  ];
}
