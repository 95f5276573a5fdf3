/**
 * Joins the parts of a title with a separator, leaving out those that are missing or blank after
 * trimming.
 */
export const QIMEN_PLATE_KIND = '奇门遁甲';

export const composeTitle = (
  parts: readonly (string | false | null | undefined)[],
  separator = ' · ',
): string =>
  parts
    .map((part) => part && part.trim())
    .filter(Boolean)
    .join(separator);
