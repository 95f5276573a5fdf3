import { bornDateText, DATE_TYPE_TEXT } from '../../archive/list/archiveItems';
import { localTime } from '../../lib/localTime';
import type { PersonEntry, SortKey } from './personRows';

export type ColumnKey = SortKey | 'ops';

export type ColumnWidths = Readonly<Record<ColumnKey, number>>;

/**
 * In pixels, for the narrowest table; a wider one scales them. There is room for the hour of a birth
 * in a leap month, and for all buttons of a person with notes.
 */
export const DEFAULT_COL_WIDTHS: ColumnWidths = {
  name: 110,
  gender: 50,
  bornDate: 134,
  dateType: 52,
  bazi: 121,
  mingDizhi: 50,
  ziweiDizhi: 50,
  updateTime: 137,
  ops: 172,
};
export const TABLE_WIDTH = Object.values(DEFAULT_COL_WIDTHS).reduce((sum, width) => sum + width);
export const MIN_COL_WIDTH = 44;

interface Column {
  key: SortKey;
  label: string;
  text: (entry: PersonEntry) => string;
}

export const COLUMNS: readonly Column[] = [
  { key: 'name', label: '姓名', text: ({ row }) => row.name ?? '' },
  { key: 'gender', label: '性别', text: ({ row }) => (row.gender === 0 ? '女' : '男') },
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
