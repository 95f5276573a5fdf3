/*
 * Edits a birth time in one of three modes: solar date, lunar date or four pillars. The whole
 * state lives with the parent. Every edit here builds a new `BirthTimeState` from `value` and
 * hands it to `onChange`, and the next render shows the result. A change of mode goes through
 * `withMode`, while the fields send only their changed parts, which are merged in one place. The
 * date fields also keep the day within the length of the chosen month.
 */
import type { ReactNode } from 'react';
import { Tabs } from '../../ui/Tabs';
import {
  HOUR_OPTIONS,
  lunarDayLabel,
  lunarMonthLabel,
  MINUTE_OPTIONS,
  MODE_LABEL,
  shichenOf,
  yearOptionsOf,
} from '../../birth/birthLabels';
import {
  type BirthMode,
  type BirthTimeState,
  lunarDayCount,
  lunarMonthsOf,
  solarDayCount,
  withMode,
} from '../../birth/birthTime';
import { FormRow } from '../../ui/FormRow';
import { PillarFields } from './PillarFields';
import { WheelField } from './WheelField';

interface BirthTimePickerProps {
  value: BirthTimeState;
  /** Gets the complete new state. */
  onChange: (state: BirthTimeState) => void;
  label?: string;
  /** Set if the time is invalid; see `FormRow`. */
  refusal?: object | null;
  /** Further controls, shown beside the time. */
  timeActions?: ReactNode;
}

/**
 * `as const` keeps the keys as literal types, so the items fit `Tabs<BirthMode>`. The order here
 * is the order of the tabs.
 */
const MODES = (['solar', 'lunar', 'bazi'] as const).map((key) => ({ key, label: MODE_LABEL[key] }));

/**
 * Each mode other than `lunar` is counted as solar. Pillars never get here, because `DateFields`
 * is the only caller and is not rendered in `bazi` mode. Year and month are strings in the state
 * and are converted, whereas `lunarMonth` is already a number.
 */
const dayCountOf = ({ mode, year, month, lunarMonth }: BirthTimeState) =>
  mode === 'lunar'
    ? lunarDayCount(Number(year), lunarMonth)
    : solarDayCount(Number(year), Number(month));

/** A field for a time, given as a solar date, a lunar date or four pillars. */
export function BirthTimePicker({
  value,
  onChange,
  label = '出生时间',
  refusal,
  timeActions,
}: BirthTimePickerProps) {
  // Merges into the `value` of this render. Two calls in a row would both start from the same
  // state and the second would undo the first, so fields that belong together must come in one
  // part.
  const change = (part: Partial<BirthTimeState>) => onChange({ ...value, ...part });
  return (
    <>
      <FormRow label={label}>
        <Tabs<BirthMode>
          label={label}
          items={MODES}
          active={value.mode}
          onPick={(mode) => mode !== value.mode && onChange(withMode(value, mode))}
        />
      </FormRow>
      {value.mode === 'bazi' ? (
        <PillarFields value={value} refusal={refusal} onChange={change} timeActions={timeActions} />
      ) : (
        <FormRow label={`${MODE_LABEL[value.mode]}日期`} refusal={refusal}>
          <DateFields value={value} onChange={(date) => change({ ...date, today: undefined })} />
          <WheelField
            name="时"
            value={value.hour}
            options={HOUR_OPTIONS}
            suffix="时"
            labelOf={(hour) =>
              value.mode === 'lunar' && hour ? `${hour} ${shichenOf(hour)}` : hour || '？'
            }
            width={85}
            onChange={(hour) => change({ hour })}
          />
          <WheelField
            name="分"
            value={value.minute}
            options={MINUTE_OPTIONS}
            suffix="分"
            width={85}
            onChange={(minute) => change({ minute })}
          />
          {timeActions}
        </FormRow>
      )}
    </>
  );
}

interface DateFieldsProps {
  value: BirthTimeState;
  onChange: (part: Partial<BirthTimeState>) => void;
}

/**
 * The date half of the row. A lunar month sets two fields at once: option '-5' gives `lunarMonth`
 * -5 and `month` '5', without the sign. The picker adds `today: undefined` to each change made
 * here, but not to changes of the hour or minute.
 */
function DateFields({ value, onChange }: DateFieldsProps) {
  const isLunar = value.mode === 'lunar';
  const dayCount = dayCountOf(value);
  /** If the new month is shorter, the day becomes its last one. */
  const changeMonth = (part: Partial<BirthTimeState>) => {
    // Counted for the state as it will be, not as it is. With day '31' and a new month of 30 days,
    // the part also gets day '30'; day '12' is left alone. An empty day counts as 0 and stays
    // empty.
    const lastDay = dayCountOf({ ...value, ...part });
    onChange(Number(value.day) > lastDay ? { ...part, day: String(lastDay) } : part);
  };
  return (
    <>
      <WheelField
        name="年"
        value={value.year}
        options={yearOptionsOf(value.year)}
        suffix="年"
        width={100}
        onChange={(year) => changeMonth({ year })}
      />
      {isLunar ? (
        <WheelField
          name="月"
          value={String(value.lunarMonth)}
          options={lunarMonthsOf(Number(value.year)).map(String)}
          labelOf={(month) => lunarMonthLabel(Number(month))}
          allowNegative
          width={110}
          onChange={(month) =>
            changeMonth({ lunarMonth: Number(month), month: month.replace('-', '') })
          }
        />
      ) : (
        <WheelField
          name="月"
          value={value.month}
          options={numbersTo(12)}
          suffix="月"
          width={90}
          onChange={(month) => changeMonth({ month })}
        />
      )}
      <WheelField
        name="日"
        value={value.day}
        options={numbersTo(dayCount)}
        suffix={isLunar ? '' : '日'}
        labelOf={isLunar ? (day) => lunarDayLabel(Number(day)) : undefined}
        width={90}
        onChange={(day) => onChange({ day })}
      />
    </>
  );
}

/**
 * Gives '1' up to `last`, as strings, because `WheelField` compares its value with the options as
 * strings. `numbersTo(3)` is '1', '2', '3'.
 */
const numbersTo = (last: number) => Array.from({ length: last }, (_, step) => String(step + 1));
