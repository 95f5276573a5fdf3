type Clock = readonly [hour: number, minute: number];

/**
 * The clock times that stand for a two-hour block when a date is sought by its pillars: the middle
 * first, then the ends, since a 节 that falls within the block leaves each month only one side of
 * it. The 子 hour has two parts, one on either side of midnight.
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
