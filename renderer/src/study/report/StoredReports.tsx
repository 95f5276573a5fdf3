/*
 * Shows stored reports as a list in which one button opens a report and another deletes it. The
 * component keeps no state: the rows, a load failure and the reload come in through `reports`, and
 * clicks go out through `onOpen` and `onDelete` with the whole row. The optional functions supply
 * extra texts for each row, and `busyTitle` decides whether its buttons work.
 */
import type { StudyChatListRow } from '@vondrel/bridge';
import { localTime } from '../../lib/localTime';
import { isSameRow } from '../../lib/otherArchive';
import { FailedState } from '../../ui/EmptyState';
import { CloseIcon } from '../../ui/icons';
import { WithNames } from '../../ui/WithNames';
import { citedOfDesc } from '../cases/storedCase';
import { parseChatMeta } from '../cases/studyMeta';
import type { Sessions } from '../view/useSessions';
import type { ReportState } from './report';
import '../view/sessions.css';

interface StoredReportsProps {
  reports: Sessions;
  /** Shown when there are no reports. */
  none: string;
  /** The report on screen. */
  open: ReportState<unknown>['chat'];
  /** Shown before the report's title. */
  kindOf?: (row: StudyChatListRow) => string;
  /**
   * Tooltip of the open button while the row is not busy. Without this function, the tooltip is
   * the report's title.
   */
  titleOf?: (row: StudyChatListRow) => string;
  /** Shown beside the report's time. */
  aboutOf?: (row: StudyChatListRow) => string;
  deleteLabel: string;
  /** The reason why a report cannot be opened or deleted now. */
  busyTitle: (row: StudyChatListRow) => string | undefined;
  onOpen: (row: StudyChatListRow) => void;
  onDelete: (row: StudyChatListRow) => void;
}

/** Month, day, hour and minute in local time. */
const shortTime = (stored: string | null): string => localTime(stored).slice(5, 16);

/**
 * The names that `WithNames` gets along with the title. A case without a person adds none, so the
 * list may be empty.
 */
const personsOf = ({ caseJson }: StudyChatListRow): string[] =>
  parseChatMeta(caseJson).cases.flatMap((desc) => {
    const { name, person } = citedOfDesc(desc);
    return person ? [name] : [];
  });

export function StoredReports(props: StoredReportsProps) {
  const {
    reports,
    none,
    open,
    kindOf,
    titleOf,
    aboutOf,
    deleteLabel,
    busyTitle,
    onOpen,
    onDelete,
  } = props;
  const { list: rows, failure, reload } = reports;
  // The failure comes first, so a failed load offers a retry even if `rows` still has a value.
  if (failure) return <FailedState text={failure} onRetry={reload} />;
  // Without a list, nothing is drawn. The text `none` needs a list that is there and empty.
  if (!rows) return null;
  if (rows.length === 0) return <p className="hint study-no-reports">{none}</p>;
  return (
    <ul className="study-sessions">
      {rows.map((row) => {
        const { id, updateTime, createTime } = row;
        // `||` also replaces an empty title, which would leave the button without a text.
        const title = row.title || '未命名';
        // Undefined means free. Any string, even an empty one, disables both buttons of the row.
        const busy = busyTitle(row);
        return (
          <li key={id} aria-current={isSameRow(row, open) || undefined}>
            <button
              type="button"
              title={busy ?? titleOf?.(row) ?? title}
              disabled={busy !== undefined}
              onClick={() => onOpen(row)}
            >
              <span>
                {kindOf && `${kindOf(row)} · `}
                <WithNames text={title} names={personsOf(row)} />
              </span>
              <small>
                {[shortTime(updateTime || createTime), aboutOf?.(row)].filter(Boolean).join(' · ')}
              </small>
            </button>
            <button
              type="button"
              className="btn-icon"
              title={deleteLabel}
              aria-label={`${deleteLabel}：${title}`}
              disabled={busy !== undefined}
              onClick={() => onDelete(row)}
            >
              <CloseIcon />
            </button>
          </li>
        );
      })}
    </ul>
  );
}
