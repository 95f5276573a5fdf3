import { useCallback, useEffect, useState } from 'react';
import { selectedAsWritten } from '../../lib/chinese/selected';

export interface SelectedText {
  /** The original characters, for storing and sending. */
  text: string;
  /** The text as the page shows it, for copying. */
  shown: string;
  /** The position of the bar in the window, in pixels. */
  x: number;
  y: number;
}

/** The maximum width of the bar, including the gap to the window's edge. */
const BAR_WIDTH = 250;

/**
 * Returns the text that the user has selected inside an element of class `within`. The element with
 * the text needs `onMouseUp`.
 */
export function useSelectionTip(within = 'study-msg-text') {
  const [tip, setTip] = useState<SelectedText | null>(null);
  const clear = useCallback(() => setTip(null), []);

  useEffect(() => {
    if (!tip) return undefined;
    const onMouseDown = ({ target }: MouseEvent) => {
      if (!(target instanceof Element) || !target.closest('.selection-tip')) clear();
    };
    const onKeyDown = ({ key }: KeyboardEvent) => {
      if (key === 'Escape') clear();
    };
    window.addEventListener('mousedown', onMouseDown, true);
    window.addEventListener('scroll', clear, true);
    window.addEventListener('keydown', onKeyDown);
    return () => {
      window.removeEventListener('mousedown', onMouseDown, true);
      window.removeEventListener('scroll', clear, true);
      window.removeEventListener('keydown', onKeyDown);
    };
  }, [tip, clear]);

  return {
    tip,
    clear,
    /** The browser updates the selection only after this event. */
    onMouseUp: () => void setTimeout(() => setTip(selectedWithin(within))),
  };
}

function selectedWithin(className: string): SelectedText | null {
  const selection = getSelection();
  const shown = selection?.toString().trim();
  if (!selection || selection.isCollapsed || !shown) return null;
  const range = selection.getRangeAt(0);
  const common = range.commonAncestorContainer;
  const element = common instanceof Element ? common : common.parentElement;
  if (!element?.closest(`.${className}`)) return null;
  const { left, bottom } = range.getBoundingClientRect();
  const text = selectedAsWritten(selection).trim();
  return { text, shown, x: Math.max(8, Math.min(left, innerWidth - BAR_WIDTH)), y: bottom + 6 };
}
