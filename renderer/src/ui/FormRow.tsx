import { type ReactNode, useEffect, useRef } from 'react';
import './FormRow.css';

interface FormRowProps {
  label: string;
  /** An explanation, shown after the controls. */
  note?: string;
  /** Set if the input is invalid. Each new object moves the focus to the field. */
  refusal?: object | null;
  children: ReactNode;
}

/**
 * One line of a form: the label, then the controls, which wrap in a narrow window. A form with
 * longer labels sets `--label-width`.
 */
export function FormRow({ label, note, refusal, children }: FormRowProps) {
  const controls = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (!refusal) return;
    const fields = [...(controls.current?.querySelectorAll<HTMLElement>('.field') ?? [])];
    const empty = fields.find((field) => 'value' in field && field.value === '');
    (empty ?? fields[0])?.focus();
  }, [refusal]);
  return (
    <div className="form-row" data-refused={refusal ? '' : undefined}>
      <span className="form-label">{label}</span>
      <div ref={controls} className="form-controls">
        {children}
        {note && <p className="form-note">{note}</p>}
      </div>
    </div>
  );
}
