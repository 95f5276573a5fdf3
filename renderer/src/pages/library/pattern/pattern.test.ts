/*
 * Checks the way of a summary from picked persons to an order, and back from its stored JSON to
 * the charts. `fakePage` stands in for the database, while the charts are really calculated. The
 * second test edits the fake person between reads, to tell what was stored from what is looked up
 * now.
 */
import { expect, test } from 'vitest';
import { fakePage } from '../../../lib/fakePage';
import { buildPanPatternCases, caseLabel } from './patternCases';
import { buildPanPatternTitle, patternOfChat, patternOrder } from './patternOrder';

test('lists the charts to compare, and why others are skipped', async () => {
  // The blank birth of b is not nullish, so it is not replaced by the default date and has to be
  // rejected later.
  const born: Record<string, string> = { a: '1984-02-04 23:30', b: ' ', d: '1990-05-17 08:30' };
  fakePage({
    'db.getPerson': async (uid: string) =>
      uid === 'c'
        ? null
        : { uid, name: `某${uid}`, gender: 0, bornDate: born[uid] ?? '2000-01-01' },
    'db.listNotes': async (uid: string) => (uid === 'd' ? [{ note: '某d 事业好' }] : []),
  } as never);
  const rules = { settings: {}, miaoWangMap: {} };
  // With a limit of 4, e at index 4 is left out before any chart is made. Of the other four, b has
  // no birth and c no row, which leaves a and d.
  const { cases, notes, skipped } = await buildPanPatternCases(['a', 'b', 'c', 'd', 'e'], 4, rules);
  // The numbers count the charts that were made, so d is 2 although it was picked fourth.
  expect(cases.map(caseLabel)).toEqual(['1. 某a（女，1984-02-04）', '2. 某d（女，1990-05-17）']);
  // The code follows the same numbering: d is at index 1 and becomes 档案B, in the text of the note
  // too. Chart a has no notes and no entry.
  expect(notes).toMatchObject([{ uid: 'd', name: '档案B', notes: [{ text: '档案B 事业好' }] }]);
  // Those beyond the limit come first, then the others as picked. Without a row, c goes by its
  // uid.
  expect(skipped.map(({ name, reason }) => `${name}：${reason}`)).toEqual([
    '某e：超过单次上限 4 张',
    '某b：缺少完整生辰，无法排盘',
    'c：档案不存在',
  ]);
  // The blanks around the question must not reach the prompt.
  const { question, meta } = patternOrder(cases, ' 财运？ ', notes);
  expect(question).toMatch(/^我选了 2 张命盘[^]+\n\n另外我想特别关注：财运？$/);
  expect(JSON.parse(meta ?? '')).toMatchObject({
    cases: [
      { uid: 'a', name: '某a', bornDate: '1984-02-04 23:30', board: expect.any(String) },
      { uid: 'd', name: '某d', bornDate: '1990-05-17 08:30', board: expect.any(String) },
    ],
  });
});

test('a stored summary has the charts of then, and an older one those that may be the same', async () => {
  const rules = { settings: {}, miaoWangMap: {} };
  // Reassigned below. The fake reads the variable at each call, so later reads see the edited
  // person.
  let row = { uid: 'a', name: '张三', gender: 1, bornDate: '1984-02-04 23:30', dateType: 'EN' };
  fakePage({ 'db.getPerson': async () => row, 'db.listNotes': async () => [] } as never);
  const { cases } = await buildPanPatternCases(['a'], 1, rules);
  const { meta } = patternOrder(cases, '', []);
  const [{ uid, name, bornDate, board }] = JSON.parse(meta ?? '').cases;
  // Has just these four fields, so the gender, for one, has to come from the person's present row.
  const older = JSON.stringify({ cases: [{ uid, name, bornDate, board }] });
  const read = async (caseJson: string | null) => {
    const { parties, first } = await patternOfChat({ caseJson }, rules);
    return [first?.bornDate, first?.gender, parties[0]?.reported];
  };
  // The stored board comes back as `reported`.
  expect(await read(meta)).toEqual([bornDate, 'male', board]);
  expect(await read(older)).toEqual([bornDate, 'male', undefined]);
  // The board of a double hour is the same.
  row = { ...row, bornDate: '1984-02-04 23:50' };
  expect(await read(older)).toEqual([row.bornDate, 'male', undefined]);
  // So is that of the same birth in the other calendar.
  row = { ...row, dateType: 'CN', bornDate: '1984-01-03 23:30' };
  expect(await read(older)).toEqual([row.bornDate, 'male', undefined]);
  // Another gender and another double hour give another board. The full record still yields the
  // chart of then, while the older one no longer finds a match and has no `first`.
  row = { ...row, dateType: 'EN', gender: 0, bornDate: '1984-02-04 14:30' };
  expect(await read(meta)).toEqual([bornDate, 'male', board]);
  expect(await read(older)).toEqual([undefined, undefined, undefined]);
});

test('a title names at most three persons', () => {
  // Months count from 0, so this is 2 January.
  const day = new Date(2026, 0, 2);
  expect(buildPanPatternTitle(['甲', '乙', '丙'], day)).toBe('多盘总结 · 甲、乙、丙 · 2026-01-02');
  expect(buildPanPatternTitle(['甲', '乙', '丙', '丁'], day)).toBe(
    '多盘总结 · 甲、乙、丙 等 4 张 · 2026-01-02',
  );
});
