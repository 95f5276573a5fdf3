/*
 * Describes a stored custom skill, which belongs to exactly one of two categories.
 */
import type { StoredText } from './persons';

export type SkillCategory = 'ZIWEI' | 'BAZI';

export interface CustomSkill {
  id: number;
  name: string;
  subtitle: StoredText;
  category: SkillCategory;
  content: string;
  createTime: StoredText;
  updateTime: StoredText;
}
