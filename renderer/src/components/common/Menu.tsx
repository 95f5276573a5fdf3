import { type KeyboardEvent, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { CheckIcon } from './icons';
import './Menu.css';

export interface MenuItem {
  label: string;
  onPick: () => void;
  /** A mark before the label; undefined for items that are no choice. */
  checked?: boolean;
  /** Faint text at the right end. */
  hint?: string;
  danger?: boolean;
  disabled?: boolean;
  /** A line above it. */
  apart?: boolean;
}

interface MenuProps {
  /** A point (the pointer), or the rectangle of the button the menu belongs to. */
  at: { x: number; y: number } | DOMRect;
  items: readonly MenuItem[];
  /** After a pick, Escape, Tab, or a press elsewhere. */
  onClose: () => void;
  label?: string;
}

const EDGE = 8;

/** Below the point or button where there is room, else above it; never beyond the window. */
function place(menu: HTMLElement, at: MenuProps['at']): void {
  const { width, height } = menu.getBoundingClientRect();
  const [above, below] = at instanceof DOMRect ? [at.top - 4, at.bottom + 4] : [at.y, at.y];
  const lowest = window.innerHeight - EDGE - height;
  const top = below <= lowest ? below : Math.min(above - height, lowest);
  const left = Math.min(at.x, window.innerWidth - EDGE - width);
  menu.style.top = `${Math.max(EDGE, top)}px`;
  menu.style.left = `${Math.max(EDGE, left)}px`;
}

/** Arrow keys, Home and End move, Enter picks. Stays inside the window. */
export function Menu({ at, items, onClose, label }: MenuProps) {
  const menu = useRef<HTMLDivElement>(null);
  const close = useEffectEvent(onClose);

  // Shown in the web view's top layer: above dialogs, and cut off by no scrolling parent.
  useLayoutEffect(() => {
    const opener = document.activeElement;
    const element = menu.current;
    element?.showPopover();
    const marked = element?.querySelector<HTMLElement>('[aria-checked=true]:enabled');
    (marked ?? element?.querySelector<HTMLElement>('button:enabled') ?? element)?.focus();
    return () => {
      if (opener instanceof HTMLElement && opener.isConnected) opener.focus();
    };
  }, []);

  useLayoutEffect(() => {
    if (menu.current) place(menu.current, at);
  }, [at]);

  useEffect(() => {
    const leave = (event: Event) => {
      if (!menu.current?.contains(event.target as Node)) close();
    };
    const events = ['pointerdown', 'wheel'] as const;
    for (const name of events)
      window.addEventListener(name, leave, { capture: true, passive: true });
    const gone = () => close();
    window.addEventListener('blur', gone);
    window.addEventListener('resize', gone);
    return () => {
      for (const name of events) window.removeEventListener(name, leave, { capture: true });
      window.removeEventListener('blur', gone);
      window.removeEventListener('resize', gone);
    };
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
      ref={menu}
      className="menu"
      popover="manual"
      role="menu"
      aria-label={label}
      tabIndex={-1}
      onKeyDown={onKeyDown}
      // The row or card that the menu belongs to is not pressed along with it.
      onClick={(event) => event.stopPropagation()}
      onContextMenu={(event) => event.preventDefault()}
    >
      {items.map((item) => (
        <button
          key={item.label}
          type="button"
          role={item.checked === undefined ? 'menuitem' : 'menuitemradio'}
          aria-checked={item.checked}
          className={`menu-item${item.danger ? ' menu-danger' : ''}${item.apart ? ' menu-apart' : ''}`}
          disabled={item.disabled}
          onPointerEnter={(event) => event.currentTarget.focus()}
          onClick={() => {
            onClose();
            item.onPick();
          }}
        >
          {item.checked !== undefined && (
            <span className="menu-mark">{item.checked && <CheckIcon />}</span>
          )}
          <span className="menu-label">{item.label}</span>
          {item.hint && <span className="menu-hint">{item.hint}</span>}
        </button>
      ))}
    </div>
  );
}
