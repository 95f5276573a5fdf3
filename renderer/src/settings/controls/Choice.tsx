import '../../ui/Tabs.css';
import type { Option } from './options';

interface ChoiceProps<Value extends string> {
  label: string;
  options: readonly Option<Value>[];
  /** None of the options where what is stored is none. */
  value: string;
  onPick: (value: Value) => void;
}

/** A setting with a few values, all of them in sight. */
export function Choice<Value extends string>(props: ChoiceProps<Value>) {
  const { label, options, value, onPick } = props;
  return (
    <div className="tabs" role="radiogroup" aria-label={label}>
      {options.map((option) => (
        <button
          key={option.value}
          type="button"
          role="radio"
          className="tabs-tab"
          aria-checked={option.value === value}
          onClick={() => onPick(option.value)}
        >
          {option.text}
        </button>
      ))}
    </div>
  );
}
