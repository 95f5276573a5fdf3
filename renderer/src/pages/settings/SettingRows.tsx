import { useActions, useApp } from '../../app';
import { Seg } from '../../settings/controls/Seg';
import { Switch } from '../../settings/controls/Switch';
import {
  readSetting,
  type SettingKey,
  type SettingValue,
  storedFlag,
  valuesOfSetting,
} from '../../settings/table';
import { FormRow } from '../../ui/FormRow';

/** The label of each value. A switch needs none. */
type Texts<Value> = [Value] extends [boolean]
  ? { texts?: undefined }
  : [Value] extends [string]
    ? { texts: Readonly<Record<Value, string>> }
    : never;

/** Settings that need only a choice or a switch, without any code of their own. */
export type Rows = {
  readonly [Key in SettingKey]?: { label: string; note?: string } & Texts<SettingValue<Key>>;
};

/** Checks at compile time that each of these settings has a row in one of the groups. */
export type Complete<Groups, Key> = [Key] extends [RowKey<Groups>]
  ? Groups
  : { without: Exclude<Key, RowKey<Groups>> };
type RowKey<Groups> = { [Group in keyof Groups]: keyof Groups[Group] }[keyof Groups];

interface SettingRowsProps {
  rows: Rows;
  /** Called after a value was stored. */
  onSet?: (value: string) => void;
}

export const SettingRows = ({ rows, onSet }: SettingRowsProps) =>
  (Object.keys(rows) as SettingKey[]).map((key) => (
    <SettingRow key={key} setting={key} row={rows[key]!} onSet={onSet} />
  ));

interface SettingRowProps extends Pick<SettingRowsProps, 'onSet'> {
  setting: SettingKey;
  row: { label: string; note?: string; texts?: Readonly<Record<string, string>> };
}

function SettingRow({ setting, row, onSet }: SettingRowProps) {
  const { label, note, texts } = row;
  const value = useApp((app) => readSetting(app.settings, setting));
  const { setSettingValue } = useActions();
  const set = (stored: string) => {
    setSettingValue(setting, stored);
    onSet?.(stored);
  };
  return (
    <FormRow label={label} note={note}>
      {texts ? (
        <Seg
          label={label}
          options={valuesOfSetting(setting).map((one) => ({ value: one, text: texts[one] ?? one }))}
          value={String(value)}
          onPick={set}
        />
      ) : (
        <Switch label={label} isOn={value === true} onChange={(isOn) => set(storedFlag(isOn))} />
      )}
    </FormRow>
  );
}
