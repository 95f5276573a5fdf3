import { useEffect, useEffectEvent } from 'react';

/**
 * Handles Escape wherever the focus is, because the focused row may have been deleted. Dialogs
 * above handle the key first.
 */
export function useEscape(onEscape: () => void): void {
  const listen = useEffectEvent((event: KeyboardEvent) => {
    // The input method uses Escape to cancel an unfinished word.
    if (event.key === 'Escape' && !event.defaultPrevented && !event.isComposing) onEscape();
  });
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => listen(event);
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, []);
}
