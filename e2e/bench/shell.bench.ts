/*
 * Measures the shell around the application: its start compared with that of a bare browser, the
 * cost of messages between page and main process, and the memory of the idle main process. The
 * starts are timed from this process to the first paint in the browser, with both ends given as
 * wall-clock time. The message test runs a fixture in place of the application, which is built
 * once before the tests.
 */
import { execFileSync } from 'node:child_process';
import path from 'node:path';
import { test } from 'vitest';
import { figure, percentile } from '../../scripts/bench/figure';
import { findBrowser } from '../../shell/src/browser/find';
import { WebView } from '../../shell/src/browser/webView';
import { startForTest } from '../harness';
import { buildFixture } from '../harness/fixture';
import { folderOfTest } from '../harness/folders';

const fixture = await buildFixture();

/**
 * Time origin plus the start of the paint entry gives milliseconds since 1970, comparable with
 * `Date.now()` in this process. `buffered` also delivers a paint that happened before the observer
 * was made.
 */
const PAINTED = `new Promise((done) => new PerformanceObserver((list) =>
  done(performance.timeOrigin + list.getEntries()[0].startTime)).observe({ type: 'paint', buffered: true }))`;

/** Milliseconds until the browser alone has painted an empty page. */
async function bareStart(profileDir: string): Promise<number> {
  const start = Date.now();
  const look = { title: 'empty', backgroundColor: '#F5F6FA' };
  const webView = new WebView({
    browser: findBrowser() ?? '',
    profileDir,
    headless: true,
    ...look,
  });
  const page = await webView.openPage({ width: 1460, height: 905 });
  // `%23` is the number sign of the colour; written plainly it would start the fragment and cut
  // the document short.
  await page.send('Page.navigate', { url: 'data:text/html,<body bgcolor=%23F5F6FA>' });
  // This fails while the browser replaces its first document with ours, so it is tried again.
  const ask = (): Promise<number> =>
    page
      .send<{ result: { value: number } }>('Runtime.evaluate', {
        expression: PAINTED,
        awaitPromise: true,
        returnByValue: true,
      })
      .then(({ result }) => result.value, ask);
  // The start was taken before the browser was launched, so the difference covers the launch as
  // well as the page.
  const painted = await ask();
  await webView.end();
  return painted - start;
}

async function appStart(userData: string): Promise<number> {
  const start = Date.now();
  const app = await startForTest({ userData });
  const painted = await (await app.page()).evaluate(PAINTED);
  await app.quit();
  return Number(painted) - start;
}

test('from the start to the first painted page', async () => {
  const folder = folderOfTest();
  const bare: number[] = [];
  const app: number[] = [];
  for (let run = 0; run < 6; run++) {
    // The two starts take turns, so a change in the load of the machine touches both series alike.
    const times = [await bareStart(path.join(folder, 'bare')), await appStart(folder)] as const;
    // The first run doesn't count, because it creates the profiles and the database.
    if (run > 0) {
      bare.push(times[0]);
      app.push(times[1]);
    }
  }
  const [reference, median] = [percentile(bare, 0.5), percentile(app, 0.5)];
  figure('bare browser, empty page painted', reference, 'ms');
  // The limit moves with the machine: if the bare browser needs 400 ms, the application may take
  // 800.
  figure('application, first page painted', median, 'ms', 2 * reference);
});

test('messages', async () => {
  const app = await startForTest({ entry: fixture });
  const page = await app.page();
  // `request` is source text placed between the parentheses of the call, so `'echo', [1]` runs as
  // `port.request('echo', [1])`.
  const timed = (runs: number, request: string) =>
    page.evaluate(`(async () => {
      const times = [];
      for (let run = 0; run < ${runs}; run++) {
        const start = performance.now();
        await port.request(${request});
        times.push(performance.now() - start);
      }
      return times;
    })()`) as Promise<number[]>;
  // These 200 times are thrown away; they warm up both sides before the 1,000 that count.
  await timed(200, `'echo', [1]`);
  figure('a request and its answer', percentile(await timed(1000, `'echo', [1]`), 0.5), 'ms', 1);
  figure('an answer of 5 MB', percentile(await timed(7, `'large', [5e6]`), 0.5), 'ms', 1000);
  await app.quit();
});

test('memory of the idle main process', async () => {
  const app = await startForTest();
  await app.page();
  await new Promise((resolve) => setTimeout(resolve, 3000));
  // The equals sign after `rss` suppresses the header, which leaves a bare number of kilobytes.
  // 102400 would be reported as 100 MB.
  const kilobytes = execFileSync('ps', ['-o', 'rss=', '-p', String(app.pid)], { encoding: 'utf8' });
  figure('main process when idle', Number(kilobytes) / 1024, 'MB', 120);
  await app.quit();
});
