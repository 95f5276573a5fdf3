/*
 * Checks that the text of a qimen board reaches the document without its internal codes.
 */
import { expect, test } from 'vitest';
import { qimenPlateHtml } from './plateHtml';

test('the text of a qimen board shows its rules without codes', () => {
  const facts = [
    '节气：冬至（2026-12-22 04:50，距 10 天）',
    '取局法：拆补法（CHAIBU）',
    '中宫寄宫：寄坤2宫（默认）（kun2）',
    '旺衰：star_9（奇门专用旺相休囚废）｜星 旺相废休囚',
  ].join('\n');
  // The `>` and `<` show that this text fills its whole element.
  expect(qimenPlateHtml(facts)).toContain(
    '>节气：冬至（2026-12-22 04:50，距 10 天）\n取局法：拆补法\n中宫寄宫：寄坤2宫（默认）\n' +
      '旺衰：奇门专用旺相休囚废｜星 旺相废休囚<',
  );
});
