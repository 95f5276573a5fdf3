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
    // If Escape is pressed several times, the browser closes a dialog that has refused to close.
    const stayOpen = () => element?.showModal();
    element?.addEventListener('close', stayOpen);
    return () => {
      element?.removeEventListener('close', stayOpen);
      element?.close();
      returnFocus(opener);
    };
  }, []);
  return dialog;
}
