/**
 * The boundary between two tabs that a horizontal position means: before the first tab whose middle
 * lies right of it, else after the last. A tab that is being dragged does not count.
 */
export function boundaryAt(row: HTMLElement | null, x: number, dragged?: string): number {
  const tabs = tabsOf(row);
  const next = tabs.findIndex((tab) => {
    const { left, width } = tab.getBoundingClientRect();
    return tab.dataset['tab'] !== dragged && left + width / 2 > x;
  });
  return next < 0 ? tabs.length : next;
}

/** The place of a boundary in the row, whatever is being dragged over it. */
export function edgeOf(row: HTMLElement | null, boundary: number): number {
  const tabs = tabsOf(row);
  const after = tabs[boundary];
  if (after) return after.offsetLeft;
  const last = tabs.at(-1);
  return last ? last.offsetLeft + last.offsetWidth : 0;
}

const tabsOf = (row: HTMLElement | null) => [
  ...(row?.querySelectorAll<HTMLElement>('[data-tab]') ?? []),
];

/** Where a tab ends that is taken out and put in at a boundary. */
export function placeAfterMove(from: number, boundary: number): number {
  return boundary > from ? boundary - 1 : boundary;
}
