/*
 * Renders a labelled drop-down that keeps no state of its own: the caller passes the current
 * `value` and must pass back what `onChange` reports.
 */
import './SelectField.css';

interface SelectFieldProps<Name extends string> {
  label: string;
  value: Name | '';
  /**
   * Each name is the text, the value and the key of its option, so no name may occur twice.
   */
  names: readonly Name[];
  /** Label of the empty option. Without it, a name is always chosen. */
  empty?: string;
  onChange: (name: Name) => void;
}

export function SelectField<Name extends string>(props: SelectFieldProps<Name>) {
  const { label, value, names, empty, onChange } = props;
  return (
    <label className="select-field">
      {label}
      <select
        className="field"
        value={value}
        onChange={(event) => onChange(event.target.value as Name)}
      >
        {empty !== undefined && <option value="">{empty}</option>}
        {names.map((name) => (
          <option key={name}>{name}</option>
        ))}
      </select>
    </label>
  );
}
