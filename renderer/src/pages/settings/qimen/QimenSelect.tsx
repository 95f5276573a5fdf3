/*
 * Renders a labelled select for one of four qimen settings and stores the picked option's value
 * under the key given in `setting`.
 */
import { useActions, useApp } from '../../../app';
import type { Option } from '../../../settings/controls/options';
import { readSetting } from '../../../settings/table';
import { FormRow } from '../../../ui/FormRow';

interface QimenSelectProps {
  label: string;
  setting: 'qimen.defaultMode' | 'qimen.defaultDish' | 'qimen.juMethod' | 'qimen.anGanMethod';
  options: readonly Option[];
  note?: string;
}

/**
 * A rule with many values. It shows the rule in effect, even if the stored value has an older form.
 */
export function QimenSelect({ label, setting, options, note }: QimenSelectProps) {
  const rule = useApp((app) => readSetting(app.settings, setting));
  const { setSettingValue } = useActions();
  // Runs the option's value through `readSetting` as if it were stored, then compares the two
  // results. An older stored form and the present one thus meet at the same rule, where comparing
  // raw texts would miss. The options must cover each rule that can be in effect, or the select
  // gets no value.
  const isRule = ({ value }: Option) => readSetting({ [setting]: value }, setting) === rule;
  return (
    <FormRow label={label} note={note}>
      <select
        className="field"
        aria-label={label}
        value={options.find(isRule)?.value}
        onChange={(event) => setSettingValue(setting, event.target.value)}
      >
        {options.map(({ value, text }) => (
          <option key={value} value={value}>
            {text}
          </option>
        ))}
      </select>
    </FormRow>
  );
}
