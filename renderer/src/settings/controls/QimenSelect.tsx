import { type Option, pickOptValue } from './options';

interface QimenSelectProps {
  label: string;
  options: readonly Option[];
  /** As it is stored. */
  raw: string | undefined;
  def: string;
  onChange: (value: string) => void;
}

/** A setting with many values. What is stored may be spelt in capitals, or be none of them. */
export function QimenSelect(props: QimenSelectProps) {
  const { label, options, raw, def, onChange } = props;
  const usual = options.some(({ value }) => value === def) ? def : (options[0]?.value ?? '');
  return (
    <select
      className="field"
      aria-label={label}
      value={pickOptValue(options, raw, usual)}
      onChange={(event) => onChange(event.target.value)}
    >
      {options.map(({ value, text }) => (
        <option key={value} value={value}>
          {text}
        </option>
      ))}
    </select>
  );
}
