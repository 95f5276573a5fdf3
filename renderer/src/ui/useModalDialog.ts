import { type RefObject, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { focusedControl, returnFocus } from '../lib/keepFocus';

/**
 * Shows a `<dialog>` above everything else for as long as it is on the page. Afterwards the focus is
 * back where it was. `focusFirst` may choose another control than the first one.
 */
export function useModalDialog(
  focusFirst: (dialog: HTMLDialogElement) => void = () => {},
): RefObject<HTMLDialogElement | null> {
  const dialog = useRef<HTMLDialogElement>(null);
  const begin = useEffectEvent(focusFirst);
  useLayoutEffect(() => {
    const element = dialog.current;
    const opener = focusedControl();
    element?.showModal();
    if (element) begin(element);
    let last = focusedControl();
    const note = ({ target }: FocusEvent) => {
      last = target as HTMLElement;
    };
    // While a form is being sent, nothing in it has the focus. Then the browser itself closes the
    // dialog after a few presses of Escape, and the page would never learn of it.
    const stayOpen = () => {
      const control = last;
      element?.showModal();
      focusedControl()?.blur();
      returnFocus(control);
      last = control;
    };
    element?.addEventListener('focusin', note);
    element?.addEventListener('close', stayOpen);
    return () => {
      element?.removeEventListener('close', stayOpen);
      element?.close();
      returnFocus(opener);
    };
  }, []);
  return dialog;
}
