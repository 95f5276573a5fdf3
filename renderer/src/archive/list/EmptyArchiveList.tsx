/*
 * Shows a card with a heading, filter chips and a virtual list of archive items. The parent owns
 * the data and the filter: a chip only calls its `onPick`, and `items` must arrive already
 * filtered. The virtual list works with row indexes, which are translated back to items here
 * before the parent's handlers run.
 */
import type { ArchiveItem } from './archiveItems';
import { Card } from '../../ui/Card';
import { Chip } from '../../ui/Chip';
import { EmptyState, LoadingState } from '../../ui/EmptyState';
import { type ListPoint, VirtualList } from '../../ui/VirtualList';
import './EmptyArchiveList.css';

export interface ArchiveChip {
  /** Used as the key, because two groups may have the same name. */
  id: number | null;
  label: string;
  count: number;
  active: boolean;
  onPick: () => void;
}

interface EmptyArchiveListProps<Row> {
  title: string;
  /**
   * Already in display order; the heading shows their number, so it counts the filtered rows.
   */
  items: readonly ArchiveItem<Row>[];
  /** Says where records are that the list leaves out. */
  note?: string | false;
  loading?: boolean;
  error?: string;
  emptyHint: string;
  onOpen: (item: ArchiveItem<Row>, at: ListPoint) => void;
  onContextMenu?: (item: ArchiveItem<Row>, at: ListPoint) => void;
  chips?: readonly ArchiveChip[];
}

/** A list of saved records, for a workspace without a chart. */
export function EmptyArchiveList<Row>(props: EmptyArchiveListProps<Row>) {
  const { title, items, note, loading, error, emptyHint } = props;
  const { onOpen, onContextMenu, chips = [] } = props;
  // An error goes before the hint and is shown even above rows that are still there. An empty hint
  // shows nothing.
  const text = error || (items.length === 0 && emptyHint);
  const isKnown = !loading && !error;
  // Adapts a handler for items to the indexes of the list. An index past the end, as after the
  // items have shrunk, is ignored.
  const withItem = (run: (item: ArchiveItem<Row>, at: ListPoint) => void) => {
    return (index: number, at: ListPoint) => {
      const item = items[index];
      if (item) run(item, at);
    };
  };
  // While loading, the rows are hidden even if there are some. The id of the active chip is the
  // list's key, so another filter mounts a new list instead of keeping the state of the former
  // one.
  return (
    <Card className="archive-list">
      <header className="archive-head">
        <h2>{isKnown ? `${title}（${items.length}）` : title}</h2>
        {note && <span className="hint">{note}</span>}
        {isKnown && (
          <div className="archive-chips">
            {chips.map(({ id, label, count, active, onPick }) => (
              <Chip key={id} label={label} count={count} isActive={active} onPick={onPick} />
            ))}
          </div>
        )}
      </header>
      {loading ? <LoadingState /> : text && <EmptyState text={text} />}
      {!loading && items.length > 0 && (
        <VirtualList
          key={chips.find(({ active }) => active)?.id}
          label={title}
          count={items.length}
          rowHeight={36}
          keyOf={(index) => items[index]?.key ?? String(index)}
          onOpen={withItem(onOpen)}
          onMenu={onContextMenu && withItem(onContextMenu)}
          renderRow={(index) => {
            const item = items[index];
            return item && <ArchiveRow {...item} />;
          }}
        />
      )}
    </Card>
  );
}

function ArchiveRow({ title, meta, tag }: Pick<ArchiveItem<unknown>, 'title' | 'meta' | 'tag'>) {
  return (
    <div className="archive-row" title={meta ? `${title} · ${meta}` : title}>
      <span className="archive-title">{title}</span>
      <span className="archive-meta">{meta}</span>
      {tag && (
        <span className="badge" title={tag}>
          {tag}
        </span>
      )}
    </div>
  );
}
