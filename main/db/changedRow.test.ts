import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getDb } from './connection';
import { addCaseCategory } from './dao/caseCategories';
import { createCustomSkill, updateCustomSkill } from './dao/customSkills';
import { addGroup } from './dao/groups';
import { addKbFolder } from './dao/knowledge';
import { saveNote } from './dao/notes';
import { addMingpanTag } from './dao/panRecords';
import { addStudyNote } from './dao/studyNotes';
import { initDbAt } from './opening';
import { tempStore } from './tempStore';

let store: ReturnType<typeof tempStore>;
beforeEach(() => {
  vi.spyOn(console, 'info').mockReturnValue();
  store = tempStore();
  initDbAt(join(store.temp, 'a.db'));
});
afterEach(() => {
  vi.restoreAllMocks();
  store.remove();
});

test.each<[table: string, change: () => unknown]>([
  ['mingpan_note', () => saveNote('u_1', '批注')],
  ['mingpan_note', () => saveNote('u_1', '改过', 1)],
  ['person_group', () => addGroup('亲戚')],
  ['custom_skill', () => createCustomSkill('技能', null, 'ZIWEI', '步骤')],
  ['custom_skill', () => updateCustomSkill(1, '技能', null, 'ZIWEI', '步骤')],
  ['case_category', () => addCaseCategory('寻物')],
  ['kb_folder', () => addKbFolder('笔记')],
  ['mingpan_tag', () => addMingpanTag('u_1', '杀破狼')],
  ['study_note', () => addStudyNote('u_1', '笔记')],
])('a change of %s that cannot be committed does not count as saved', (table, change) => {
  saveNote('u_1', '初稿');
  createCustomSkill('旧', null, 'ZIWEI', '步骤');
  // The triggers break a deferred reference, which fails only at the end, as a full disk does.
  getDb().exec(`
    pragma foreign_keys = on;
    create table known (id integer primary key);
    create table refers (id references known deferrable initially deferred);
    create temp trigger on_insert after insert on main.${table} begin insert into refers values (1); end;
    create temp trigger on_update after update on main.${table} begin insert into refers values (1); end`);
  expect(change).toThrow('FOREIGN KEY');
});
