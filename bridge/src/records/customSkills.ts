import type { StoredText } from './persons';

export type SkillCategory = 'ZIWEI' | 'BAZI';

export interface CustomSkillRow {
  id: number;
  name: string;
  subtitle: StoredText;
  category: SkillCategory;
  content: string;
  createTime: StoredText;
  updateTime: StoredText;
}
