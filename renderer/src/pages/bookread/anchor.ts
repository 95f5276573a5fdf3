import type { Anchor } from './progress';

/** What the reader marks as blocks, in reading order. */
const blocksOf = (area: Element) => [...area.querySelectorAll('[data-block]')];

/** The block that is read at the top of the area. */
export function anchorOf(area: Element): Anchor | undefined {
  const { top } = area.getBoundingClientRect();
  const blocks = blocksOf(area);
  const found = blocks.findIndex((block) => block.getBoundingClientRect().bottom > top + 1);
  const i = found === -1 ? blocks.length - 1 : found;
  const block = blocks[i];
  return block && { i, off: Math.round(block.getBoundingClientRect().top - top) };
}

/** Brings the block back to its place; answers whether there is one. */
export function applyAnchor(area: Element, { i, off }: Anchor): boolean {
  const blocks = blocksOf(area);
  const block = blocks[Math.min(Math.max(0, i), blocks.length - 1)];
  if (!block) return false;
  const delta = block.getBoundingClientRect().top - (area.getBoundingClientRect().top + off);
  if (Math.abs(delta) > 0.5) area.scrollTop += delta;
  return true;
}
