export const seriesColor = (index: number): string => `var(--chart-${(index % 6) + 1})`;
export const relColor = (index: number): string => `var(--chart-rel-${(index % 3) + 1})`;

/** Series also differ in their dashes, not only in their colour. The first one is solid. */
const DASHES = [undefined, '6 3', '2 3', '8 3 2 3', '4 2', '1 3'];

export const seriesDash = (index: number): string | undefined => DASHES[index % DASHES.length];
