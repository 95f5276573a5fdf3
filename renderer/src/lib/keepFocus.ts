/** The control that has the focus, or that has only lost it because it was disabled or inert. */
let current: HTMLElement | null = null;

export const focusedControl = (): HTMLElement | null => current;

const BLOCKED = ':disabled, [inert], [inert] *';

/** Returns the focus after a dialog or menu. A disabled control gets it when it is enabled again. */
export function returnFocus(control: HTMLElement | null): void {
  // The dialog in which the control is may have closed at the same time.
  if (!control?.checkVisibility()) return;
  current = control;
  control.focus({ preventScroll: true });
}

/**
 * Buttons are disabled while their work runs, and a disabled button loses the focus, as does a tab that
 * is on its way to another window. This gives it back, unless the user has moved on. Returns a function
 * that ends it.
 */
export function keepFocus(): () => void {
  const end = new AbortController();
  const { signal } = end;
  document.addEventListener(
    'focusin',
    ({ target }) => {
      // A press on something disabled gives the focus to the dialog around it.
      if (target instanceof HTMLDialogElement && current?.matches(BLOCKED)) return;
      current = target instanceof HTMLElement ? target : null;
    },
    { signal },
  );
  document.addEventListener(
    'focusout',
    ({ target, relatedTarget }) => {
      const isLeft = !relatedTarget && document.hasFocus() && target === current;
      if (isLeft && !current?.matches(BLOCKED)) current = null;
    },
    { signal },
  );
  const enabled = new MutationObserver(() => {
    const { activeElement } = document;
    const isNowhere = activeElement === document.body || activeElement instanceof HTMLDialogElement;
    if (isNowhere) current?.focus({ preventScroll: true });
  });
  enabled.observe(document, { subtree: true, attributeFilter: ['disabled', 'inert'] });
  signal.addEventListener('abort', () => enabled.disconnect());
  return () => end.abort();
}
