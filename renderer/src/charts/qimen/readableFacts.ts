/**
 * Removes the codes of the rules from the facts of a board, because they mean nothing to readers.
 */
export const readableQimenFacts = (facts: string | undefined): string | undefined =>
  facts?.replaceAll(/（[A-Za-z]\w*）/g, '').replace(/^旺衰：\w+（(.+?)）/m, '旺衰：$1');
