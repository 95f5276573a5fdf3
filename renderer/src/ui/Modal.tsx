import { type ReactNode, useId, useState } from 'react';
import { MessageDialog } from './DialogProvider';
import { CloseIcon } from './icons';
import { useEntries } from './useEntries';
import { useModalDialog } from './useModalDialog';
import { useOwnClicks } from './useOwnClicks';
import './Modal.css';

interface ModalProps {
  title: string;
  /** Called on Escape, ✕ or a press beside the box. */
  onClose: () => void;
  /** The user cannot close the dialog while this is set. */
  isBusy?: boolean;
  /** Names what closing would lose although it was not typed, such as a cast. */
  loses?: string | undefined;
  /** Set if closing loses no input, because it is stored at once or `onClose` asks. */
  keepsEntries?: boolean;
  /** Buttons at the bottom, the main one last. */
  footer?: ReactNode;
  /** In pixels at the standard font size. Grows with the font, up to the width of the window. */
  width?: number;
  children: ReactNode;
}

/** Starts from the dialog itself, because it may be in the body of another one. */
const FIRST_CONTROL =
  ':scope > .modal-box > :is(.modal-body, .modal-foot) :is(input, select, textarea, button):enabled';

/**
 * The frame of all dialogs. The focus starts in a search field, else in the first control below the
 * title. The body scrolls in a low window. Once the user has entered something, a press beside the
 * dialog does nothing, and Escape asks before it closes.
 */
export function Modal(props: ModalProps) {
  const { title, onClose, isBusy, loses, keepsEntries, footer, width = 480, children } = props;
  const titleId = useId();
  const ownClicks = useOwnClicks();
  const { onInput, hasEntries } = useEntries();
  const [isAsking, setAsking] = useState(false);
  const dialog = useModalDialog((element) => {
    const search = element.querySelector<HTMLElement>('.modal-body [type=search]:enabled');
    const first = search ?? element.querySelector<HTMLElement>(FIRST_CONTROL);
    first?.focus();
    // Selects the text, as the Tab key does, so that typing replaces it.
    if (first instanceof HTMLInputElement) first.select();
  });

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
        if (event.defaultPrevented || event.target !== dialog.current) return;
        if (!holdsSomething()) close();
      }}
      onInput={onInput}
      onKeyDown={(event) => {
        if (event.key !== 'Escape' || event.defaultPrevented) return;
        event.preventDefault();
        event.stopPropagation();
        if (!event.nativeEvent.isComposing) escape();
      }}
      // Escape arrives here if the focused element was removed.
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
