import { type Desk, errMsg, type LocalUser } from '@vondrel/bridge';
import { type ReactNode, useState } from 'react';
import { useReadApp } from '../../app';
import { DialogButtons } from '../../ui/DialogButtons';
import { Entries } from '../../ui/Entries';
import { Modal } from '../../ui/Modal';
import '../../ui/dialogs.css';

interface EditorFrameProps {
  title: string;
  /** The label of the main button while the change is being sent. */
  busyLabel: string;
  disabled?: boolean;
  error: string;
  onError: (text: string) => void;
  /** Sends the change. Returns undefined if the user must correct something first. */
  save: (own: Desk) => Promise<LocalUser> | undefined;
  onClose: () => void;
  /** Called even if the dialog was closed meanwhile. */
  onSuccess: (user: LocalUser) => void;
  children: ReactNode;
}

/** A dialog that changes the user's profile at the service. */
export function EditorFrame(props: EditorFrameProps) {
  const { title, busyLabel, disabled, error, onError, save, onClose, onSuccess, children } = props;
  const [busy, setBusy] = useState(false);
  const readApp = useReadApp();
  /** For the account that has opened the dialog. */
  const [own] = useState(() => desk.as(readApp().user?.uid ?? ''));

  async function confirm() {
    onError('');
    const saving = save(own);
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
      {/* A form, so that Enter confirms the typed name. */}
      <form
        onSubmit={(event) => {
          event.preventDefault();
          if (!busy && !disabled) void confirm();
        }}
      >
        <Entries isSending={busy}>{children}</Entries>
      </form>
      <p className="dialog-error" role="alert">
        {error}
      </p>
    </Modal>
  );
}
