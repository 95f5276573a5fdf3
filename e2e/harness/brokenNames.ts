import type { Page } from 'playwright-core';

/** Finds the names and sentences in tables that stand on more than one line. */
export const brokenNames = (page: Page) =>
  page.locator('td, th').evaluateAll((cells) =>
    cells.flatMap((cell) => {
      const range = cell.ownerDocument.createRange();
      const names = [...cell.textContent.matchAll(/[^、]+/g)];
      const isBroken = ({ 0: name, index }: RegExpExecArray) => {
        range.setStart(cell.firstChild!, index);
        range.setEnd(cell.firstChild!, index + name.length);
        return range.getClientRects().length > 1;
      };
      return names.filter(isBroken).map(([name]) => name);
    }),
  );
