import { type ReactNode, useLayoutEffect, useId, useRef } from 'react';
import { CloseIcon } from './icons';
import { useOwnClicks } from './useOwnClicks';
import './Modal.css';

interface ModalProps {
  title: string;
  /** Escape, the ✕ or a press beside the box. */
  onClose: () => void;
  /** Buttons at the foot, the main one last. */
  footer?: ReactNode;
  /** In pixels at the standard font size; grows with it, never beyond the window. */
  width?: number;
  children: ReactNode;
}

const FIRST_CONTROL = ':is(.modal-body, .modal-foot) :is(input, select, textarea, button):enabled';

/**
 * The frame of every dialog. A field to search in has the focus, else the first control below the head.
 * Its body scrolls when the window is low.
 */
export function Modal({ title, onClose, footer, width = 480, children }: ModalProps) {
  const dialog = useRef<HTMLDialogElement>(null);
  const titleId = useId();
  const ownClicks = useOwnClicks();
  // Closed before it leaves the page, so that the focus goes back to where it came from.
  useLayoutEffect(() => {
    const element = dialog.current;
    element?.showModal();
    const search = element?.querySelector<HTMLElement>('.modal-body [type=search]:enabled');
    const first = search ?? element?.querySelector<HTMLElement>(FIRST_CONTROL);
    first?.focus();
    // As after the tab key: typing replaces what stands there.
    if (first instanceof HTMLInputElement) first.select();
    return () => element?.close();
  }, []);
  return (
    <dialog
      {...ownClicks}
      ref={dialog}
      className="pop modal"
      aria-labelledby={titleId}
      style={{ width: `min(calc(${width}px * var(--fs)), 94vw)` }}
      onMouseDown={(event) => {
        if (event.target === dialog.current) onClose();
      }}
      onKeyDown={(event) => {
        if (event.key !== 'Escape' || event.defaultPrevented) return;
        event.preventDefault();
        event.stopPropagation();
        if (!event.nativeEvent.isComposing) onClose();
      }}
      // Escape while nothing in the dialog has the focus: what had it is gone.
      onCancel={(event) => {
        event.preventDefault();
        if (event.target === dialog.current) onClose();
      }}
    >
      <div className="modal-box">
        <header className="modal-head">
          <h2 id={titleId}>{title}</h2>
          <button
            type="button"
            className="btn-icon"
            title="关闭"
            aria-label="关闭"
            onClick={onClose}
          >
            <CloseIcon />
          </button>
        </header>
        <div className="modal-body">{children}</div>
        {footer && <footer className="modal-foot">{footer}</footer>}
      </div>
    </dialog>
  );
}
