import type { KeyboardEvent, ReactNode } from 'react';
import { CountBadge } from './CountBadge';
import './Tabs.css';

interface TabsProps<Key extends string> {
  items: readonly {
    key: Key;
    label: string;
    /** Shown before the label. */
    icon?: ReactNode;
    title?: string;
    /** A second line, for the column layout. */
    note?: string;
    /** Number in a badge. */
    count?: number;
  }[];
  active: Key;
  onPick: (key: Key) => void;
  label: string;
  /** Shows the tabs as a column beside the sections of a page. */
  isColumn?: boolean;
}

/** A row or column of tabs. The arrow keys change the active one. */
export function Tabs<Key extends string>(props: TabsProps<Key>) {
  const { items, active, onPick, label, isColumn } = props;
  const onKeyDown = (event: KeyboardEvent<HTMLDivElement>) => {
    const step = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }[event.key];
    if (step === undefined) return;
    event.preventDefault();
    const index = items.findIndex(({ key }) => key === active) + step;
    const next = items.at(index % items.length);
    if (!next) return;
    onPick(next.key);
    (event.currentTarget.children[items.indexOf(next)] as HTMLElement).focus();
  };
  return (
    <div
      className={isColumn ? 'tabs tabs-column' : 'tabs'}
      role="tablist"
      aria-label={label}
      aria-orientation={isColumn ? 'vertical' : undefined}
      onKeyDown={onKeyDown}
    >
      {items.map(({ key, label: text, icon, title, note, count }) => (
        <button
          key={key}
          type="button"
          role="tab"
          className="tabs-tab"
          title={title}
          aria-selected={key === active}
          tabIndex={key === active ? 0 : -1}
          onClick={() => onPick(key)}
        >
          {icon}
          {text}
          {note && <small>{note}</small>}
          <CountBadge count={count} />
        </button>
      ))}
    </div>
  );
}
