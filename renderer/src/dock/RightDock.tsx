import type { ReactNode } from 'react';
import { firstClick } from '../lib/firstClick';
import './dock.css';

export interface DockItem {
  key: string;
  label: string;
  /** Shown under the icon. */
  short: string;
  /** Address of a picture that is used as a mask, so only its shape matters. */
  icon: string;
  active: boolean;
  onClick: () => void;
}

function rememberWidth(dock: HTMLElement | null) {
  if (!dock) return undefined;
  const observer = new ResizeObserver(() =>
    dock.style.setProperty('--last-width', `${dock.offsetWidth}px`),
  );
  observer.observe(dock);
  return () => observer.disconnect();
}

/** The panels at the right edge, and the column of buttons that open them. */
export function RightDock({
  items,
  children,
}: {
  items: readonly DockItem[];
  children: ReactNode;
}) {
  if (items.length === 0) return null;
  return (
    <div className="dock" ref={rememberWidth}>
      {children}
      <div className="dock-rail">
        {items.map(({ key, label, short, icon, active, onClick }) => (
          <button
            key={key}
            type="button"
            title={`${active ? '收起' : '展开'}${label}`}
            aria-label={label}
            aria-pressed={active}
            onClick={(event) => firstClick(event, onClick)}
          >
            <i style={{ maskImage: `url(${icon})` }} />
            {short}
          </button>
        ))}
      </div>
    </div>
  );
}
