/*
 * Checks the protocol layer without sending anything: addresses and headers, request bodies,
 * adaptation after a refusal, stream events, whole replies and model lists. Most tests are tables
 * with the protocol in the first column, and replies are given as literals. The Chinese messages
 * are compared word for word, so changing one in the code means changing it here.
 */
import type { AiProtocol, ChatMessage } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { readText } from '../../lib/replyText';
import { compatDesc, initialCompat, nextCompat } from './compat';
import type { SseStep } from './protocol';
import { interpretSse, parseChatResponse, parseModelList } from './reply';
import { authHeaders, buildChatBody, chatEndpoint, modelsRequest } from './request';
import { decodeSseText, splitSseBlocks } from './sse';

const COMPLETIONS = 'openai-completions';
const RESPONSES = 'openai-responses';
const MESSAGES = 'anthropic-messages';

// Slashes at the end are dropped, even two. Messages adds /v1 only where the address lacks it, in
// upper or lower case.
test.each<[AiProtocol, string, string, string]>([
  [COMPLETIONS, 'https://a/v1//', 'https://a/v1/chat/completions', 'https://a/v1/models'],
  [RESPONSES, 'https://a/v1', 'https://a/v1/responses', 'https://a/v1/models'],
  [MESSAGES, 'https://a/V1/', 'https://a/V1/messages', 'https://a/V1/models?limit=1000'],
  [MESSAGES, 'https://a', 'https://a/v1/messages', 'https://a/v1/models?limit=1000'],
])('%s at %s', (protocol, base, chat, models) => {
  expect(chatEndpoint(base, protocol)).toBe(chat);
  expect(modelsRequest(base, protocol, null).url).toBe(models);
});

test('a key with characters that no header can carry is refused with a message', () => {
  expect(authHeaders(COMPLETIONS, ' sk-1\n')).toEqual({ Authorization: 'Bearer sk-1' });
  expect(() => authHeaders(COMPLETIONS, '我的密钥')).toThrow('API Key 含有不能发送的字符');
});

/**
 * Breaks the required order in two ways: the assistant speaks first, and the user twice in a row.
 * In turns below, an opening user turn is added and the two questions are joined.
 */
const talk: ChatMessage[] = [
  { role: 'system', content: '规则' },
  { role: 'assistant', content: '在' },
  { role: 'user', content: '一' },
  { role: 'user', content: '二' },
];

const system = talk[0];
const turns = [
  { role: 'user', content: '（继续上文）' },
  { role: 'assistant', content: '在' },
  { role: 'user', content: '一\n\n二' },
];

// User and assistant take turns, beginning with the user.
test.each<[AiProtocol, number | undefined, object]>([
  [COMPLETIONS, undefined, { messages: [system, ...turns] }],
  [COMPLETIONS, 500, { messages: [system, ...turns], max_tokens: 500 }],
  [RESPONSES, 500, { instructions: '规则', input: turns, max_output_tokens: 500 }],
  [MESSAGES, undefined, { system: '规则', messages: turns, max_tokens: 8192 }],
])('the body for %s with a limit of %s', (protocol, maxTokens, rest) => {
  // Without a limit, Completions sends none, while Messages needs one and gets the fallback of
  // 8192.
  const request = { model: 'm', messages: talk, maxTokens };
  const body = buildChatBody(protocol, request, initialCompat(protocol, maxTokens));
  expect(body).toEqual({ model: 'm', stream: true, temperature: 0.7, ...rest });
});

// The first refusal fits through 'only the default', as its 'is supported' doesn't match
// UNSUPPORTED. Only Completions has a second name for the limit, so the same refusal changes
// nothing for Responses.
test.each<[AiProtocol, number | undefined, string, string | undefined]>([
  [
    COMPLETIONS,
    undefined,
    "Only the default (1) value is supported: 'temperature'",
    '去掉 temperature',
  ],
  [COMPLETIONS, 9, 'Use max_completion_tokens instead', 'max_tokens → max_completion_tokens'],
  [RESPONSES, 9, 'Use max_completion_tokens instead', undefined],
  [RESPONSES, 9, 'unknown parameter max_output_tokens', '无'],
  [COMPLETIONS, undefined, 'max_tokens is required', '补 max_tokens=8192'],
  [RESPONSES, undefined, 'max_tokens 不能为空', '补 max_output_tokens=8192'],
  [COMPLETIONS, undefined, "This model doesn't support stream", 'stream=false（该端点不支持流式）'],
  [COMPLETIONS, undefined, 'context too long', undefined],
])('%s, limit %s, refused with "%s"', (protocol, maxTokens, refusal, change) => {
  // Here undefined means that no change fits. '无' in the table is a change all the same: the limit
  // was dropped, which compatDesc doesn't list.
  const next = nextCompat(refusal, initialCompat(protocol, maxTokens), protocol);
  expect(next && compatDesc(next)).toBe(change);
});

