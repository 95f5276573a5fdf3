import { useEffect, useEffectEvent } from 'react';
import { qimenGongAt, qimenGongCoord } from '../../charts/qimen/grid';

const ARROW_STEP: Readonly<Record<string, readonly [col: number, row: number]>> = {
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
};

/** Elements that use these keys themselves. */
const TAKES_KEYS = 'input, textarea, select, dialog, [contenteditable], [role=menu]';

/**
 * Keys 1 to 9 select a palace, the arrow keys move to the next one, and Escape clears the
 * selection.
 */
export function usePalaceKeys(
  selected: number | undefined,
  pick: (gong: number) => void,
  clear: () => void,
): void {
  const press = useEffectEvent((event: KeyboardEvent) => {
    const { key, target } = event;
    if (event.defaultPrevented || event.ctrlKey || event.metaKey || event.altKey) return;
    if (target instanceof Element && target.closest(TAKES_KEYS)) return;
    const step = ARROW_STEP[key];
    if (step) {
      // In a tab strip the arrow keys switch tabs.
      if (target instanceof Element && target.closest('[role=tablist]')) return;
      event.preventDefault();
      const { col, row } = qimenGongCoord(selected ?? 5) ?? { col: 2, row: 2 };
      const next = qimenGongAt(col + step[0], row + step[1]);
      if (next !== undefined) pick(next);
    } else if (/^[1-9]$/.test(key)) {
      event.preventDefault();
      pick(Number(key));
    } else if (key === 'Escape' && selected !== undefined) {
      event.preventDefault();
      clear();
    }
  });
  useEffect(() => {
    const hear = (event: KeyboardEvent) => press(event);
    window.addEventListener('keydown', hear);
    return () => window.removeEventListener('keydown', hear);
  }, []);
}
