import { useState } from 'react';

/** Which part of a chart the pointer is on, and the listeners that each part needs for it. */
export function useHovered() {
  const [hovered, setHovered] = useState<number | null>(null);
  const zone = (index: number) => ({
    onPointerEnter: () => setHovered(index),
    onPointerLeave: () => setHovered((current) => (current === index ? null : current)),
  });
  return [hovered, zone] as const;
}
