import { useActions, useApp } from '../../app';
import { Seg } from '../../settings/controls/Seg';
import { Switch } from '../../settings/controls/Switch';
import { readSetting, type SettingKey, type SettingValue, storedFlag } from '../../settings/table';
import { FormRow } from '../../ui/FormRow';

/** A text for each value, in the order in which they are offered; a switch has none. */
type Values<Value> = [Value] extends [boolean]
  ? { values?: undefined }
  : [Value] extends [string]
    ? { values: readonly (readonly [value: Value, text: string])[] }
    : never;

type RowOf<Key extends SettingKey> = Key extends SettingKey
  ? { key: Key; label: string; note?: string } & Values<SettingValue<Key>>
  : never;

/** A setting that is chosen here and does nothing else. */
export type SettingRow = RowOf<SettingKey>;

interface SettingLineProps {
  row: SettingRow;
  /** After the value was stored. */
  onSet?: (value: string) => void;
}

export function SettingLine({ row, onSet }: SettingLineProps) {
  const { key, label, note, values } = row;
  const value = useApp((app) => readSetting(app.settings, key));
  const { setSettingValue } = useActions();
  const set = (stored: string) => {
    setSettingValue(key, stored);
    onSet?.(stored);
  };
  return (
    <FormRow label={label} note={note}>
      {values ? (
        <Seg
          label={label}
          options={values.map(([stored, text]) => ({ value: stored as string, text }))}
          value={String(value)}
          onPick={set}
        />
      ) : (
        <Switch label={label} isOn={value === true} onChange={(isOn) => set(storedFlag(isOn))} />
      )}
    </FormRow>
  );
}

export const SettingRows = ({ rows }: { rows: readonly SettingRow[] }) =>
  rows.map((row) => <SettingLine key={row.key} row={row} />);
