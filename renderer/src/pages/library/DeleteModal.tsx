/*
 * Asks before something is deleted and leaves the deletion itself to the caller.
 */
import type { ReactNode } from 'react';
import { Modal } from '../../ui/Modal';
import '../../ui/dialogs.css';

interface DeleteModalProps {
  title: string;
  onDelete: () => void;
  onClose: () => void;
  /** Says what will be deleted. */
  children: ReactNode;
}

export function DeleteModal({ title, onDelete, onClose, children }: DeleteModalProps) {
  const footer = (
    <>
      <button type="button" className="btn" onClick={onClose}>
        取消
      </button>
      <button
        type="button"
        className="btn dialog-delete"
        onClick={() => {
          // The window closes first and doesn't wait for the deletion, so a failure has to be
          // shown by the caller.
          onClose();
          onDelete();
        }}
      >
        删除
      </button>
    </>
  );
  return (
    <Modal title={title} width={400} onClose={onClose} footer={footer}>
      <p className="dialog-question selectable">{children}</p>
    </Modal>
  );
}
