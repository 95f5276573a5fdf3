/*
 * Checks which plan a case gets, with each plan flattened to a string for comparison.
 */
import { expect, test } from 'vitest';
import { studyPlatePlan } from './studyPlatePlan';

// A text wins over `system`, so the second hexagram row is not a Zi Wei board.
test.each([
  [undefined, 'none'],
  [{ qimenText: ' 局 ', liuyaoText: '卦' }, 'text qimen 局'],
  [{ liuyaoText: '卦', system: 'ziwei' }, 'text liuyao 卦'],
  [{ system: 'qimen', qimenText: ' ' }, 'none'],
  [{ system: 'bazi' }, 'none'],
  [{ system: 'bazi', baziFacts: {} }, 'bazi'],
  [{ name: '张三' }, 'none'],
])('%j shows %s', (studied, shown) => {
  const plan = studyPlatePlan(studied);
  expect(plan.kind === 'text' ? `text ${plan.system} ${plan.text}` : plan.kind).toBe(shown);
});