test('a stream is split into events, and characters that arrive in two pieces stay whole', async () => {
  // The comment and the event without data give no block. Two data lines are joined by a line
  // break, and just one blank after the colon is removed, so ' one' keeps its second. The
  // unfinished end is returned as rest.
  const { blocks, rest } = splitSseBlocks(
    ': open\r\n\r\nevent: a\r\ndata:  one\r\ndata:two\r\n\r\nevent: none\n\ndata: 3\n\ndata: ha',
  );
  expect(blocks).toEqual([{ event: 'a', data: ' one\ntwo' }, { data: '3' }]);
  expect(rest).toBe('data: ha');

  const bytes = new TextEncoder().encode('命宫');
  const pieces = new ReadableStream({
    start(stream) {
      // Each of the two characters takes 3 bytes in UTF-8, so this cut falls inside the first.
      stream.enqueue(bytes.slice(0, 2));
      stream.enqueue(bytes.slice(2));
      stream.close();
    },
  });
  let text = '';
  for await (const piece of readText(new Response(pieces))) text += piece;
  expect(text).toBe('命宫');
});

test('the service writes backslashes and line breaks escaped', () => {
  // The input ends in two backslashes and an n, which mean a backslash and a letter, not a line
  // break. Replacing every \n first would get this wrong.
  expect(decodeSseText(String.raw`一\n二\\三\\n`)).toBe('一\n二\\三\\n');
});

test.each<[AiProtocol, string | undefined, object | string, SseStep | undefined]>([
  [MESSAGES, undefined, '[DONE]', { done: true }],
  [COMPLETIONS, undefined, 'no json', undefined],
  [
    COMPLETIONS,
    undefined,
    { choices: [{ delta: { reasoning_content: '想', content: '' } }] },
    { reasoning: '想' },
  ],
  [COMPLETIONS, undefined, { choices: [{ finish_reason: 'length' }] }, { finish: 'length' }],
  [COMPLETIONS, undefined, { error: { message: '满' } }, { error: '满', done: true }],
  [RESPONSES, undefined, { type: 'response.completed' }, { done: true }],
  [RESPONSES, 'response.incomplete', {}, { done: true, finish: 'length' }],
  [
    RESPONSES,
    'response.failed',
    { response: { error: { message: '停' } } },
    { error: '停', done: true },
  ],
  [MESSAGES, 'content_block_delta', { delta: { type: 'signature_delta', text: 'x' } }, undefined],
  [MESSAGES, 'message_delta', { delta: { stop_reason: 'max_tokens' } }, { finish: 'max_tokens' }],
  [MESSAGES, 'error', {}, { error: '上游返回错误', done: true }],
])('%s, event %s: %j', (protocol, event, data, step) => {
  const text = typeof data === 'string' ? data : JSON.stringify(data);
  expect(interpretSse(protocol, { event, data: text })).toEqual(step);
});

test.each<[AiProtocol, object, object]>([
  [
    COMPLETIONS,
    {
      choices: [
        {
          message: { content: [{ type: 'thinking', thinking: '想' }, { text: '答' }] },
          finish_reason: 'length',
        },
      ],
    },
    { text: '答', reasoning: '想', truncated: true },
  ],
  [RESPONSES, { output_text: '答', output: [] }, { text: '答', reasoning: '', truncated: false }],
  [
    MESSAGES,
    { error: { message: '忙' } },
    { text: '', reasoning: '', truncated: false, error: '忙' },
  ],
])('a whole reply of %s', (protocol, json, reply) => {
  // An error comes back as a field of the reply, not as an exception.
  expect(parseChatResponse(protocol, json)).toEqual(reply);
});

test('lists of models come in several shapes', () => {
  const data = [{ id: 'a', display_name: 'A', context_length: '64000' }, { id: 'a' }, 7];
  // The second a is a duplicate, 7 is no model, and a limit of 0 is left out; the string '64000'
  // becomes a number.
  expect(parseModelList({ data, models: ['b', { name: 'c', max_tokens: 0 }] })).toEqual([
    { id: 'a', name: 'A', contextWindow: 64000 },
    { id: 'b' },
    { id: 'c' },
  ]);
  // In an object of models the key is the id, ahead of the id inside.
  expect(parseModelList({ models: { x: { id: 'other', max_output_tokens: 9 } } })).toEqual([
    { id: 'x', maxTokens: 9 },
  ]);
});
