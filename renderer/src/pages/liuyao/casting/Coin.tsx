/*
 * Draws a coin as two SVG sides over a shared metal shape. Both sides are in the page at all
 * times, and data attributes tell the stylesheet which one is up and whether the coin spins.
 */
import './coin.css';

/** 字 */
function Face() {
  return (
    <svg viewBox="0 0 64 64" aria-hidden="true">
      <Metal />
      <g className="coin-letters">
        <text x="32" y="18">
          开
        </text>
        <text x="32" y="55">
          元
        </text>
        <text x="50.5" y="36.5">
          通
        </text>
        <text x="13.5" y="36.5">
          宝
        </text>
      </g>
    </svg>
  );
}

/** 背, the side without characters. */
function Back() {
  return (
    <svg viewBox="0 0 64 64" aria-hidden="true">
      <Metal />
      <path className="coin-moon" d="M25 11.5a8.5 8.5 0 0 0 14 0" />
    </svg>
  );
}

/**
 * The even-odd rule makes the inner square a real hole, through which the background shows.
 */
function Metal() {
  return (
    <>
      <path
        className="coin-metal"
        fillRule="evenodd"
        d="M32 2a30 30 0 1 0 0 60 30 30 0 0 0 0-60Zm-8 22h16v16H24Z"
      />
      <circle className="coin-rim" cx="32" cy="32" r="27" />
      <path className="coin-rim" d="M21.5 21.5h21v21h-21z" />
    </>
  );
}

interface CoinProps {
  isBack: boolean;
  isSpinning: boolean;
}

export function Coin({ isBack, isSpinning }: CoinProps) {
  // False becomes undefined because React would write `data-back="false"`, which a selector for
  // the mere attribute still matches.
  return (
    <span className="coin" data-spinning={isSpinning || undefined} data-back={isBack || undefined}>
      <Face />
      <Back />
    </span>
  );
}
