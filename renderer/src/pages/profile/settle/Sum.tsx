import type { ReactNode } from 'react';
import { formatNum } from '../format';
import './coins.css';

interface SumProps {
  caption: ReactNode;
  /** Undefined while it is unknown. */
  coins: number | undefined;
  note: string;
}

/** A number of coins in large type. */
export function Sum({ caption, coins, note }: SumProps) {
  return (
    <div className="coin-sum">
      <p className="hint">{caption}</p>
      <p>
        <b>{coins === undefined ? '--' : formatNum(coins)}</b> Vond币
      </p>
      <span className="hint">{note}</span>
    </div>
  );
}
