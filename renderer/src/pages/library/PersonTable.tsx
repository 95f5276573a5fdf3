import {
  type KeyboardEvent,
  type MouseEvent,
  type RefObject,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { Avatar } from '../../ui/Avatar';
import type { ListPoint } from '../../ui/VirtualList';
import { ColumnHead } from './ColumnHead';
import {
  type ColumnKey,
  COLUMNS,
  type ColumnWidths,
  DEFAULT_COL_WIDTHS,
  TABLE_WIDTH,
} from './columns';
import type { PersonEntry, Sorting } from './personRows';
import './PersonTable.css';

interface PersonTableProps {
  /** Takes the focus of its current row. */
  ref: RefObject<HTMLTableSectionElement | null>;
  /** Those of the present page. */
  entries: readonly PersonEntry[];
  sorting: Sorting;
  onSort: (sorting: Sorting) => void;
  onOpen: (entry: PersonEntry) => void;
  onMenu: (at: ListPoint, entry: PersonEntry) => void;
  onNotes: (entry: PersonEntry) => void;
  onEdit: (entry: PersonEntry) => void;
  onDelete: (entry: PersonEntry) => void;
}

export function PersonTable(props: PersonTableProps) {
  const { ref, entries, sorting, onSort } = props;
  /** In pixels, from the moment that one of them was dragged. */
  const [widths, setWidths] = useState<ColumnWidths | null>(null);
  const table = useRef<HTMLTableElement>(null);
  const [current, setCurrent] = useState(0);
  const hadFocus = useRef(false);

  // A deleted row takes the focus with it: the next one gets it.
  useLayoutEffect(() => {
    const body = ref.current;
    if (!body) return;
    if (hadFocus.current && document.activeElement === document.body) {
      body.rows[Math.min(current, body.rows.length - 1)]?.focus();
    }
    hadFocus.current = body.contains(document.activeElement);
  });

  const widthOf = (key: ColumnKey) =>
    widths ? `${widths[key]}px` : `${(DEFAULT_COL_WIDTHS[key] / TABLE_WIDTH) * 100}%`;
  const headOf = (key: ColumnKey) => ({
    onWidth: (pixels: number) =>
      setWidths({ ...(widths ?? widthsNow(table.current)), [key]: pixels }),
  });

  return (
    <table ref={table} className={widths ? 'table persons' : 'table persons persons-shares'}>
      <colgroup>
        {COLUMNS.map(({ key }) => (
          <col key={key} style={{ width: widthOf(key) }} />
        ))}
        <col style={{ width: widthOf('ops') }} />
        <col />
      </colgroup>
      <thead>
        <tr>
          {COLUMNS.map(({ key, label }) => (
            <ColumnHead
              key={key}
              label={label}
              direction={key === sorting.key ? sorting.direction : undefined}
              onSort={() => onSort(nextSorting(sorting, key))}
              {...headOf(key)}
            />
          ))}
          <ColumnHead label="操作" className="persons-ops" {...headOf('ops')} />
          <th aria-hidden="true" />
        </tr>
      </thead>
      <tbody ref={ref} onKeyDown={moveFocus}>
        {entries.map((entry, index) => (
          <PersonTableRow
            key={entry.row.uid}
            {...props}
            entry={entry}
            isCurrent={index === Math.min(current, entries.length - 1)}
            onFocus={() => setCurrent(index)}
          />
        ))}
      </tbody>
    </table>
  );
}

function widthsNow(table: HTMLTableElement | null): ColumnWidths {
  const cells = table?.tHead?.rows[0]?.cells;
  const keys: ColumnKey[] = [...COLUMNS.map(({ key }) => key), 'ops'];
  const entries = keys.map((key, index) => [key, cells?.[index]?.offsetWidth ?? 0] as const);
  return Object.fromEntries(entries) as ColumnWidths;
}

function nextSorting(now: Sorting, key: Sorting['key']): Sorting {
  if (key === now.key) return { key, direction: now.direction === 'asc' ? 'desc' : 'asc' };
  return { key, direction: key === 'updateTime' ? 'desc' : 'asc' };
}

/** The arrow keys lead from row to row. */
function moveFocus(event: KeyboardEvent<HTMLTableSectionElement>): void {
  const rows = [...event.currentTarget.rows];
  const index = rows.findIndex((row) => row.contains(event.target as Node));
  const places: Record<string, number> = {
    ArrowDown: index + 1,
    ArrowUp: index - 1,
    Home: 0,
    End: rows.length - 1,
  };
  const place = places[event.key];
  if (place === undefined) return;
  rows[place]?.focus();
  event.preventDefault();
}

interface RowProps extends PersonTableProps {
  entry: PersonEntry;
  /** Reached by the tab key, with its links. */
  isCurrent: boolean;
  onFocus: () => void;
}

function PersonTableRow(props: RowProps) {
  const { entry, isCurrent, onFocus, onOpen, onMenu, onNotes, onEdit, onDelete } = props;
  const tabIndex = isCurrent ? 0 : -1;
  const isLink = (event: MouseEvent | KeyboardEvent) =>
    (event.target as Element).closest('button') !== null;
  const link = (label: string, run: (entry: PersonEntry) => void, className = '') => (
    <button
      type="button"
      className={`link ${className}`}
      tabIndex={tabIndex}
      onClick={() => run(entry)}
    >
      {label}
    </button>
  );
  return (
    <tr
      tabIndex={tabIndex}
      title="双击打开排盘（按默认打开方式）· 右键选择打开方式"
      onFocus={onFocus}
      onDoubleClick={(event) => !isLink(event) && onOpen(entry)}
      onKeyDown={(event) => event.key === 'Enter' && !isLink(event) && onOpen(entry)}
      onContextMenu={(event) => {
        event.preventDefault();
        onMenu(event, entry);
      }}
    >
      {COLUMNS.map(({ key, text }) => {
        const value = text(entry);
        if (key !== 'name') return <td key={key}>{value}</td>;
        return (
          <td key={key} title={value}>
            <span className="persons-name">
              <Avatar name={value} />
              <span>{value}</span>
            </span>
          </td>
        );
      })}
      <td className="persons-ops">
        {link('打开', onOpen)}
        {entry.notes > 0 && link(`批注(${entry.notes})`, onNotes)}
        {link('编辑', onEdit)}
        {link('删除', onDelete, 'link-danger')}
      </td>
      <td />
    </tr>
  );
}
