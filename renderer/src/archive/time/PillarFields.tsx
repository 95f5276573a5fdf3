/*
 * Lets the user enter four pillars, each as a stem and a branch, and the first year of the cycle
 * in which to look for the date. It keeps no state: each select sends a part of the birth state to
 * `onChange`, and the parent merges it. The stem of a pillar decides which branches its second
 * select offers, so the stem is chosen first.
 */
import { LunarUtil } from '@vondrel/engine';
import type { ReactNode } from 'react';
import { legalZhiOf, STAR_YEAR_OPTIONS } from '../../birth/birthLabels';
import { type BirthTimeState, CYCLE_YEARS, type Pillar, type Pillars } from '../../birth/birthTime';
import { FormRow } from '../../ui/FormRow';
import './PillarFields.css';

interface PillarFieldsProps {
  value: BirthTimeState;
  refusal: object | null | undefined;
  onChange: (part: Partial<BirthTimeState>) => void;
  timeActions?: ReactNode;
}

/**
 * Matched by index with `value.pillars`, so the order must be year, month, day, hour. The titles
 * also serve as React keys and must differ.
 */
const TITLES = ['年柱', '月柱', '日柱', '时柱'];
/**
 * Entry 0 of the table is left out. The choice of no stem is a separate option in the select.
 */
const STEMS = LunarUtil.GAN.slice(1);

export function PillarFields({ value, refusal, onChange, timeActions }: PillarFieldsProps) {
  // `with` copies the array and replaces one entry, so the pillars in `value` stay unchanged and
  // React sees a new array. It returns a plain array type, hence the cast back to `Pillars`. The
  // index comes from mapping the same array, so it is always in range.
  const change = (index: number, pillar: Pillar) =>
    onChange({ pillars: value.pillars.with(index, pillar) as unknown as Pillars });
  return (
    <>
      <FormRow label="四柱" refusal={refusal}>
        {value.pillars.map(({ gan, zhi }, index) => (
          <fieldset key={TITLES[index]} className="pillar">
            <legend>{TITLES[index]}</legend>
            <select
              className="field"
              aria-label={`${TITLES[index]}天干`}
              value={gan}
              // The branch is cleared, because it may not fit the new stem (阴阳).
              onChange={(event) => change(index, { gan: event.target.value, zhi: '' })}
            >
              <option value="">天干</option>
              {STEMS.map((name) => (
                <option key={name}>{name}</option>
              ))}
            </select>
            <select
              className="field"
              aria-label={`${TITLES[index]}地支`}
              value={zhi}
              onChange={(event) => change(index, { gan, zhi: event.target.value })}
            >
              <option value="">地支</option>
              {legalZhiOf(gan).map(({ name }) => (
                <option key={name}>{name}</option>
              ))}
            </select>
          </fieldset>
        ))}
      </FormRow>
      {timeActions && <FormRow label="">{timeActions}</FormRow>}
      <FormRow label="起始年份">
        <select
          className="field"
          aria-label="起始年份"
          value={value.starYear}
          onChange={(event) => onChange({ starYear: Number(event.target.value) })}
        >
          {STAR_YEAR_OPTIONS.map((year) => (
            <option key={year} value={year}>
              {`${year} ~ ${year + CYCLE_YEARS}`}
            </option>
          ))}
        </select>
        <span className="form-note">按 60 年一甲子范围反推公历</span>
      </FormRow>
    </>
  );
}
