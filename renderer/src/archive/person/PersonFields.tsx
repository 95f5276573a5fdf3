/*
 * Draws the rows of the person form and reports each edit as a partial form, while the values
 * themselves stay with the parent. The birth time decides what else appears: in 'bazi' mode a note
 * replaces the choice of solar time. The place fields show up when usesPlace says that the form
 * needs them. A refused entry is passed to the row it belongs to, so the complaint stands next to
 * its field.
 */
import type { PersonGroupRow, PersonRow } from '@vondrel/bridge';
import { useApp } from '../../app';
import { hasBirthDate } from '../../birth/personInput';
import { Tabs } from '../../ui/Tabs';
import { FormRow } from '../../ui/FormRow';
import { type ChartOpenChoice, choiceOptions } from '../open/openChoice';
import { CITIES, onlyCityOf, placeOf } from '../places/places';
import { BirthTimePicker } from '../time/BirthTimePicker';
import type { RefusedEntry } from './buildRecord';
import { PAN_KIND_LABELS } from './panKind';
import { hasPlace, type PersonForm, usesPlace } from './personForm';

interface PersonFieldsProps {
  form: PersonForm;
  /**
   * The part is merged into the form. A part without `groupId` keeps the chosen group, whereas a
   * `groupId` of null removes the person from it.
   */
  onChange: (part: Partial<PersonForm>) => void;
  /** Called on Enter in the name. */
  onNameEnter?: (() => void) | undefined;
  /**
   * Empty if the groups could not be loaded; the select then offers just the entry for no group.
   */
  groups: readonly PersonGroupRow[];
  /**
   * Undefined for a new person. It is used for notes about the stored data and does not fill any
   * field here.
   */
  stored?: PersonRow;
  /**
   * Its `entry` picks the row: 'name', 'time' or 'place'. PersonDialog clears it on the next
   * change.
   */
  refused: RefusedEntry | null;
  /** The charts to open; undefined if the dialog opens none. */
  panKind: ChartOpenChoice | undefined;
  onPanKind: (kind: ChartOpenChoice) => void;
}

const GENDERS = [
  { key: 'male', label: '男' },
  { key: 'female', label: '女' },
] as const;
/**
 * The form holds a boolean, so 'on' and 'off' are translated in both directions where the tabs are
 * used.
 */
const SOLAR_TIME = [
  { key: 'off', label: '不使用' },
  { key: 'on', label: '使用' },
] as const;

/**
 * For an edited person the time picker can carry one of two notes. If the stored birth date is
 * complete but the form has no hour, the note says that the chart uses 12:00. If the stored date
 * is incomplete, it says that the date shown is a default, whatever the hour is.
 */
export function PersonFields(props: PersonFieldsProps) {
  const { form, onChange, onNameEnter, groups, stored, refused, panKind, onPanKind } = props;
  const settings = useApp((app) => app.settings);
  // With a navigation list of 'char8', both 'ziwei' and 'both' drop out, so the tabs for the
  // charts cannot offer a system that the user has hidden.
  const offered = choiceOptions(settings);
  return (
    <div className="person-fields">
      <FormRow label="姓名" refusal={refused?.entry === 'name' ? refused : null}>
        <input
          className="field person-name"
          aria-label="姓名"
          placeholder="请输入姓名"
          value={form.name}
          onChange={(event) => onChange({ name: event.target.value })}
          onKeyDown={(event) => {
            // The Enter that confirms a candidate in an input method arrives while composing.
            // Without this check it would save an edited person in the middle of typing the name.
            if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
            event.preventDefault();
            // Absent for a new person, where Enter in the name does nothing.
            onNameEnter?.();
          }}
        />
      </FormRow>
      <FormRow label="性别">
        <Tabs
          label="性别"
          items={GENDERS}
          active={form.gender}
          onPick={(gender) => onChange({ gender })}
        />
      </FormRow>
      <BirthTimePicker
        value={form.time}
        refusal={refused?.entry === 'time' ? refused : null}
        onChange={(time) => onChange({ time })}
        timeActions={
          stored &&
          (form.time.hour === '' || !hasBirthDate(stored)) && (
            <span className="form-note">
              {hasBirthDate(stored)
                ? '档案里没有出生时辰，排盘按 12:00'
                : '档案里出生日期不全，这是默认的日期'}
            </span>
          )
        }
      />
      <FormRow label="真太阳时" refusal={refused?.entry === 'place' ? refused : null}>
        {form.time.mode === 'bazi' ? (
          <span className="form-note">四柱已定时辰，不再换算</span>
        ) : (
          <Tabs
            label="真太阳时"
            items={SOLAR_TIME}
            active={form.solarOn ? 'on' : 'off'}
            onPick={(key) => onChange({ solarOn: key === 'on' })}
          />
        )}
        {usesPlace(form) && <PlaceFields form={form} onChange={onChange} stored={stored} />}
      </FormRow>
      {panKind && (
        <FormRow label="排盘方式">
          <Tabs
            label="排盘方式"
            items={PAN_KIND_LABELS.filter(({ key }) => offered.includes(key))}
            active={panKind}
            onPick={onPanKind}
          />
        </FormRow>
      )}
      <FormRow label="所属分组">
        <select
          className="field"
          aria-label="所属分组"
          value={form.groupId ?? ''}
          onChange={({ target }) =>
            onChange({ groupId: target.value === '' ? null : Number(target.value) })
          }
        >
          <option value="">未分组</option>
          {groups.map(({ id, groupName }) => (
            <option key={id} value={id}>
              {groupName}
            </option>
          ))}
        </select>
      </FormRow>
      {form.time.mode !== 'bazi' && <div className="person-spare" />}
    </div>
  );
}

/**
 * A new province sets the city in the same change, since the old city belongs to the old province.
 * Two separate calls would not do: PersonDialog merges each part into the values of the current
 * render, so the second would undo the first.
 */
function PlaceFields({
  form: { province, citySel },
  onChange,
  stored,
}: Pick<PersonFieldsProps, 'form' | 'onChange' | 'stored'>) {
  // As long as province and city do not name a known place, an edited person with a stored place
  // gets a note about it. The note shows the city, or the longitude if there is no city name.
  const isChosen = placeOf(province, citySel) !== undefined;
  return (
    <>
      <select
        className="field"
        aria-label="省份"
        value={province}
        onChange={({ target }) =>
          onChange({ province: target.value, citySel: onlyCityOf(target.value) })
        }
      >
        <option value="">选择省份</option>
        {[...CITIES.keys()].map((name) => (
          <option key={name}>{name}</option>
        ))}
      </select>
      <select
        className="field"
        aria-label="城市"
        value={citySel}
        disabled={!province}
        onChange={(event) => onChange({ citySel: event.target.value })}
      >
        <option value="">选择城市</option>
        {CITIES.get(province)?.map(({ city }) => (
          <option key={city}>{city}</option>
        ))}
      </select>
      {!isChosen && stored && hasPlace(stored) && (
        <span className="form-note">
          {`未选城市时沿用原出生地：${stored.city || `东经 ${stored.longitude}°`}`}
        </span>
      )}
    </>
  );
}
