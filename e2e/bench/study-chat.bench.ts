/*
 * Measures the study page under load: an answer streaming into a long conversation, the way back
 * to a stored conversation, the case picker over a large archive, and a folded panel beside a
 * qimen board. A local server stands in for the AI provider, so the speed of the stream depends on
 * no network. Conversations are stored through `desk`, and the archive is filled before the app
 * starts. Frames are recorded inside the page, since calls from outside would disturb what they
 * measure.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import type { AiProvider } from '@vondrel/bridge';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { figure, percentile } from '../../scripts/bench/figure';
import { startForTest } from '../harness';
import { appOf } from '../harness/appState';
import { fillArchive, madeUpPersons } from '../harness/archiveData';
import { folderOfTest } from '../harness/folders';
import { drawnAgain, openingTime, typeLetters } from '../harness/measure';

const LETTERS = 20_000;
const PIECE = 20;
const ANSWERS = 100;

const CHART = `\`\`\`chart\n${JSON.stringify({ type: 'bar', xAxis: ['春', '夏'], series: [[1, 2]] })}\n\`\`\`\n\n`;
const SECTION = `## 流年细看\n\n${'命宫见**紫微**，三方会照，宜稳中求进。'.repeat(8)}\n\n- 先看大限\n- 再看流年\n\n| 宫 | 星 |\n| --- | --- |\n| 命 | 紫微 |\n\n`;
/**
 * The sections add up to more than `LETTERS`, so the cut gives exactly 20,000 characters and may
 * fall in the middle of a section.
 */
const ANSWER = (CHART + SECTION.repeat(200)).slice(0, LETTERS);

/** A provider that writes quickly, as the fastest models do. */
async function startWriter() {
  const server = createServer((_request, response) => {
    response.writeHead(200, { 'Content-Type': 'text/event-stream' });
    // Not awaited: the request handler returns at once, and the pieces follow from this function
    // until the stream is ended.
    void (async () => {
      for (let at = 0; at < ANSWER.length; at += PIECE) {
        const delta = { content: ANSWER.slice(at, at + PIECE) };
        response.write(`data: ${JSON.stringify({ choices: [{ delta }] })}\n\n`);
        // A pause after every second piece. The answer has 1,000 pieces, so 500 pauses of 8 ms
        // stretch it over at least four seconds.
        if (at % (2 * PIECE) === 0) await pause(8);
      }
      response.end('data: [DONE]\n\n');
    })();
  });
  // Port 0 lets the system choose a free one. Its number is known once the server listens, so the
  // address is read after this wait.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const baseUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1`;
  return { baseUrl, close: () => server.close() };
}

test('a long answer in a long conversation', async () => {
  const writer = await startWriter();
  const app = await startForTest();
  const page = await app.page();
  await page.evaluate(
    async ([baseUrl, answers, text]) => {
      // With a smaller context window the page would report that the conversation is too long.
      const models = [{ id: 'm', contextWindow: 1_000_000 }];
      const provider = { id: 'w', name: 'W', baseUrl, requiresKey: false, models };
      await desk.aiConfig.save({
        version: 1,
        providers: [{ ...provider, protocol: 'openai-completions' } as AiProvider],
        default: { providerId: 'w', modelId: 'm' },
      });
      await desk.byok.agree('w', baseUrl);
      await desk.db.setSetting('ai.channel', 'byok');
      await desk.db.setSetting('ai.compact.enabled', '0');
      const { id } = await desk.chatHistory.create('study_interpret', '长谈');
      for (let i = 0; i < answers; i++) {
        await desk.chatHistory.saveMsg(id, 'user', `第 ${i} 问`);
        await desk.chatHistory.saveMsg(id, 'assistant', text);
      }
    },
    [writer.baseUrl, ANSWERS, CHART + SECTION.repeat(3)] as const,
  );
  // Settings and messages were written behind the page's back; loading it again makes it start
  // from them.
  await page.reload();
  await (await appOf(page)).evaluate(({ actions }) => actions.setPage('study'));
  // Each of the 100 rounds stored a question and an answer, so 200 messages must be on the page
  // before anything is measured.
  await page.waitForFunction((count) => {
    return document.querySelectorAll('.study-msg').length === count;
  }, 2 * ANSWERS);
  await page.waitForTimeout(500);

  let letters: number[] = [];
  const redrawn = await drawnAgain(page, '.study-msg', async () => {
    await page.locator('.study-input').focus();
    // The letters stay in the field. They are the question that Enter sends further down.
    letters = (await typeLetters(page, '问'.repeat(60))).work;
  });

  await page.evaluate(() => {
    const times: number[] = [];
    // `frames` is also a built-in property of `window`, which browsers allow to be replaced like
    // this.
    Object.assign(window, { frames: times });
    const note = (time: number) => {
      times.push(time);
      requestAnimationFrame(note);
    };
    requestAnimationFrame(note);
  });
  await page.keyboard.press('Enter');
  // `getByRole` would search all messages again and again, and slow the measured page down.
  await page.waitForFunction(() => document.querySelector('.study-composer .btn-primary'), null, {
    polling: 200,
    timeout: 120_000,
  });
  const frames = await page.evaluate(() => (window as unknown as { frames: number[] }).frames);
  const shown = await page.locator('.study-msg').last().locator('.study-md').textContent();
  await app.quit();
  writer.close();

  // Differences between neighbouring frames: times of 0, 16 and 50 give waits of 16 and 34. The
  // index belongs to the shortened list, so `frames[i]` is the frame before `time`.
  const waits = frames.slice(1).map((time, i) => time - frames[i]!);
  figure('the longest frame while an answer streams', Math.max(...waits), 'ms', 50);
  figure('the same, 95th percentile', percentile(waits, 0.95), 'ms', 17);
  figure('a letter typed in the conversation', percentile(letters, 0.5), 'ms', 8);
  console.log(`messages drawn again for 60 letters: ${redrawn}`);
  expect([redrawn, letters.length]).toEqual([0, 60]);
  // Rendering takes the Markdown signs away, so half the length is enough. The check fails if the
  // wait above ended long before the answer did.
  expect(shown?.length).toBeGreaterThan(LETTERS / 2);
});

