/*
 * Offers the shared categories in a native select and reports the chosen name; the caller holds
 * the value. If the dictionary cannot be read, a disabled select still shows the present value, so
 * the form keeps its shape.
 */
import { useCaseCategories } from './categoryDictionary';
import { caseCategoryLabel } from './categoryNames';
import './caseCategories.css';

interface CaseCategorySelectProps {
  /** The name; empty for 未分类. */
  value: string;
  onChange: (name: string) => void;
  /** Offers 未分类. */
  allowEmpty?: boolean;
  showCounts?: boolean;
  disabled?: boolean;
  /** Needed if the field is not inside a `label`. */
  label?: string;
}

/** Selects one of the categories that six-line and qimen cases share. */
export function CaseCategorySelect(props: CaseCategorySelectProps) {
  const { value, onChange, allowEmpty = true, showCounts = false, disabled, label } = props;
  const { rows, counts, error } = useCaseCategories();
  // Also used for the empty name, whose count is stored under the empty key.
  const optionOf = (name: string) => (
    <option key={name} value={name}>
      {caseCategoryLabel(name)}
      {showCounts && `（${counts[name] ?? 0}）`}
    </option>
  );
  if (error) {
    return (
      <select className="field category-select" aria-label={label} title={error} disabled>
        <option>{`${caseCategoryLabel(value)}（分类功能不可用）`}</option>
      </select>
    );
  }
  // A select needs an option for its present value, or the browser would display a different one.
  // So an empty value that may not be chosen gets a disabled prompt, and a name without a row gets
  // an option of its own, marked as unknown only once rows are there.
  return (
    <select
      className="field category-select"
      aria-label={label}
      title={`案例分类（六爻与奇门共用一套${allowEmpty ? '；选「未分类」= 暂不归类，日后可在档案库批量归类' : ''}）`}
      disabled={disabled}
      value={value}
      onChange={(event) => onChange(event.target.value)}
    >
      {allowEmpty && optionOf('')}
      {!allowEmpty && value === '' && (
        <option value="" disabled>
          请选择分类
        </option>
      )}
      {rows.map(({ name }) => optionOf(name))}
      {value !== '' && rows.every(({ name }) => name !== value) && (
        <option value={value}>{rows.length > 0 ? `${value}（不在分类字典）` : value}</option>
      )}
    </select>
  );
}
