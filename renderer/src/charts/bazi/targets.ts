import type { BaziColumn } from './columns';
import type { BaziRelTarget } from './relations';

export type BaziRow =
  | 'tenGod'
  | 'gan'
  | 'zhi'
  | 'hidden'
  | 'subTenGod'
  | 'xingYun'
  | 'ziZuo'
  | 'naYin';

/** A cell of the table, or a node of the relation chart, under the pointer. */
export interface BaziCellTarget {
  kind: 'bazi-cell';
  row: BaziRow;
  /** 0 … 3 the pillars of the birth, 4 … 6 those of luck. */
  colIdx: number;
  colLabel: string;
  text: string;
  /** Position of a hidden stem, or of its ten god, in the cell. */
  subIdx?: number;
  /** All columns as shown. The user may have picked other luck pillars than today's. */
  shown?: readonly BaziColumn[];
}

export type BaziStudyTarget = BaziCellTarget | BaziRelTarget;

/** Identifies a target: when the key changes, the pointer has to rest anew. */
export function studyKeyOf(target: BaziStudyTarget): string {
  return 'kind' in target
    ? `cell:${target.row}:${target.colIdx}:${target.subIdx ?? -1}`
    : `rel:${target.type}:${target.i}:${target.j}`;
}
