import type { KeyboardEvent } from 'react';
import { CountBadge } from './CountBadge';
import './Tabs.css';

interface TabsProps<Key extends string> {
  items: readonly {
    key: Key;
    label: string;
    title?: string;
    /** How many things wait there. */
    count?: number;
  }[];
  active: Key;
  onPick: (key: Key) => void;
  label: string;
}

/** One choice among a few; the arrow keys move it. */
export function Tabs<Key extends string>({ items, active, onPick, label }: TabsProps<Key>) {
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
    <div className="tabs" role="tablist" aria-label={label} onKeyDown={onKeyDown}>
      {items.map(({ key, label: text, title, count }) => (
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
          {text}
          <CountBadge count={count} />
        </button>
      ))}
    </div>
  );
}
