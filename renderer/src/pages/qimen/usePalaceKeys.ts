import { useEffect, useEffectEvent } from 'react';
import { qimenGongAt, qimenGongCoord } from '../../charts/qimen/grid';

const ARROW_STEP: Readonly<Record<string, readonly [col: number, row: number]>> = {
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
};

/** Where keys already mean something. */
const TAKES_KEYS = 'input, textarea, select, dialog, [contenteditable], [role=menu]';

/** 1 to 9 pick a palace, the arrows the one beside it, and Escape lets go of it. */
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
      // There the arrows go from tab to tab.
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
