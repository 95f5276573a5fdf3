import { errMsg, type LocalUser } from '@vondrel/bridge';
import { type ReactNode, useState } from 'react';
import { DialogButtons } from '../../ui/DialogButtons';
import { Modal } from '../../ui/Modal';
import '../../ui/dialogs.css';

interface EditorFrameProps {
  title: string;
  /** On the main button while it works. */
  busyLabel: string;
  disabled?: boolean;
  error: string;
  onError: (text: string) => void;
  /** Sends the change; nothing when there is something to mend first. */
  save: () => Promise<LocalUser> | undefined;
  onClose: () => void;
  /** Also after the dialog was closed. */
  onSuccess: (user: LocalUser) => void;
  children: ReactNode;
}

/** A dialog that changes what the service knows of the user. */
export function EditorFrame(props: EditorFrameProps) {
  const { title, busyLabel, disabled, error, onError, save, onClose, onSuccess, children } = props;
  const [busy, setBusy] = useState(false);

  async function confirm() {
    onError('');
    const saving = save();
    if (!saving) return;
    setBusy(true);
    try {
      onSuccess(await saving);
      onClose();
    } catch (failure) {
      onError(errMsg(failure));
    } finally {
      setBusy(false);
    }
  }

  const footer = (
    <DialogButtons
      ok={busy ? busyLabel : '确认'}
      onOk={confirm}
      okDisabled={busy || disabled}
      onCancel={onClose}
    />
  );
  return (
    <Modal title={title} width={400} isBusy={busy} onClose={onClose} footer={footer}>
      {/* So that the enter key confirms a name that was typed. */}
      <form
        onSubmit={(event) => {
          event.preventDefault();
          if (!busy && !disabled) void confirm();
        }}
      >
        {children}
      </form>
      <p className="dialog-error" role="alert">
        {error}
      </p>
    </Modal>
  );
}
