/*
 * Measures how long a piece of an AI answer takes from the provider to the page. A local server
 * plays the provider and streams 200 pieces, 5 ms apart, whose content is the time of sending. The
 * page subtracts that from its own time on arrival. The server must be listening before the app is
 * given its port.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, test } from 'vitest';
import { figure } from '../../scripts/bench/figure';
import { startForTest } from '../harness';

const PIECES = 200;

test('a piece of an answer reaches the page', async () => {
  /** Each piece contains the time at which it was sent. */
  const provider = createServer((_request, response) => {
    response.writeHead(200, { 'Content-Type': 'text/event-stream' });
    let left = PIECES;
    const timer = setInterval(() => {
      // timeOrigin plus now() gives the time since 1970 with fractions of a millisecond, so two
      // processes on one machine can compare it.
      const content = `${performance.timeOrigin + performance.now()} `;
      response.write(`data: ${JSON.stringify({ choices: [{ delta: { content } }] })}\n\n`);
      if (--left > 0) return;
      clearInterval(timer);
      response.end('data: [DONE]\n\n');
    }, 5);
  }).listen(0, '127.0.0.1');
  await new Promise((resolve) => provider.once('listening', resolve));
  const app = await startForTest();
  const page = await app.page();
  const took = await page.evaluate(
    async (port) => {
      await desk.aiConfig.save({
        version: 1,
        providers: [
          {
            id: 'near',
            name: '',
            protocol: 'openai-completions',
            baseUrl: `http://127.0.0.1:${port}`,
            requiresKey: false,
            models: [{ id: 'm' }],
          },
        ],
        default: { providerId: 'near', modelId: 'm' },
      });
      await desk.byok.agree('near', `http://127.0.0.1:${port}`);
      const times: number[] = [];
      // Listens before the question is sent, so that the first pieces aren't missed. An event
      // other than delta ends the wait.
      const ended = new Promise<void>((resolve) =>
        desk.ai.onEvent(({ name, data }) => {
          const now = performance.timeOrigin + performance.now();
          if (name === 'delta') times.push(now - Number(data));
          else resolve();
        }),
      );
      await desk.ai.chat({
        scene: '',
        channel: 'byok',
        messages: [{ role: 'user', content: '一' }],
      });
      await ended;
      return times.toSorted((a, b) => a - b);
    },
    (provider.address() as AddressInfo).port,
  );
  await app.quit();
  provider.close();
  // Pieces that were joined on the way would make this number smaller.
  expect(took).toHaveLength(PIECES);
  figure('a piece of an answer, on its way', took[PIECES / 2]!, 'ms', 5);
  // Of 200 sorted times, index 190 is the 95th percentile.
  figure('the slowest of twenty', took[Math.floor(PIECES * 0.95)]!, 'ms');
});
