import type { DateType, MonthType } from './persons';

export type ShushuId = 'ziwei' | 'char8';
/** The styles of a Zi Wei board: 三合, 飞星, 四化. */
export type PanType = 'sanhe' | 'feixing' | 'sihua';

/** A recently opened chart together with its person. */
export interface SnapshotRow {
  id: number;
  personUid: string;
  shushuId: ShushuId;
  panType: PanType;
  data: string;
  updateTime: string;
  name: string;
  bornDate: string;
  gender: number;
  dateType: DateType | null;
  monthType: MonthType | null;
}
