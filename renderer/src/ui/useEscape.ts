import { useEffect, useEffectEvent } from 'react';

/**
 * Escape, wherever the focus is: it may have gone with a row that was deleted. A dialog above takes
 * the key for itself.
 */
export function useEscape(onEscape: () => void): void {
  const listen = useEffectEvent((event: KeyboardEvent) => {
    // While Chinese is typed, the key takes back the unfinished word.
    if (event.key === 'Escape' && !event.defaultPrevented && !event.isComposing) onEscape();
  });
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => listen(event);
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, []);
}
