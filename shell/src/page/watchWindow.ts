import type { Notice } from './facts';

/**
 * Reports focus, size and the page's position in its window, which the page learns before the
 * shell.
 */
export function watchWindow(notify: (notice: Notice) => void): void {
  addEventListener('focus', () => notify({ kind: 'focus', focused: true }));
  addEventListener('blur', () => notify({ kind: 'focus', focused: false }));

  const reportShape = () => notify({ kind: 'shape' });
  let settling: number | undefined;
  const settle = () => {
    clearTimeout(settling);
    settling = setTimeout(reportShape, 150);
  };
  addEventListener('resize', settle);
  document.addEventListener('visibilitychange', reportShape);
  // Also fires when the window moves to another display.
  (screen as Screen & EventTarget).addEventListener('change', settle);
  // Reports once at the start, because earlier changes were not reported.
  settle();

  // Only pointer events tell how wide the window's frame is.
  let last = '';
  addEventListener(
    'pointerdown',
    (event) => {
      const inset = {
        x: event.screenX - event.clientX - screenX,
        y: event.screenY - event.clientY - screenY,
      };
      if (last === (last = `${inset.x},${inset.y}`)) return;
      notify({ kind: 'inset', ...inset });
    },
    true,
  );
}
