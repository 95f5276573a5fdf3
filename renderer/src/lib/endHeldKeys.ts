const KEYS = ['Enter', ' ', 'Escape', 'Delete'];

/**
 * A key that is held down acts only where it was pressed, and no longer once the focus has left. A
 * dialog that opens meanwhile must not be answered unread, and a button that was disabled for its
 * work, or is behind a closed dialog, must not be pressed again. Returns a function that ends it.
 */
export function endHeldKeys(): () => void {
  const end = new AbortController();
  const options = { capture: true, signal: end.signal };
  let pressedAt: EventTarget | null = null;
  document.addEventListener('focusout', () => (pressedAt = null), options);
  document.addEventListener(
    'keydown',
    (event) => {
      if (!event.repeat) pressedAt = event.target;
      else if (event.target !== pressedAt && KEYS.includes(event.key)) {
        event.preventDefault();
        event.stopImmediatePropagation();
      }
    },
    options,
  );
  return () => end.abort();
}
