/*
 * Describes a person group by numeric id, name and sort position.
 */
import type { StoredText } from './persons';

export interface PersonGroupRow {
  id: number;
  groupName: string;
  sortOrder: number;
  createTime: StoredText;
  updateTime: StoredText;
}
