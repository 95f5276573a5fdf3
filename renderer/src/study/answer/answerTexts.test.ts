import { bookTitle, ensureBookDisclaimer } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { friendlyAiError } from './friendlyAiError';

const remote = (text: string) =>
  new Error(`Error invoking remote method 'ai:chat': Error: ${text}`);

test.each([
  [remote('请先登录'), '请先登录'],
  [remote('boom'), 'AI 服务尚未就绪。请完全退出应用，重新启动后再试。'],
  ["Cannot find module 'x'", 'AI 服务暂时不可用。请完全退出应用，重新启动后再试。'],
  ['read ECONNRESET', 'AI 服务连接失败：请检查网络后重试。'],
  ['502 Bad Gateway', 'AI 服务暂时不可用，请稍后重试。'],
  ['invalid token', '登录状态已失效，请重新登录后再试。'],
  ['at most 8192 completion tokens', 'AI 服务异常：at most 8192 completion tokens'],
  ['token limit exceeded', 'token limit exceeded'],
  ['429 Too Many Requests', '429 Too Many Requests'],
  ['请求失败\n  detail', 'AI 服务异常：请求失败'],
  [{}, 'AI 服务异常，请稍后重试。'],
])('%s is shown as %s', (failure, text) => {
  expect(friendlyAiError(failure)).toBe(text);
});

test('an answer that used books gets its disclaimer only once', () => {
  expect(bookTitle('《周易》')).toBe('《周易》');
  const told = ensureBookDisclaimer('宜稳。\n', ['周易', '滴天髓']);
  expect(told).toBe(
    '宜稳。\n\n声明：以上分析基于《周易》《滴天髓》相关文献与星曜结构，结合您提供的命盘数据作出。命理研习仅供传统文化参考，不构成任何人生决策建议。',
  );
  for (const said of [told, '', '以上仅供学习参考。', '以上僅供學習參考。']) {
    expect(ensureBookDisclaimer(said, ['周易'])).toBe(said);
  }
  expect(ensureBookDisclaimer('宜稳。', [''])).toBe('宜稳。');
  expect(ensureBookDisclaimer('宜稳。', [' '])).toContain('基于本地参考资料相关文献');
});
