/*
 * Shows one queued dialog at a time above the app and returns the user's answer to whoever asked.
 * The provider creates the queue and hands it down as the context value, so components ask through
 * the hook without rendering anything themselves. The head of the queue is drawn either by its own
 * `draw` function or as a plain message, and both answer through `queue.settle`. The message box
 * can also be rendered directly, with its own `onAnswer`.
 */
import {
  createContext,
  Fragment,
  type ReactNode,
  useContext,
  useEffect,
  useLayoutEffect,
  useState,
  useSyncExternalStore,
} from 'react';
import { endHeldKeys } from '../lib/endHeldKeys';
import { keepFocus } from '../lib/keepFocus';
import { offerToTests } from '../lib/offerToTests';
import { afterTyping, ignoreEarlyPresses, watchTyping } from '../lib/typing';
import { createDialogQueue, type DialogService, type Message } from './dialogQueue';
import { useModalDialog } from './useModalDialog';
import { useOwnClicks } from './useOwnClicks';
import './DialogProvider.css';

/** Used without a provider: shows nothing and answers every question with no. */
const standBy: DialogService = {
  alert: () => Promise.resolve(),
  confirm: () => Promise.resolve(false),
  confirmHarmless: () => Promise.resolve(false),
  prompt: () => Promise.resolve(null),
  ask: () => Promise.resolve(undefined),
};

const DialogContext = createContext<DialogService>(standBy);

export const useDialog = (): DialogService => useContext(DialogContext);

export function DialogProvider({ children }: { children: ReactNode }) {
  // Created in the state initializer so that later renders keep the same queue, and with it the
  // pending questions.
  const [queue] = useState(() => createDialogQueue(afterTyping));
  offerToTests({ dialogs: queue });
  useEffect(keepFocus, []);
  useEffect(endHeldKeys, []);
  // The callback reads the head at the time it is called, so the watcher needn't be set up again
  // for each request.
  useEffect(() => watchTyping(() => queue.head() !== undefined), [queue]);
  const request = useSyncExternalStore(queue.subscribe, queue.head);
  // A layout effect runs before the browser paints the new dialog; it runs again for each new
  // request, after the cleanup of the previous one.
  useLayoutEffect(() => (request ? ignoreEarlyPresses() : undefined), [request]);
  return (
    <DialogContext value={queue}>
      {children}
      {request?.kind === 'box' ? (
        <Fragment key={request.id}>{request.draw(queue.settle)}</Fragment>
      ) : (
        request && <MessageDialog key={request.id} {...request} onAnswer={queue.settle} />
      )}
    </DialogContext>
  );
}

interface MessageDialogProps extends Message {
  onAnswer: (answer?: unknown) => void;
}

/**
 * Used by the queue, and by dialogs that ask a question of their own while they are at the head of
 * the queue.
 */
export function MessageDialog(props: MessageDialogProps) {
  const { kind, message, title, defaultValue = '', isHarmless, onAnswer: settle } = props;
  const [text, setText] = useState(defaultValue);
  const ownClicks = useOwnClicks();
  // A confirm that isn't harmless starts on the cancel button, so a stray Enter declines. In a
  // prompt the field comes before the main button in the document and so gets the focus.
  const first = kind === 'confirm' && !isHarmless ? '.msg-cancel' : '.msg-field, .btn-primary';
  const dialog = useModalDialog((box) => box.querySelector<HTMLElement>(first)?.focus());

  const accept = () => settle(kind === 'prompt' ? text : kind === 'confirm' ? true : undefined);
  // A cancelled prompt gives null, which differs from the empty string of a field that was
  // accepted empty.
  const cancel = () => settle(kind === 'prompt' ? null : false);
  return (
    <dialog
      {...ownClicks}
      ref={dialog}
      className="pop msg-dialog"
      onMouseDown={(event) => {
        // A press on the backdrop has the dialog element itself as its target. Only a confirm
        // takes it as a no; an alert or a prompt stays open.
        if (event.defaultPrevented || event.target !== dialog.current) return;
        if (kind === 'confirm') cancel();
      }}
      onKeyDown={(event) => {
        if (event.key !== 'Escape') return;
        event.preventDefault();
        // While an input method is composing, Escape belongs to it and must not cancel the dialog.
        if (!event.nativeEvent.isComposing) cancel();
      }}
      // Escape arrives here after a press on the text.
      onCancel={(event) => {
        event.preventDefault();
        cancel();
      }}
    >
      <form
        className="msg-box"
        onSubmit={(event) => {
          event.preventDefault();
          accept();
        }}
      >
        {title && <h2 className="msg-title">{title}</h2>}
        <p className="msg-text selectable">{message}</p>
        {kind === 'prompt' && (
          <input
            className="field msg-field"
            value={text}
            placeholder="留空则使用默认标题"
            onChange={(event) => setText(event.target.value)}
          />
        )}
        <div className="msg-buttons">
          {kind !== 'alert' && (
            <button type="button" className="btn msg-cancel" onClick={cancel}>
              取消
            </button>
          )}
          <button type="submit" className="btn btn-primary">
            确定
          </button>
        </div>
      </form>
    </dialog>
  );
}
