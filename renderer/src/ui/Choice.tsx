import type { ReactNode } from 'react';
import { Modal } from './Modal';
import './dialogs.css';

interface ChoiceProps<Given> {
  title: string;
  /** The first one has the focus; what loses something is marked and stands last. */
  choices: readonly { label: string; value: Given; loses?: true }[];
  /** Without a value when the box was only closed. */
  onAnswer: (given?: Given) => void;
  children: ReactNode;
}

/** A question that 确定 and 取消 do not answer. */
export function Choice<Given>({ title, choices, onAnswer, children }: ChoiceProps<Given>) {
  const footer = choices.map(({ label, value, loses }) => (
    <button
      key={label}
      type="button"
      className={loses ? 'btn dialog-delete' : 'btn'}
      onClick={() => onAnswer(value)}
    >
      {label}
    </button>
  ));
  return (
    <Modal title={title} width={420} onClose={() => onAnswer()} footer={footer}>
      <p className="dialog-question selectable">{children}</p>
    </Modal>
  );
}
