import {
  Fragment,
  type KeyboardEvent,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from 'react';
import { focusedControl, returnFocus } from '../lib/keepFocus';
import { useOwnClicks } from './useOwnClicks';
import './Menu.css';

export interface MenuItem {
  label: string;
  /** Title of a group, set on its first item. */
  group?: string;
  /** Explanation below the label. */
  hint?: string;
  onPick: () => void;
  /**
   * Marks the current one of several options, which gets the focus when the menu opens. Undefined
   * for other items.
   */
  checked?: boolean;
  /** Short texts at the right end. */
  tags?: ReactNode;
  disabled?: boolean;
  /** Draws a line above the item. */
  apart?: boolean;
}

interface MenuProps {
  /** Position of the pointer. */
  x: number;
  y: number;
  /** Aligns the right edge with `x`, for a button at the right end of a bar. */
  endsAtX?: boolean;
  label: string;
  items: readonly MenuItem[];
  /** Called after a pick, Escape, Tab, or a press beside the menu. */
  onClose: () => void;
  head?: ReactNode;
  foot?: ReactNode;
}

const EDGE = 8;

/**
 * Places the menu below the pointer, or above it if there is no room, and always inside the window.
 */
function place(menu: HTMLElement, x: number, y: number, endsAtX: boolean): void {
  const { offsetWidth: width, offsetHeight: height } = menu;
  const lowest = window.innerHeight - EDGE - height;
  const top = y <= lowest ? y : Math.min(y - height, lowest);
  const left = Math.min(endsAtX ? x - width : x, window.innerWidth - EDGE - width);
  menu.style.top = `${Math.max(EDGE, top)}px`;
  menu.style.left = `${Math.max(EDGE, left)}px`;
}

/** A context menu. Arrow keys, Home and End move the focus, Enter picks. */
export function Menu(props: MenuProps) {
  const { x, y, endsAtX = false, label, items, onClose, head, foot } = props;
  const mask = useRef<HTMLDivElement>(null);
  const menu = useRef<HTMLDivElement>(null);
  const close = useEffectEvent(onClose);
  const ownClicks = useOwnClicks();

  // A popover is above all dialogs, and no scrolling parent clips it.
  useLayoutEffect(() => {
    const opener = focusedControl();
    mask.current?.showPopover();
    const first = (selector: string) => menu.current?.querySelector<HTMLElement>(selector);
    (first('[aria-checked=true]') ?? first('button:enabled') ?? menu.current)?.focus();
    return () => returnFocus(opener);
  }, []);

  useLayoutEffect(() => {
    if (menu.current) place(menu.current, x, y, endsAtX);
  }, [x, y, endsAtX]);

  useEffect(() => {
    const end = new AbortController();
    for (const name of ['blur', 'resize'])
      window.addEventListener(name, () => close(), { signal: end.signal });
    return () => end.abort();
  }, []);

  const onKeyDown = (event: KeyboardEvent) => {
    event.stopPropagation();
    const buttons = [...(menu.current?.querySelectorAll<HTMLElement>('button:enabled') ?? [])];
    const index = buttons.indexOf(document.activeElement as HTMLElement);
    const steps: Record<string, number> = {
      ArrowDown: index + 1,
      ArrowUp: index < 0 ? -1 : index - 1,
      Home: 0,
      End: -1,
    };
    const step = steps[event.key];
    if (step !== undefined) buttons.at(step % buttons.length)?.focus();
    else if (event.key === 'Escape' || event.key === 'Tab') onClose();
    else return;
    event.preventDefault();
  };

  return (
    <div
      {...ownClicks}
      ref={mask}
      className="menu-mask"
      popover="manual"
      onMouseDown={(event) => {
        // Keeps the focus on the current item.
        event.preventDefault();
        if (event.target === mask.current) onClose();
      }}
      // Otherwise the click would also reach the row or card that the menu belongs to.
      onClick={(event) => event.stopPropagation()}
      onKeyDown={onKeyDown}
    >
      <div ref={menu} className="pop menu" role="menu" aria-label={label} tabIndex={-1}>
        {head && <p className="menu-head">{head}</p>}
        {items.map((item, i) => (
          <Fragment key={i}>
            {item.group && <p className="menu-head menu-group">{item.group}</p>}
            <button
              type="button"
              role={item.checked === undefined ? 'menuitem' : 'menuitemradio'}
              aria-checked={item.checked}
              className={item.apart ? 'menu-item menu-apart' : 'menu-item'}
              disabled={item.disabled}
              onPointerMove={(event) => event.currentTarget.focus()}
              onClick={() => {
                onClose();
                item.onPick();
              }}
            >
              <span className="menu-label">
                {item.hint ? <b>{item.label}</b> : item.label}
                {item.hint && <small className="menu-hint">{item.hint}</small>}
              </span>
              {item.tags}
            </button>
          </Fragment>
        ))}
        {foot && <div className="menu-foot">{foot}</div>}
      </div>
    </div>
  );
}
