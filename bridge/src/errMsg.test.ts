/*
 * Checks how failures of several kinds, from Error objects to plain strings and undefined, become
 * one sentence for the user.
 */
import { expect, test } from 'vitest';
import { errMsg } from './errMsg';

const REMOTE = "Error invoking remote method 'caseCategory.add': ";

// Only one "Error: " is removed, so a second one stays, as does a name like SqliteError. If
// nothing remains behind the prefix, the general sentence appears.
test.each([
  [new Error(`${REMOTE}Error: 分类名不能为空`), '分类名不能为空'],
  [new Error('Uncaught (in promise) Error: 分组不存在'), '分组不存在'],
  [`${REMOTE}SqliteError: no such table: x`, 'SqliteError: no such table: x'],
  ['Error: Error: 两层', 'Error: 两层'],
  [new Error(`${REMOTE}Error: 未登录，请先登录`), '请先登录'],
  ['登录态已失效，请重新登录', '登录态已失效，请重新登录'],
  [new Error('未登录 (network)'), '请先登录'],
  [new TypeError('fetch failed'), '网络异常，请检查网络后重试'],
  ['Request TIMEOUT after 30 s', '网络异常，请检查网络后重试'],
  ['摘要生成超时', '摘要生成超时'],
  [`${REMOTE}Error: `, '操作失败，请稍后重试'],
  [undefined, '操作失败，请稍后重试'],
])('%s is shown as a sentence', (failure, sentence) => {
  expect(errMsg(failure)).toBe(sentence);
});
