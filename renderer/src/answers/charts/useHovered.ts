import { useState } from 'react';

/**
 * Returns the index of the hovered part of a chart, and a function that makes the listeners for
 * each part.
 */
export function useHovered() {
  const [hovered, setHovered] = useState<number | null>(null);
  const zone = (index: number) => ({
    onPointerEnter: () => setHovered(index),
    onPointerLeave: () => setHovered((current) => (current === index ? null : current)),
  });
  return [hovered, zone] as const;
}
