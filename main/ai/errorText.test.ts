/*
 * Runs a table of failures through `friendlyAiErrorText` and compares the whole sentence that
 * comes back. The temporary store is there because the network branch of the official channel
 * reads `storeHost()`. `official` and `byok` build the contexts, and each row overrides only what
 * its case needs.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { tempStore } from '../db/tempStore';
import { friendlyAiErrorText } from './errorText';
import type { AiErrorContext } from './errorText';

let store: ReturnType<typeof tempStore>;
beforeAll(() => {
  store = tempStore();
});
afterAll(() => store.remove());

const official = (more: object = {}): AiErrorContext => ({ channel: 'official', ...more });
const byok = (more: object = {}): AiErrorContext => ({
  channel: 'byok',
  providerName: 'DeepSeek',
  modelId: 'deepseek-chat',
  baseUrl: 'https://api.example/v1',
  ...more,
});

// Several rows pin the order of the checks. `desk.x is not a function` with status 401 must give
// the version sentence, not the login one. `错误 module x` is Chinese, but `module` marks it as
// technical, so status 503 decides. The row with 300 characters starts with two blank lines, which
// are skipped before the cut to 120.
test.each<[unknown, AiErrorContext, string]>([
  ['HTTP 429', official({ status: 429 }), '官方 AI 服务请求被拒绝（HTTP 429），请稍后重试。'],
  ['次数用完', official({ status: 503, upstreamMessage: '次数用完' }), '次数用完'],
  [
    '错误 module x',
    official({ status: 503, upstreamMessage: '错误 module x' }),
    '官方 AI 服务暂时不可用，请稍后重试。',
  ],
  ['x', official({ status: 401 }), '登录状态已失效，请重新登录后再试。'],
  [
    new Error('Error: socket hang up'),
    official(),
    '官方 AI 服务网络异常，请稍后重试（开发/联调环境请确认后端服务已启动）。',
  ],
  [
    'desk.x is not a function',
    official({ status: 401 }),
    'AI 应用组件版本不一致，请完全退出应用后重新启动（或更新到最新版本）再试。',
  ],
  [`\n \n${'长'.repeat(300)}`, official(), `官方 AI 服务异常：${'长'.repeat(120)}`],
  ['', official(), '官方 AI 服务异常，请稍后重试。'],
  [
    '厂商「DeepSeek」未配置 API Key，请填写',
    byok(),
    '未配置「DeepSeek」API Key，请到「设置 → AI 通道」填写后重试。',
  ],
  [
    'The operation was aborted',
    byok(),
    '无法连接「DeepSeek」（https://api.example/v1）：请检查网络/代理，或确认厂商服务状态后重试。',
  ],
  ['bad', byok({ status: 400, upstreamMessage: 'bad' }), '「DeepSeek」返回错误：bad'],
  ['HTTP 418', byok({ status: 418 }), '「DeepSeek」请求被拒绝（HTTP 418）：HTTP 418'],
  ['', { channel: 'byok' }, '「所选厂商」调用失败，请检查「设置 → AI 通道」配置后重试。'],
])('%s with %j', (failure, context, sentence) => {
  expect(friendlyAiErrorText(failure, context)).toBe(sentence);
});
