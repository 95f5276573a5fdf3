interface AmountRowProps {
  placeholder: string;
  /** Coins; an empty field stands for 0. */
  amount: number;
  onChange: (amount: number) => void;
  onAll: () => void;
}

export function AmountRow({ placeholder, amount, onChange, onAll }: AmountRowProps) {
  return (
    <div className="settle-entry">
      <input
        className="field"
        type="number"
        min={0}
        aria-label={placeholder}
        placeholder={placeholder}
        value={amount || ''}
        onChange={(event) => onChange(Number(event.target.value) || 0)}
      />
      <span>Vond币</span>
      <button type="button" className="btn" onClick={onAll}>
        全部
      </button>
    </div>
  );
}
