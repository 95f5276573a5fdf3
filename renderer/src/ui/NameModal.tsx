import { useEffect, useRef } from 'react';
import { DialogButtons } from './DialogButtons';
import { Modal } from './Modal';
import './dialogs.css';

interface NameModalProps {
  title: string;
  placeholder: string;
  value: string;
  /** Shown below the field; may be empty. */
  error: string;
  okDisabled: boolean;
  onChange: (value: string) => void;
  onOk: () => void;
  onClose: () => void;
}

/** A dialog that asks for a name. The caller holds the text. */
export function NameModal(props: NameModalProps) {
  const { title, placeholder, value, error, okDisabled, onChange, onOk, onClose } = props;
  const field = useRef<HTMLInputElement>(null);
  useEffect(() => {
    if (error) field.current?.focus();
  }, [error]);
  const footer = <DialogButtons ok="确定" onOk={onOk} okDisabled={okDisabled} onCancel={onClose} />;
  return (
    <Modal title={title} width={360} onClose={onClose} footer={footer}>
      <input
        ref={field}
        className="field"
        aria-label={placeholder}
        aria-invalid={error !== ''}
        placeholder={placeholder}
        value={value}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={(event) => {
          if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
          // Otherwise the same key press would also answer a question that `onOk` asks.
          event.preventDefault();
          onOk();
        }}
      />
      <p className="dialog-error" role="alert">
        {error}
      </p>
    </Modal>
  );
}
