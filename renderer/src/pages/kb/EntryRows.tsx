import type { ReactNode } from 'react';
import { VirtualList } from '../../ui/VirtualList';

interface EntryRow {
  key: string;
  title: string;
  /** Shown before the title. */
  sign?: ReactNode;
  /** Shown after the title. */
  badge?: ReactNode;
  /** The second line of the row. */
  note: string;
}

interface EntryRowsProps<Row> {
  label: string;
  /** Change this when the list gets other contents; it then starts at its top. */
  listKey?: string;
  rows: readonly Row[];
  /** Called only for the rows in view. */
  rowOf: (row: Row) => EntryRow;
  /** The index of the selected row; -1 for none. */
  selected: number;
  onSelect: (place: number) => void;
}

const ROW_HEIGHT = 50;

/** A list of entries or notes; the selected one is shown beside it. */
export function EntryRows<Row>(props: EntryRowsProps<Row>) {
  const { label, listKey, rows, rowOf, selected, onSelect } = props;
  if (rows.length === 0) return null;
  return (
    <VirtualList
      key={listKey}
      label={label}
      count={rows.length}
      rowHeight={ROW_HEIGHT}
      selected={selected}
      // Some packs use a key twice.
      keyOf={(place) => `${place} ${rowOf(rows[place]!).key}`}
      onOpen={onSelect}
      renderRow={(place) => {
        const { title, sign, badge, note } = rowOf(rows[place]!);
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
