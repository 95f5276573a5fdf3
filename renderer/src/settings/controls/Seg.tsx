import type { KeyboardEvent } from 'react';
import '../../ui/Tabs.css';
import type { Option } from './options';

interface SegProps<Value extends string> {
  label: string;
  options: readonly Option<Value>[];
  /** The stored value; may be none of the options. */
  value: string;
  onPick: (value: Value) => void;
}

const STEPS: Partial<Record<string, number>> = {
  ArrowRight: 1,
  ArrowDown: 1,
  ArrowLeft: -1,
  ArrowUp: -1,
};

/** The arrow keys only move the focus, because a value takes effect as soon as it is chosen. */
function moveFocus(event: KeyboardEvent<HTMLElement>): void {
  const step = STEPS[event.key];
  if (step === undefined) return;
  event.preventDefault();
  const buttons = [...event.currentTarget.children] as HTMLElement[];
  const next = buttons.indexOf(event.target as HTMLElement) + step;
  buttons.at(next % buttons.length)?.focus();
}

/** A setting with a few values, which are all visible. */
export function Seg<Value extends string>(props: SegProps<Value>) {
  const { label, options, value, onPick } = props;
  // The Tab key stops once in a row, at the current value.
  const stop = options.find((option) => option.value === value) ?? options[0];
  return (
    <div className="tabs" role="radiogroup" aria-label={label} onKeyDown={moveFocus}>
      {options.map((option) => (
        <button
          key={option.value}
          type="button"
          role="radio"
          className="tabs-tab"
          aria-checked={option.value === value}
          tabIndex={option === stop ? 0 : -1}
          onClick={() => onPick(option.value)}
        >
          {option.text}
        </button>
      ))}
    </div>
  );
}
