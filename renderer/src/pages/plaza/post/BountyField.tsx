/*
 * Edits the bounty of a new topic with a select whose last entry, 自定义, reveals a number field. It
 * keeps no state: each change goes to onChange as the part of the form that differs.
 */
import { coinsText } from '../../../community/model/texts';
import { FEE_OPTIONS, type PostForm } from './draft';

interface BountyFieldProps {
  form: Pick<PostForm, 'fee' | 'isCustomFee' | 'customFee'>;
  onChange: (part: Partial<PostForm>) => void;
}

const CUSTOM = 'custom';

/** Chooses one of the usual bounties, or a custom amount. */
export function BountyField({ form, onChange }: BountyFieldProps) {
  const { fee, isCustomFee, customFee } = form;
  // Picking 自定义 leaves fee as it was, and picking a listed amount leaves customFee, so switching
  // back and forth loses neither. The minimum of 100 doesn't filter what is typed: 99 still
  // reaches onChange as text.
  return (
    <>
      <select
        className="field"
        aria-label="悬赏（Vond币）"
        value={isCustomFee ? CUSTOM : fee}
        onChange={({ target: { value } }) =>
          onChange(
            value === CUSTOM ? { isCustomFee: true } : { isCustomFee: false, fee: Number(value) },
          )
        }
      >
        {FEE_OPTIONS.map((coins) => (
          <option key={coins} value={coins}>
            {coinsText(coins)}
          </option>
        ))}
        <option value={CUSTOM}>自定义</option>
      </select>
      {isCustomFee && (
        <input
          className="field post-fee"
          type="number"
          min={100}
          aria-label="自定义悬赏"
          placeholder="≥100"
          value={customFee}
          autoFocus
          onChange={({ target }) => onChange({ customFee: target.value })}
        />
      )}
    </>
  );
}
