/*
 * Shows the coins as one button and the six lines cast so far. It keeps no state: the parent owns
 * the tosses and the spinning, and a press only reports back. The lines are paired with their
 * tosses from the bottom up and reversed afterwards, so the first toss ends up at the foot of the
 * list.
 */
import { isYinOf, YAO_LABEL } from '@vondrel/liuyao';
import { YaoGraphic } from '../../../charts/liuyao/YaoLabel';
import { Coin } from './Coin';
import type { Toss } from './draft';
import { MOVING_MARK, YAO_VALUE_DESC } from './methods';

interface CoinTossProps {
  tosses: readonly Toss[];
  isSpinning: boolean;
  /** Starts spinning the coins, or stops them and adds a line. */
  onPress: () => void;
}

const COINS = [0, 1, 2];

/** 在线起卦: three coins, thrown once for each line from 初爻 up. */
export function CoinToss({ tosses, isSpinning, onPress }: CoinTossProps) {
  const isDone = tosses.length === 6;
  // The coins show the latest toss. Before the first one the array is empty and all three lie with
  // the characters up.
  const shown = tosses.at(-1)?.coins ?? [];
  return (
    <>
      <h3>{isDone ? '摇卦结束' : `点击铜钱开始第 ${tosses.length + 1} 次摇卦`}</h3>
      <div className="ly-toss">
        <button
          type="button"
          className="ly-coins"
          aria-disabled={isDone}
          onClick={() => {
            // `aria-disabled` leaves the button focusable but also clickable, so a seventh toss
            // has to be stopped here.
            if (!isDone) onPress();
          }}
        >
          <span>
            {COINS.map((coin) => (
              <Coin key={coin} isBack={shown[coin] ?? false} isSpinning={isSpinning} />
            ))}
          </span>
          <b>{isDone ? '六爻已摇满' : isSpinning ? '再次点击铜钱求得一爻' : '点击铜钱开始旋转'}</b>
        </button>
        <ol className="ly-cast" reversed>
          {YAO_LABEL.map((name, index) => (
            <CastLine key={name} name={name} toss={tosses[index]} />
          )).toReversed()}
        </ol>
      </div>
      <p className="hint">
        请集中精力，默想所占之事；点击铜钱开始旋转，再次点击可求得一爻，反复六次。
      </p>
    </>
  );
}

/**
 * A line not yet cast is a dash. With 2 backs the last column reads 2背1字, as there are three
 * coins.
 */
function CastLine({ name, toss }: { name: string; toss: Toss | undefined }) {
  return (
    <li>
      <span>{name}</span>
      {toss ? (
        <>
          <YaoGraphic yin={isYinOf(toss.value)} />
          <span className="ly-moving">{MOVING_MARK[toss.value]}</span>
          <span>{YAO_VALUE_DESC[toss.value]}</span>
          <span>{`${toss.backs}背${3 - toss.backs}字`}</span>
        </>
      ) : (
        <span>—</span>
      )}
    </li>
  );
}
