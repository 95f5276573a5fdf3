/*
 * Declares the requests that list, read, create, change and remove the user's own skills.
 */
import { request } from '../declare';
import type { CustomSkill, SkillCategory } from '../records/customSkills';

/**
 * `update` takes every text again, so a caller that changes one has to pass the others too. It can
 * resolve to null, as `get` can.
 */
export const customSkill = {
  list: request<[], CustomSkill[]>(),
  get: request<[id: number], CustomSkill | null>(),
  create: request<
    [name: string, subtitle: string, category: SkillCategory, content: string],
    CustomSkill
  >(),
  update: request<
    [id: number, name: string, subtitle: string, category: SkillCategory, content: string],
    CustomSkill | null
  >(),
  remove: request<[id: number], void>(),
};
