import { bornDateText, DATE_TYPE_TEXT } from '../../archive/list/archiveItems';
import { genderText } from '../../birth/personInput';
import { localTime } from '../../lib/localTime';
import type { PersonEntry, SortKey } from './personRows';

export type ColumnKey = SortKey | 'ops';

export type ColumnWidths = Readonly<Record<ColumnKey, number>>;

/**
 * What each column needs, in the font of the table: `ch` is the width of a digit, and differs much.
 * There is room for the hour of a birth in a leap month, and for all buttons of a person with notes.
 */
const ROOM: Readonly<Record<ColumnKey, string>> = {
  name: '7.8em',
  gender: '3.8em',
  bornDate: '15ch + 1em + 16px',
  dateType: '4em',
  bazi: '9.3em',
  mingDizhi: '3.8em',
  ziweiDizhi: '3.8em',
  updateTime: '17ch + 16px',
  ops: '4ch + 8em + 40px',
};
/** 更新时间 without its seconds, which are the first to go where the window is too narrow. */
const TO_THE_MINUTE = '14.5ch + 16px';

/** What is left beside the check boxes; negative if the table is too wide. */
const SPARE = `(100cqw - 38px * var(--fs) - (${Object.values(ROOM).join(' + ')}))`;
const SHARE = `max(0px, ${SPARE} / ${Object.keys(ROOM).length})`;

/** Until the user drags a column, they share the spare width. */
export const usualWidth = (key: ColumnKey) =>
  key === 'updateTime'
    ? `max(${TO_THE_MINUTE}, ${ROOM[key]} + min(0px, ${SPARE}) + ${SHARE})`
    : `calc(${ROOM[key]} + ${SHARE})`;

export const MIN_COL_WIDTH = 44;

interface Column {
  key: SortKey;
  label: string;
  text: (entry: PersonEntry) => string;
}

export const COLUMNS: readonly Column[] = [
  { key: 'name', label: '姓名', text: ({ row }) => row.name ?? '' },
  { key: 'gender', label: '性别', text: ({ row }) => genderText(row) },
  { key: 'bornDate', label: '出生日期', text: ({ row }) => bornDateText(row) },
  {
    key: 'dateType',
    label: '类型',
    text: ({ row: { dateType } }) => DATE_TYPE_TEXT[dateType ?? ''] ?? dateType ?? '',
  },
  { key: 'bazi', label: '八字', text: ({ row }) => row.bazi ?? '' },
  { key: 'mingDizhi', label: '命宫', text: ({ mingDizhi }) => mingDizhi || '—' },
  { key: 'ziweiDizhi', label: '紫微', text: ({ ziweiDizhi }) => ziweiDizhi || '—' },
  {
    key: 'updateTime',
    label: '更新时间',
    // The older program stored local times.
    text: ({ row }) =>
      row.source === 'legacy' ? (row.updateTime ?? '') : localTime(row.updateTime),
  },
];
