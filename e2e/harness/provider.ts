import { createServer } from 'node:http';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeEach } from 'vitest';

/** One request as the provider got it. */
export interface Received {
  path: string;
  headers: IncomingMessage['headers'];
  body: Record<string, unknown>;
}

/** How the provider answers. Without any of these fields it gives its usual answer. */
export interface Behaviour {
  /** Selects the requests by their body; without it, the behaviour applies to all. */
  when?: (body: Record<string, unknown>) => boolean;
  status?: number;
  /** The body of the response, sent unchanged. */
  reply?: string;
  contentType?: string;
  /** Takes the request and never answers. */
  silent?: boolean;
  /** Closes the connection after this many events of the stream. */
  breaksAfter?: number;
}

export const ANSWER = { reasoning: ['先看', '命宫。'], text: ['命宫', '有紫微，', '宜稳。'] };

const MODELS = {
  data: [
    { id: 'star-large', display_name: 'Star Large', context_length: 64000 },
    { id: 'star-small', max_output_tokens: 4096 },
    { id: 'star-old' },
  ],
};

type Protocol = 'chat/completions' | 'responses' | 'messages';

/**
 * Starts a local AI provider for all tests of a file. It speaks all three protocols and records the
 * requests it gets. Each test begins with its usual answers.
 */
export async function startProvider() {
  const received: Received[] = [];
  let behaviours: Behaviour[] = [];

  const server = createServer((request, response) => {
    void answer(request, response);
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const chunks: Buffer[] = [];
    for await (const chunk of request) chunks.push(chunk as Buffer);
    const body = JSON.parse(Buffer.concat(chunks).toString() || '{}') as Record<string, unknown>;
    const path = request.url ?? '';
    received.push({ path, headers: request.headers, body });
    const { status, reply, contentType, silent, breaksAfter } =
      behaviours.find(({ when }) => !when || when(body)) ?? {};
    if (silent) return;
    if (reply !== undefined || status) {
      response.writeHead(status ?? 200, { 'Content-Type': contentType ?? 'application/json' });
      response.end(reply ?? '');
      return;
    }
    if (path.includes('/models')) {
      response.end(JSON.stringify(MODELS));
      return;
    }
    const protocol = /(chat\/completions|responses|messages)$/.exec(path)?.[0] as Protocol;
    if (!body.stream) {
      response.end(JSON.stringify(WHOLE[protocol]));
      return;
    }
    response.writeHead(200, { 'Content-Type': 'text/event-stream' });
    for (const [place, event] of STREAMED[protocol].entries()) {
      if (place === breaksAfter) {
        response.destroy();
        return;
      }
      response.write(event);
      await new Promise((resolve) => setTimeout(resolve, 2));
    }
    response.end();
  }

  /** The first behaviour that fits a request applies; without any, the usual answers return. */
  function behave(...next: Behaviour[]): void {
    behaviours = next;
    received.length = 0;
  }
  beforeEach(() => behave());
  afterAll(async () => {
    server.closeAllConnections();
    await new Promise((resolve) => server.close(resolve));
  });

  return {
    baseUrl: `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1`,
    received,
    behave,
  };
}

const event = (data: object, name?: string) =>
  `${name ? `event: ${name}\n` : ''}data: ${JSON.stringify(data)}\n\n`;
const typed = (type: string, data: object) => event({ type, ...data }, type);

const STREAMED: Record<Protocol, string[]> = {
  'chat/completions': [
    event({ choices: [{ delta: { role: 'assistant', content: '' } }] }),
    ...ANSWER.reasoning.map((text) => event({ choices: [{ delta: { reasoning_content: text } }] })),
    ...ANSWER.text.map((text) => event({ choices: [{ delta: { content: text } }] })),
    event({ choices: [{ delta: {}, finish_reason: 'length' }] }),
    'data: [DONE]\n\n',
  ],
  responses: [
    typed('response.created', { response: {} }),
    ...ANSWER.reasoning.map((delta) => typed('response.reasoning_summary_text.delta', { delta })),
    ...ANSWER.text.map((delta) => typed('response.output_text.delta', { delta })),
    typed('response.incomplete', { response: { status: 'incomplete' } }),
  ],
  messages: [
    ': open\n\n',
    typed('message_start', { message: {} }),
    ...ANSWER.reasoning.map((thinking) =>
      typed('content_block_delta', { delta: { type: 'thinking_delta', thinking } }),
    ),
    ...ANSWER.text.map((text) =>
      typed('content_block_delta', { delta: { type: 'text_delta', text } }),
    ),
    typed('message_delta', { delta: { stop_reason: 'max_tokens' } }),
    typed('message_stop', {}),
  ],
};

const text = ANSWER.text.join('');
const thought = ANSWER.reasoning.join('');

const WHOLE: Record<Protocol, object> = {
  'chat/completions': {
    choices: [{ message: { content: text, reasoning_content: thought }, finish_reason: 'stop' }],
  },
  responses: {
    output: [
      { type: 'reasoning', summary: [{ text: thought }] },
      { type: 'message', content: [{ type: 'output_text', text }] },
    ],
    status: 'completed',
  },
  messages: {
    content: [
      { type: 'thinking', thinking: thought },
      { type: 'text', text },
    ],
    stop_reason: 'end_turn',
  },
};
