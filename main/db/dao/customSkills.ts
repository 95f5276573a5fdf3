/*
 * Stores the user's own skills in one table and hands them out, newest first. Creating and
 * updating return the row as the same statement wrote it, through `returning *`, so no second
 * query is needed. The handlers turn a missing row from undefined into null.
 */
import type { CustomSkill, SkillCategory } from '@vondrel/bridge';
import type { HandlersOf } from '../../lib/handlersOf';
import { changedRow } from '../changedRow';
import { getDb } from '../connection';
import { timeStamp } from '../stamps';

export function listCustomSkills(): CustomSkill[] {
  return getDb().prepare<[], CustomSkill>('select * from custom_skill order by id desc').all();
}

function getCustomSkill(id: number): CustomSkill | undefined {
  return getDb().prepare<[number], CustomSkill>('select * from custom_skill where id = ?').get(id);
}

export function createCustomSkill(
  name: string,
  subtitle: string | null,
  category: SkillCategory,
  content: string,
): CustomSkill {
  const now = timeStamp();
  return changedRow<CustomSkill>(
    `insert into custom_skill (name, subtitle, category, content, createTime, updateTime)
     values (?, ?, ?, ?, ?, ?) returning *`,
    name,
    subtitle ?? null,
    category,
    content,
    now,
    now,
  )!;
}

/**
 * Overwrites all four fields, so the caller must pass the unchanged ones as well; `createTime`
 * stays. An id that isn't in the table matches no row, and the result is undefined.
 */
export function updateCustomSkill(
  id: number,
  name: string,
  subtitle: string | null,
  category: SkillCategory,
  content: string,
): CustomSkill | undefined {
  return changedRow<CustomSkill>(
    `update custom_skill set name = ?, subtitle = ?, category = ?, content = ?, updateTime = ?
     where id = ? returning *`,
    name,
    subtitle ?? null,
    category,
    content,
    timeStamp(),
    id,
  );
}

/**
 * Deleting an id that is already gone does nothing and raises no error.
 */
function deleteCustomSkill(id: number): void {
  getDb().prepare('delete from custom_skill where id = ?').run(id);
}

export const customSkillHandlers: HandlersOf<'customSkill'> = {
  list: listCustomSkills,
  get: (id) => getCustomSkill(id) ?? null,
  create: createCustomSkill,
  update: (id, name, subtitle, category, content) =>
    updateCustomSkill(id, name, subtitle, category, content) ?? null,
  remove: deleteCustomSkill,
};
