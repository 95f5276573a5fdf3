import type { ArchiveItem } from './archiveItems';
import { type ListPoint, VirtualList } from '../../ui/VirtualList';
import '../../ui/chip.css';
import './EmptyArchiveList.css';

export interface ArchiveChip {
  label: string;
  count: number;
  active: boolean;
  onPick: () => void;
}

interface EmptyArchiveListProps<Row> {
  title: string;
  items: readonly ArchiveItem<Row>[];
  loading?: boolean;
  error?: string;
  emptyHint: string;
  onOpen: (item: ArchiveItem<Row>, at: ListPoint) => void;
  onContextMenu?: (item: ArchiveItem<Row>, at: ListPoint) => void;
  chips?: readonly ArchiveChip[];
}

/** Saved records, to open one in an empty workspace. */
export function EmptyArchiveList<Row>(props: EmptyArchiveListProps<Row>) {
  const { title, items, loading, error, emptyHint, onOpen, onContextMenu, chips = [] } = props;
  const text = loading ? '加载中…' : error || (items.length === 0 && emptyHint);
  const withItem = (run: (item: ArchiveItem<Row>, at: ListPoint) => void) => {
    return (index: number, at: ListPoint) => {
      const item = items[index];
      if (item) run(item, at);
    };
  };
  return (
    <section className="card archive-list">
      <header className="archive-head">
        <h2>{`${title}（${items.length}）`}</h2>
        <div className="archive-chips">
          {chips.map(({ label, count, active, onPick }) => (
            <button
              key={label}
              type="button"
              className="chip"
              title={label}
              aria-pressed={active}
              onClick={onPick}
            >
              <span className="chip-name">{label}</span>
              <span className="chip-count">{count}</span>
            </button>
          ))}
        </div>
      </header>
      {text && <p className="archive-text">{text}</p>}
      {!loading && items.length > 0 && (
        <VirtualList
          key={chips.find(({ active }) => active)?.label}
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
    </section>
  );
}

function ArchiveRow({ title, meta, tag }: Pick<ArchiveItem<unknown>, 'title' | 'meta' | 'tag'>) {
  return (
    <div className="archive-row" title={meta ? `${title} · ${meta}` : title}>
      <span className="archive-title">{title}</span>
      <span className="archive-meta">{meta}</span>
      {tag && <span className="archive-tag">{tag}</span>}
    </div>
  );
}
