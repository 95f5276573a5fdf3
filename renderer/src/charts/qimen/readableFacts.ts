/** The facts of a board name each rule by its code too, which tells a reader nothing. */
export const readableQimenFacts = (facts: string | undefined): string | undefined =>
  facts?.replaceAll(/（[A-Za-z]\w*）/g, '').replace(/^旺衰：\w+（(.+?)）/m, '旺衰：$1');
