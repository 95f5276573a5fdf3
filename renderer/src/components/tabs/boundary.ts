/**
 * The boundary between two tabs that a horizontal position means: before the first tab whose middle
 * lies right of it, else after the last. A tab that is being dragged does not count.
 */
export function boundaryAt(row: HTMLElement | null, x: number, dragged?: string): number {
  const tabs = [...(row?.querySelectorAll<HTMLElement>('[data-tab]') ?? [])];
  const next = tabs.findIndex((tab) => {
    const { left, width } = tab.getBoundingClientRect();
    return tab.dataset['tab'] !== dragged && left + width / 2 > x;
  });
  return next < 0 ? tabs.length : next;
}

/** Where a tab ends that is taken out and put in at a boundary. */
export function placeAfterMove(from: number, boundary: number): number {
  return boundary > from ? boundary - 1 : boundary;
}
