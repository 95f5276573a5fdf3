/*
 * Shows one page of persons as a table that can be used with the mouse or the keyboard alone.
 * Sorting, picking and the commands of a row are passed on to the caller; the table itself keeps
 * the column widths and the position of the current row. That position decides which row the Tab
 * key reaches, is updated whenever a row or something in it gets the focus, and tells where the
 * focus goes after a deletion. The arrow keys are handled once on the table body, Enter and the
 * space bar on each row.
 */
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
import { type ColumnKey, COLUMNS, type ColumnWidths, usualWidth } from './columns';
import type { PersonEntry, Sorting } from './personRows';
import type { Picks } from './usePicks';
import './PersonTable.css';

interface PersonTableProps {
  /** The table body. The page uses it to focus a row. */
  ref: RefObject<HTMLTableSectionElement | null>;
  /** The persons of the current page. */
  entries: readonly PersonEntry[];
  picks: Picks;
  sorting: Sorting;
  onSort: (sorting: Sorting) => void;
  onOpen: (entry: PersonEntry) => void;
  onMenu: (at: ListPoint, entry: PersonEntry) => void;
  onNotes: (entry: PersonEntry) => void;
  onEdit: (entry: PersonEntry) => void;
  onDelete: (entry: PersonEntry) => void;
}

export function PersonTable(props: PersonTableProps) {
  const { ref, entries, picks, sorting, onSort } = props;
  /** In pixels; null until the user drags a column. */
  const [widths, setWidths] = useState<ColumnWidths | null>(null);
  const table = useRef<HTMLTableElement>(null);
  // An index, not a uid: after a deletion it points to the row that has moved up. It can lie
  // beyond the end of a shorter page, so its uses limit it to the last row.
  const [current, setCurrent] = useState(0);
  // A ref, because it must last from one render to the next without causing another.
  const hadFocus = useRef(false);

  // When the focused row is deleted, the next one gets the focus.
  useLayoutEffect(() => {
    const body = ref.current;
    if (!body) return;
    // The browser gives the focus to the body of the document when the focused element is removed.
    // If the user has moved on to another control, the focus is left there.
    if (hadFocus.current && document.activeElement === document.body) {
      // With five rows and `current` 4, deleting the last one leaves four, and row 3 gets the
      // focus. For an empty table the index is -1, and nothing happens.
      body.rows[Math.min(current, body.rows.length - 1)]?.focus();
    }
    // Noted after the focus may have been moved above, for the run after the next render. By then
    // a deleted row is gone and can't be asked.
    hadFocus.current = body.contains(document.activeElement);
  });

  const widthOf = (key: ColumnKey) => (widths ? `${widths[key]}px` : usualWidth(key));
  // The first drag measures all columns and fixes them in pixels. Otherwise the columns that
  // aren't dragged would have no width in `widths`.
  const headOf = (key: ColumnKey) => ({
    onWidth: (pixels: number) =>
      setWidths({ ...(widths ?? widthsNow(table.current)), [key]: pixels }),
  });

  // `every` is true for an empty list, so without the check of the length an empty page would show
  // a ticked box.
  const isAllPicked = entries.length > 0 && entries.every(picks.has);
  return (
    <table ref={table} className="table persons">
      <colgroup>
        <col className="persons-pick" />
        {COLUMNS.map(({ key }) => (
          <col key={key} style={{ width: widthOf(key) }} />
        ))}
        <col style={{ width: widthOf('ops') }} />
        <col />
      </colgroup>
      <thead>
        <tr>
          <th className="persons-pick">
            <label title="选中或取消本页全部命盘">
              <input
                type="checkbox"
                aria-label="选中本页"
                checked={isAllPicked}
                onChange={() => picks.pick(entries, !isAllPicked)}
              />
            </label>
          </th>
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
  // The first column holds the check boxes.
  const cells = [...(table?.tHead?.rows[0]?.cells ?? [])].slice(1);
  // Must be in the order of the head cells, since the widths are matched by index. The empty cell
  // at the end has no key and is left out.
  const keys: ColumnKey[] = [...COLUMNS.map(({ key }) => key), 'ops'];
  const entries = keys.map((key, index) => [key, cells[index]?.offsetWidth ?? 0] as const);
  return Object.fromEntries(entries) as ColumnWidths;
}

function nextSorting(now: Sorting, key: Sorting['key']): Sorting {
  // A second click on the same column turns the order round.
  if (key === now.key) return { key, direction: now.direction === 'asc' ? 'desc' : 'asc' };
  // Another column starts ascending, but the update time starts with the newest.
  return { key, direction: key === 'updateTime' ? 'desc' : 'asc' };
}

/** Moves the focus from row to row with the arrow keys. */
function moveFocus(event: KeyboardEvent<HTMLTableSectionElement>): void {
  const rows = [...event.currentTarget.rows];
  // The focus may be on a button inside the row, so the row is found by what it contains.
  const index = rows.findIndex((row) => row.contains(event.target as Node));
  const places: Record<string, number> = {
    ArrowDown: index + 1,
    ArrowUp: index - 1,
    Home: 0,
    End: rows.length - 1,
  };
  const place = places[event.key];
  // Other keys keep their usual effect.
  if (place === undefined) return;
  // Up from the first row gives -1 and down from the last one gives the length; neither has a row,
  // so the focus stays.
  rows[place]?.focus();
  // Keeps the arrow keys, Home and End from scrolling the list as well.
  event.preventDefault();
}

interface RowProps extends PersonTableProps {
  entry: PersonEntry;
  /** The Tab key reaches only this row and its links. */
  isCurrent: boolean;
  onFocus: () => void;
}

function PersonTableRow(props: RowProps) {
  const { entry, picks, isCurrent, onFocus, onOpen, onMenu, onNotes, onEdit, onDelete } = props;
  const tabIndex = isCurrent ? 0 : -1;
  // True for events from a button or a check box with its label. They have their own effect, and
  // the row must not act too.
  const isLink = (event: MouseEvent | KeyboardEvent) =>
    (event.target as Element).closest('button, label') !== null;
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
      onKeyDown={(event) => {
        // Enter on a focused button clicks it. Without this check it would open the person as
        // well.
        if (isLink(event)) return;
        if (event.key === 'Enter') onOpen(entry);
        if (event.key !== ' ') return;
        // The space bar would otherwise scroll the list.
        event.preventDefault();
        picks.pick([entry], !picks.has(entry));
      }}
      onContextMenu={(event) => {
        // Replaces the browser's own menu.
        event.preventDefault();
        onMenu(event, entry);
      }}
    >
      <td className="persons-pick">
        <label title="勾选多张盘后可总结规律共性">
          <input
            type="checkbox"
            aria-label={`选中：${entry.row.name}`}
            // The space bar on the row does the same, so the box needs no tab stop.
            tabIndex={-1}
            checked={picks.has(entry)}
            onChange={({ target }) => picks.pick([entry], target.checked)}
          />
        </label>
      </td>
      {COLUMNS.map(({ key, text }) => {
        const value = text(entry);
        // The last three characters, the seconds with their colon, get a span of their own:
        // 12:30:45 is split into 12:30 and :45. This lets them give way separately in a narrow
        // column.
        if (key === 'updateTime') {
          return (
            <td key={key}>
              <div className="persons-time">
                <span>{value.slice(0, -3)}</span>
                <span>{value.slice(-3)}</span>
              </div>
            </td>
          );
        }
        if (key !== 'name') return <td key={key}>{value}</td>;
        return (
          <td key={key} title={value}>
            <span className="persons-name">
              <Avatar name={value} />
              <span translate="no">{value}</span>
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
