/** A place in a list that scrolls in `box`. */
interface ReadingPlace {
  /** The child at the top of the box. */
  child: Element;
  /** The share of its height that is above the top. */
  above: number;
}

export function placeIn(box: Element, { children }: Element): ReadingPlace | undefined {
  const { top } = box.getBoundingClientRect();
  let first = 0;
  let last = children.length - 1;
  while (first < last) {
    const middle = Math.floor((first + last) / 2);
    if (children[middle]!.getBoundingClientRect().bottom > top) last = middle;
    else first = middle + 1;
  }
  const child = children[first];
  if (!child) return undefined;
  const rect = child.getBoundingClientRect();
  return { child, above: rect.height && (top - rect.top) / rect.height };
}

/** Scrolls to the place if it is out of view. */
export function bringBack(box: Element, { child, above }: ReadingPlace): void {
  const view = box.getBoundingClientRect();
  const { top, bottom, height } = child.getBoundingClientRect();
  const isInView = bottom > view.top && top < view.bottom;
  if (!isInView && child.isConnected) box.scrollTop += top + above * height - view.top;
}
