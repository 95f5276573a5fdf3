/*
 * Holds the inputs for lines cast elsewhere and for casting by numbers. Both are controlled by the
 * draft and send back only the part that changed; checking whether the input is complete or valid
 * is left to the code that uses the draft.
 */
import { YAO_LABEL } from '@vondrel/liuyao';
import { typedDigits } from '../../../lib/typedDigits';
import type { CastingDraft } from './draft';
import { YAO_OPTIONS } from './methods';

interface MethodInputProps {
  draft: CastingDraft;
  onChange: (part: Partial<CastingDraft>) => void;
}

/** 手动排盘: the values of lines that were cast elsewhere. */
export function ManualLines({ draft: { manual }, onChange }: MethodInputProps) {
  // The labels are reversed only after each has taken its index, so `manual[0]` is 初爻 although it
  // is shown last. A 0 means not chosen yet. `with` returns a copy, so the array in the draft
  // isn't changed in place.
  return (
    <>
      <h3>手动排盘（自上而下：上爻 → 初爻）</h3>
      <div className="ly-manual">
        {YAO_LABEL.map((name, index) => (
          <label key={name}>
            {name}
            <select
              className="field"
              value={manual[index]}
              onChange={({ target }) =>
                onChange({ manual: manual.with(index, Number(target.value)) })
              }
            >
              <option value={0}>请选择</option>
              {YAO_OPTIONS.map(({ value, label }) => (
                <option key={value} value={value}>
                  {label}
                </option>
              ))}
            </select>
          </label>
        )).toReversed()}
      </div>
      <p className="hint">按实际摇卦结果把六爻都选上（自上而下：上爻 → 初爻），选满才能排盘。</p>
    </>
  );
}

/** 单数起卦 and 双数起卦 */
export function Numbers({ draft, onChange }: MethodInputProps) {
  const { method, numbers, addHour } = draft;
  const isPair = method === 'NUMBER_2';
  // A plain function and not a component: one defined here would be new on each render, and the
  // input would lose focus after every key.
  const field = (index: 0 | 1, placeholder: string) => (
    <input
      className="field"
      inputMode="numeric"
      autoComplete="off"
      aria-label={placeholder}
      placeholder={placeholder}
      value={numbers[index]}
      onChange={({ target }) => {
        const digits = typedDigits(target);
        // The other number is carried over: typing 12 over the first of 11 and 4 gives 12 and 4.
        // The second one also survives while only one field is shown.
        onChange({ numbers: index === 0 ? [digits, numbers[1]] : [numbers[0], digits] });
      }}
    />
  );
  return (
    <>
      <h3>{isPair ? '报两个数字（双数起卦）' : '报一个数字（单数起卦）'}</h3>
      <div className="ly-numbers">
        {isPair ? (
          <>
            {field(0, '上卦数字')}
            {field(1, '下卦数字')}
            <label>
              <input
                type="checkbox"
                checked={addHour}
                onChange={({ target }) => onChange({ addHour: target.checked })}
              />
              动爻加时辰
            </label>
          </>
        ) : (
          field(0, '请输入起卦数字（如 123456）')
        )}
      </div>
      <p className="hint">先天八卦数：乾1 兑2 离3 震4 巽5 坎6 艮7 坤8。</p>
    </>
  );
}
