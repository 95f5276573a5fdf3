/**
 * Further names would make the row too small to read. They stand below its second half, beside the
 * transformations of the first six stars.
 */
export const STARS_IN_ROW = 12;

/**
 * The length of the first row in a narrow palace. The second one begins at the seventh star there
 * too, so this is the shortest first row that leaves room for all others.
 */
export const shortRowOf = (count: number): number =>
  count > 9 ? Math.ceil((count + 6) / 2) : count;
