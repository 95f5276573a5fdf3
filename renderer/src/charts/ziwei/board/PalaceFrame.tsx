/*
 * Wraps one PalaceCell in a focusable grid cell that handles selection, hovering and keys for the
 * whole palace. The number of main stars decides the crowding classes and the row lengths that go
 * to the stylesheet as custom properties. Clicks and jumps go up to the board, which owns the
 * selection; the frame holds no state.
 */
import {
  type CSSProperties,
  type KeyboardEvent,
  memo,
  type MouseEvent,
  type PointerEvent,
} from 'react';
import type { LayerJump } from '../types';
import type { PalaceJumps } from './layerJumps';
import type { NavActions } from './palace/NavSpan';
import { PalaceCell, type PalaceCellProps } from './palace/PalaceCell';
import { shortRowOf, STARS_IN_ROW } from './palace/starRows';
import { sameProps } from './sameProps';

interface PalaceFrameProps extends Omit<PalaceCellProps, 'nav'> {
  selected: boolean;
  jumps: PalaceJumps;
  studyOn: boolean;
  onJump: (jump: LayerJump) => void;
  onSelect: (event: MouseEvent, dizhi: string) => void;
  onHoverMove: (event: PointerEvent, dizhi: string) => void;
  onHoverLeave: () => void;
}

/** A palace on the board. It is drawn again only when something of its own changed. */
export const PalaceFrame = memo(function PalaceFrame(props: PalaceFrameProps) {
  // Whatever is not taken out here goes on to PalaceCell, so a new prop for the frame alone
  // belongs in this list.
  const { selected, jumps, studyOn, onJump, onSelect, onHoverMove, onHoverLeave, ...cell } = props;
  const { p, feixing, isSanhe } = cell;
  const classes = ['mp-palace', isSanhe ? 'mp-sanhe' : feixing ? 'mp-feixing' : 'mp-sihua'];
  const count = p.mainStars.length;
  // The first match wins: 11 stars are full, 8 to 10 are crowded, and 7 or fewer get neither
  // class.
  if (count > 10) classes.push('mp-full');
  else if (count >= 8) classes.push('mp-crowded');
  if (count > STARS_IN_ROW) classes.push('mp-two-rows');
  // In the other layers of 三合, the flowing stars take the room for a second row.
  const shortRow = shortRowOf(count);
  if (count > shortRow && (!isSanhe || cell.layer === 'benming')) classes.push('mp-early');
  if (p.ming) classes.push('mp-palace-ming');
  if (selected) classes.push('mp-palace-selected');
  const title = `${p.name}（${p.ganzhi}）`;
  return (
    <div
      className={classes.join(' ')}
      style={
        {
          gridColumn: p.gridCol,
          gridRow: p.gridRow,
          '--row': Math.min(count, STARS_IN_ROW),
          '--short-row': shortRow,
        } as CSSProperties
      }
      title={studyOn ? undefined : title}
      data-dizhi={p.dizhi}
      // Not a button, because screen readers would not read the stars inside it.
      role="group"
      aria-label={title}
      aria-current={selected || undefined}
      tabIndex={0}
      onClick={(event) => onSelect(event, p.dizhi)}
      onKeyDown={pressLikeButton}
      onPointerMove={studyOn ? (event) => onHoverMove(event, p.dizhi) : undefined}
      onPointerLeave={studyOn ? onHoverLeave : undefined}
    >
      <PalaceCell {...cell} nav={actionsOf(jumps, onJump)} />
    </div>
  );
}, sameProps);

/**
 * Binds each spot's jump to the shared handler. Without jumps the result is an empty object.
 */
function actionsOf(jumps: PalaceJumps, onJump: (jump: LayerJump) => void): NavActions {
  return Object.fromEntries(
    Object.entries(jumps).map(([spot, jump]) => [spot, () => onJump(jump)]),
  );
}

function pressLikeButton(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== 'Enter' && event.key !== ' ') return;
  // Keeps the space key from scrolling the page. The click below then runs the same onClick as the
  // mouse, and its click count never exceeds 1, so the board's check for double clicks lets it
  // through.
  event.preventDefault();
  event.currentTarget.click();
}
