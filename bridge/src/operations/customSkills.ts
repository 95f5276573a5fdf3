import { request } from '../declare';
import type { CustomSkillRow, SkillCategory } from '../records/customSkills';

export const customSkill = {
  list: request<[], CustomSkillRow[]>(),
  get: request<[id: number], CustomSkillRow | null>(),
  create: request<
    [name: string, subtitle: string, category: SkillCategory, content: string],
    CustomSkillRow
  >(),
  update: request<
    [id: number, name: string, subtitle: string, category: SkillCategory, content: string],
    CustomSkillRow | null
  >(),
  remove: request<[id: number], void>(),
};
