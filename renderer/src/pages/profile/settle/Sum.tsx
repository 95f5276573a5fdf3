import { formatNum } from '../format';
import './coins.css';

interface SumProps {
  caption: string;
  /** Missing while it is not known. */
  coins: number | undefined;
  note: string;
}

/** A number of coins, large. */
export function Sum({ caption, coins, note }: SumProps) {
  return (
    <div className="coin-sum">
      <span className="hint">{caption}</span>
      <p>
        <b>{coins === undefined ? '--' : formatNum(coins)}</b> Vond币
      </p>
      <span className="hint">{note}</span>
    </div>
  );
}
