/**
 * Finds the drop position for a pointer position: before the first tab whose middle is right of it,
 * else after the last tab. The dragged tab itself is ignored.
 */
export function boundaryAt(row: HTMLElement | null, x: number, dragged?: string): number {
  const tabs = tabsOf(row);
  const next = tabs.findIndex((tab) => {
    const { left, width } = tab.getBoundingClientRect();
    return tab.dataset['tab'] !== dragged && left + width / 2 > x;
  });
  return next < 0 ? tabs.length : next;
}

/** The x position of a boundary in the row. `offsetLeft` ignores the shift of the dragged tab. */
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

/** The index of a tab after it was moved to a boundary. */
export function placeAfterMove(from: number, boundary: number): number {
  return boundary > from ? boundary - 1 : boundary;
}
