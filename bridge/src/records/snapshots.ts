import type { DateType, MonthType, StoredText } from './persons';

export type ShushuId = 'ziwei' | 'char8';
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

/** One brightness word (庙 旺 得 利 平 闲 不 陷) or nothing for each branch, 子 to 亥. */
export interface MiaoWangInput {
  starCode: string;
  zi: string;
  chou: string;
  yin: string;
  mao: string;
  chen: string;
  si: string;
  wu: string;
  wei: string;
  shen: string;
  you: string;
  xu: string;
  hai: string;
}

export type MiaoWangBranch = Exclude<keyof MiaoWangInput, 'starCode'>;

export type MiaoWangRow = { id: number; starCode: string } & Record<MiaoWangBranch, StoredText>;
