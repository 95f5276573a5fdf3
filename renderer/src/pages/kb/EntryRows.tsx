import type { ReactNode } from 'react';
import { VirtualList } from '../../ui/VirtualList';

export interface EntryRow {
  key: string;
  title: string;
  /** Before the title. */
  sign?: ReactNode;
  /** After it. */
  badge?: ReactNode;
  /** A second line. */
  note: string;
}

interface EntryRowsProps {
  label: string;
  /** Lists with other contents begin at their top. */
  listKey?: string;
  rows: readonly EntryRow[];
  /** Place in the list; -1 for none. */
  selected: number;
  onSelect: (place: number) => void;
}

const ROW_HEIGHT = 50;

/** Entries or notes, of which one stands beside the list. */
export function EntryRows({ label, listKey, rows, selected, onSelect }: EntryRowsProps) {
  if (rows.length === 0) return null;
  return (
    <VirtualList
      key={listKey}
      label={label}
      count={rows.length}
      rowHeight={ROW_HEIGHT}
      selected={selected}
      // Careless packs use a key twice.
      keyOf={(place) => `${place} ${rows[place]!.key}`}
      onOpen={onSelect}
      renderRow={(place) => {
        const { title, sign, badge, note } = rows[place]!;
        return (
          <div className="kb-entry">
            <p title={title}>
              {sign}
              <span>{title}</span>
              {badge}
            </p>
            <p className="hint">{note}</p>
          </div>
        );
      }}
    />
  );
}
