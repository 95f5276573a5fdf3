/*
 * Draws one checkbox for each option and reports the whole new selection on every change.
 */
import type { Option } from './options';
import './controls.css';

interface ChecksProps<Value extends string> {
  options: readonly Option<Value>[];
  picked: readonly string[];
  onChange: (picked: Value[]) => void;
}

/** A setting with several values at once. The last one cannot be switched off. */
export function Checks<Value extends string>({ options, picked, onChange }: ChecksProps<Value>) {
  // Stored values that match no option do not count, so they cannot make the last visible tick
  // removable.
  const known = options.filter(({ value }) => picked.includes(value));
  return options.map(({ value, text }) => {
    const isPicked = picked.includes(value);
    // Filtering the options keeps their order and drops unknown values: with options a, b, c and
    // 'c', 'x' picked, ticking a reports a, c.
    const next = options.filter((one) => (one.value === value ? !isPicked : known.includes(one)));
    return (
      <label key={value} className="check">
        <input
          type="checkbox"
          checked={isPicked}
          disabled={isPicked && known.length === 1}
          onChange={() => onChange(next.map((one) => one.value))}
        />
        {text}
      </label>
    );
  });
}
