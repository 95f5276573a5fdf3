/**
 * Draws a setting as a checkbox with the switch role; the caller holds the state and receives the
 * new boolean.
 */
interface SwitchProps {
  label: string;
  isOn: boolean;
  onChange: (isOn: boolean) => void;
}

/** A setting that is on or off. */
export function Switch({ label, isOn, onChange }: SwitchProps) {
  return (
    <input
      type="checkbox"
      className="switch"
      role="switch"
      aria-label={label}
      checked={isOn}
      onChange={(event) => onChange(event.target.checked)}
    />
  );
}
