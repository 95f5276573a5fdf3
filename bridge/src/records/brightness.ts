import type { StoredText } from './persons';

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
