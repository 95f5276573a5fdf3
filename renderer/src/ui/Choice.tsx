import type { ReactNode } from 'react';
import { Modal } from './Modal';
import './dialogs.css';

interface ChoiceProps<Given> {
  title: string;
  /** The first one gets the focus. One that loses data is marked with `loses` and comes last. */
  choices: readonly { label: string; value: Given; loses?: true }[];
  /** Called without a value if the user closes the box. */
  onAnswer: (given?: Given) => void;
  children: ReactNode;
}

/** A question with its own buttons instead of 确定 and 取消. */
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
