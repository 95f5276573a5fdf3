import { type ReactNode, useLayoutEffect, useId, useRef, useState } from 'react';
import { MessageDialog } from './DialogProvider';
import { CloseIcon } from './icons';
import { useEntries } from './useEntries';
import { useOwnClicks } from './useOwnClicks';
import './Modal.css';

interface ModalProps {
  title: string;
  /** Escape, the ✕ or a press beside the box. */
  onClose: () => void;
  /** Nothing closes it meanwhile. */
  isBusy?: boolean;
  /** What would be lost with it and was not typed, such as a cast. */
  loses?: string | undefined;
  /** What is typed needs no guard: it is kept or stored at once, or `onClose` asks. */
  keepsEntries?: boolean;
  /** Buttons at the foot, the main one last. */
  footer?: ReactNode;
  /** In pixels at the standard font size; grows with it, never beyond the window. */
  width?: number;
  children: ReactNode;
}

const FIRST_CONTROL = ':is(.modal-body, .modal-foot) :is(input, select, textarea, button):enabled';

/**
 * The frame of every dialog. A field to search in has the focus, else the first control below the head.
 * Its body scrolls when the window is low. Once something was entered, a press beside it does nothing,
 * and Escape asks.
 */
export function Modal(props: ModalProps) {
  const { title, onClose, isBusy, loses, keepsEntries, footer, width = 480, children } = props;
  const dialog = useRef<HTMLDialogElement>(null);
  const titleId = useId();
  const ownClicks = useOwnClicks();
  const { onInput, hasEntries } = useEntries();
  const [isAsking, setAsking] = useState(false);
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

  const holdsSomething = () => loses !== undefined || (!keepsEntries && hasEntries());
  const close = () => {
    if (!isBusy) onClose();
  };
  const escape = () => {
    if (!holdsSomething()) close();
    else if (!isBusy) setAsking(true);
  };
  return (
    <dialog
      {...ownClicks}
      ref={dialog}
      className="pop modal"
      aria-labelledby={titleId}
      style={{ width: `min(calc(${width}px * var(--fs)), 94vw)` }}
      onMouseDown={(event) => {
        if (event.target === dialog.current && !holdsSomething()) close();
      }}
      onInput={onInput}
      onKeyDown={(event) => {
        if (event.key !== 'Escape' || event.defaultPrevented) return;
        event.preventDefault();
        event.stopPropagation();
        if (!event.nativeEvent.isComposing) escape();
      }}
      // Escape while nothing in the dialog has the focus: what had it is gone.
      onCancel={(event) => {
        event.preventDefault();
        if (event.target === dialog.current) escape();
      }}
    >
      <div className="modal-box">
        <header className="modal-head">
          <h2 id={titleId}>{title}</h2>
          <button type="button" className="btn-icon" title="关闭" aria-label="关闭" onClick={close}>
            <CloseIcon />
          </button>
        </header>
        <div className="modal-body">{children}</div>
        {footer && <footer className="modal-foot">{footer}</footer>}
      </div>
      {isAsking && (
        <MessageDialog
          kind="confirm"
          title={title}
          message={`关闭后，${loses ?? '刚才填写的内容'}就找不回来了。确定关闭吗？`}
          onAnswer={(isAgreed) => {
            setAsking(false);
            if (isAgreed) close();
          }}
        />
      )}
    </dialog>
  );
}