/** The longest frame after the page was opened, until its conversation has been there for a while. */
async function longestFrameOfVisit(page: Page, messages: number): Promise<number> {
  const app = await appOf(page);
  return app.evaluate(async ({ actions }, count) => {
    const wait = (ms: number) => new Promise((done) => setTimeout(done, ms));
    // Each visit begins on the home page, with half a second to settle, so the work of leaving the
    // conversation isn't counted.
    actions.setPage('home');
    await wait(500);
    const times: number[] = [];
    let isOver = false;
    const note = () => {
      times.push(performance.now());
      if (!isOver) requestAnimationFrame(note);
    };
    requestAnimationFrame(note);
    // Some frames must be recorded before the switch, or a long first frame would have no earlier
    // one to be measured from.
    await wait(50);
    actions.setPage('study');
    while (document.querySelectorAll('.study-msg').length < count) await wait(5);
    await wait(500);
    // Stops the recording. The function runs nine times in the same page, and each loop left
    // running would add to the work of the next.
    isOver = true;
    return Math.max(...times.slice(1).map((time, i) => time - times[i]!));
  }, messages);
}

test.each([
  [200, 55],
  [2000, 420],
])('the way back to a conversation of %i messages', async (messages, limit) => {
  const app = await startForTest();
  const page = await app.page();
  // One answer for every two messages, of one to four sections, and a chart in every twentieth.
  // For 200 messages this makes 100 answers with five charts.
  const answers = Array.from({ length: messages / 2 }, (_, i) => {
    return (i % 20 === 0 ? CHART : '') + SECTION.repeat(1 + (i % 4));
  });
  await page.evaluate(async (texts) => {
    const { id } = await desk.chatHistory.create('study_interpret', '长谈');
    for (const [i, text] of texts.entries()) {
      await desk.chatHistory.saveMsg(id, 'user', `第 ${i} 问`);
      await desk.chatHistory.saveMsg(id, 'assistant', text);
    }
  }, answers);
  const frames: number[] = [];
  // The first visit doesn't count, because it also loads the page.
  for (let run = 0; run < 9; run++) frames.push(await longestFrameOfVisit(page, messages));
  await app.quit();
  const longest = percentile(frames.slice(1), 0.5);
  figure(`the longest frame on the way back to ${messages} messages`, longest, 'ms', limit);
});

test('the case picker with 10,000 persons', async () => {
  const userData = folderOfTest();
  // The archive has to be in the folder before the app opens it.
  fillArchive(userData, madeUpPersons(10_000));
  const app = await startForTest({ userData });
  const page = await app.page();
  await (await appOf(page)).evaluate(({ actions }) => actions.setPage('study'));
  await page.locator('.study-input').waitFor();
  const times: number[] = [];
  for (let run = 0; run < 8; run++) {
    times.push(await openingTime(page.locator('.study-tools > button').last(), '.case-line'));
    // Closes the picker, so that the next run opens it anew. The first opening is part of the
    // median and is also reported by itself below.
    await page.keyboard.press('Escape');
  }
  await app.quit();
  figure(
    'from the click to the case picker with 10,000 persons',
    percentile(times, 0.5),
    'ms',
    300,
  );
  figure('the first time', times[0]!, 'ms', 300);
});

test('a folded panel beside a qimen board', async () => {
  const app = await startForTest();
  const page = await app.page();
  await (
    await appOf(page)
  ).evaluate(({ actions }) => {
    actions.addQimenTab({ askTime: '2026-02-10 10:30' });
    actions.setPage('qimen');
  });
  const next = page.getByRole('button', { name: '下一局' });
  const steps = async () => {
    await next.waitFor();
    const times = await next.evaluate(async (button: HTMLElement) => {
      const taken: number[] = [];
      for (let step = 0; step < 40; step++) {
        await new Promise((done) => setTimeout(done, 20 + Math.random() * 30));
        const start = performance.now();
        button.click();
        // A timer without a wait for a frame: this takes the work that the click causes in
        // scripts, not the painting.
        await new Promise((done) => setTimeout(done));
        taken.push(performance.now() - start);
      }
      return taken;
    });
    return percentile(times, 0.5);
  };
  // The first 40 steps are a warm-up, and their result is dropped.
  await steps();
  const without = await steps();
  const entry = page.getByRole('button', { name: 'AI 研习（可注入书籍与技能）' });
  await entry.click();
  await page.locator('.study-input').waitFor();
  // The second click on the same button folds the panel again, after its input has shown that it
  // was really open.
  await entry.click();
  const folded = await steps();
  await app.quit();
  figure('work for 下一局 before the panel was opened', without, 'ms');
  // The folded panel may cost 15 percent plus one millisecond, so 10 ms may become 12.5. The extra
  // millisecond keeps a very small base from making the limit too tight.
  figure('the same with the panel folded', folded, 'ms', without * 1.15 + 1);
});
