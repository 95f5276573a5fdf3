import type { CSSProperties, RefCallback } from 'react';
import type { ChartStar, Hua } from '../../types';
import { HUA_COLOR } from '../hua';

export type ChipRef = RefCallback<HTMLElement>;

export interface StarChipProps {
  star: ChartStar;
  onChipRef?: ChipRef;
  /** A flying transformation that hits this star. */
  fgHua?: Hua;
  /** The name stands in the second row. */
  wrapped?: boolean;
  /** It stands there at least in narrow palaces. */
  early?: boolean;
}

function rankClass(star: ChartStar): string {
  if (star.level === 1) return 'mp-star-1';
  if (star.level === 2) return 'mp-star-2';
  return star.type === 'xiong' ? 'mp-star-xiong' : 'mp-star-rest';
}

/**
 * A star's name. `data-star` holds it too, because the page may show it in traditional characters.
 */
export function StarChip({ star, onChipRef, fgHua, wrapped, early }: StarChipProps) {
  const classes = ['mp-star', rankClass(star)];
  if (fgHua) classes.push('mp-star-hit');
  if (wrapped) classes.push('mp-star-wrapped');
  if (early) classes.push('mp-star-early');
  return (
    <span
      ref={onChipRef}
      className={classes.join(' ')}
      style={fgHua && ({ '--hua': HUA_COLOR[fgHua] } as CSSProperties)}
      data-star={star.name}
    >
      {star.name}
    </span>
  );
}

/** Star label of the 三合 board, with the star's brightness under it. */
export function SanheStarChip(props: StarChipProps) {
  const { status } = props.star;
  return (
    <span className="mp-star-column" data-early={props.early || undefined}>
      <StarChip {...props} />
      {status && <span className="mp-star-status">{status}</span>}
    </span>
  );
}
