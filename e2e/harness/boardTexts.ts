import type { Page } from 'playwright-core';

/**
 * Measures the characters of a board: the size of the smallest one, and the texts that cover
 * another one or leave their palace.
 */
export const measureTexts = (page: Page, board: string, palace: string) =>
  page.locator(board).evaluate((root, cells) => {
    const range = document.createRange();
    const texts: { text: string; size: number; inks: DOMRect[]; cell: DOMRect | undefined }[] = [];
    const nodes = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
    for (let node = nodes.nextNode(); node; node = nodes.nextNode()) {
      const { parentElement: element, textContent } = node;
      if (!element?.checkVisibility() || element instanceof SVGElement) continue;
      const { fontSize, color } = getComputedStyle(element);
      const text = textContent ?? '';
      if (!text.trim() || color === 'rgba(0, 0, 0, 0)') continue;
      const size = parseFloat(fontSize);
      // A line is higher than its characters, which leave a little air at all sides.
      const inks = [...text].flatMap((character, i) => {
        range.setStart(node, i);
        range.setEnd(node, i + 1);
        const { x, y, width, height } = range.getBoundingClientRect();
        const ink = { width: width * 0.86, height: size * 0.8 };
        const left = x + (width - ink.width) / 2;
        const top = y + (height - ink.height) / 2;
        return character.trim() ? new DOMRect(left, top, ink.width, ink.height) : [];
      });
      const cell = element.closest(cells)?.getBoundingClientRect();
      texts.push({ text, size, inks, cell });
    }
    const covers = (a: DOMRect, b: DOMRect) =>
      Math.min(a.right, b.right) - Math.max(a.left, b.left) > 0.5 &&
      Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top) > 0.5;
    const isInside = (ink: DOMRect, cell: DOMRect) =>
      ink.left >= cell.left &&
      ink.right <= cell.right &&
      ink.top >= cell.top &&
      ink.bottom <= cell.bottom;
    const faults = texts.flatMap(({ text, inks, cell }, i) => [
      ...(cell && !inks.every((ink) => isInside(ink, cell)) ? [`${text} leaves its palace`] : []),
      ...texts
        .slice(i + 1)
        .filter((other) => inks.some((ink) => other.inks.some((its) => covers(ink, its))))
        .map((other) => `${text} covers ${other.text}`),
    ]);
    return { smallest: Math.min(...texts.map(({ size }) => size)), faults };
  }, palace);
