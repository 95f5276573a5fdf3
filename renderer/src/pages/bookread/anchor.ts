import type { Anchor } from './progress';

/** The elements that a reading position can refer to, in reading order. */
const blocksOf = (area: Element) => [...area.querySelectorAll('[data-block]')];

/** The first visible block of the area, and its offset. */
export function anchorOf(area: Element): Anchor | undefined {
  const { top } = area.getBoundingClientRect();
  const blocks = blocksOf(area);
  const found = blocks.findIndex((block) => block.getBoundingClientRect().bottom > top + 1);
  const i = found === -1 ? blocks.length - 1 : found;
  const block = blocks[i];
  return block && { i, off: Math.round(block.getBoundingClientRect().top - top) };
}

/** Scrolls until the block has its old offset. Returns false if there are no blocks. */
export function applyAnchor(area: Element, { i, off }: Anchor): boolean {
  const blocks = blocksOf(area);
  const block = blocks[Math.min(Math.max(0, i), blocks.length - 1)];
  if (!block) return false;
  const delta = block.getBoundingClientRect().top - (area.getBoundingClientRect().top + off);
  if (Math.abs(delta) > 0.5) area.scrollTop += delta;
  return true;
}
