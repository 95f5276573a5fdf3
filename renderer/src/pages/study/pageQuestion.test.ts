/*
 * Checks the personal context of a question about one or two cases when only 王芳 has a note entry.
 * A single chart gets just its title line; with two, a second line ties each code to its chart's
 * place.
 */
import type { PersonRow } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { caseOfPerson } from '../../study/cases/makeCase';
import { pageQuestion } from './pageQuestion';

const caseOf = (name: string) => {
  // The name doubles as the uid, so that the key 王芳 in `notes` can match this case.
  const row = { uid: name, name, gender: 0, bornDate: '1990-05-17 08:30' } as PersonRow;
  return caseOfPerson(row, 'ziwei', { settings: {}, miaoWangMap: {} });
};

test.each([
  [['王芳'], '王芳的紫微斗数命盘'],
  [
    ['王芳菲', '王芳'],
    '王芳菲、王芳的紫微斗数命盘（共 2 张，可做合盘/双盘对比解读）\n' +
      '批注中「档案A」是第1张盘，「档案B」是第2张盘。',
  ],
])('notes on %j', (names, told) => {
  const { context } = pageQuestion({
    text: '如何？',
    cases: names.map(caseOf),
    isReferenced: true,
    handedText: undefined,
    carryZiwei: undefined,
    notes: { 王芳: { uid: '王芳', name: '', notes: [] } },
    materials: { books: [], skill: undefined, customSkill: undefined },
  });
  expect(context.personalContext).toBe(told);
});
