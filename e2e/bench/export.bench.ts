/*
 * Times the PDF export of a made-up conversation, from the request in the page to its answer. The
 * HTML is put together in the test, handed over with a screenshot as the chart image, and exported
 * three times to the same path. The slowest run is reported, and the file must not be empty.
 */
import { statSync } from 'node:fs';
import path from 'node:path';
import { expect, test } from 'vitest';
import { figure } from '../../scripts/bench/figure';
import { startForTest } from '../harness';
import { folderOfTest } from '../harness/folders';

const TURNS = 100;
const CHARTS = 10;

test('a long conversation with charts as PDF', async () => {
  const app = await startForTest();
  const page = await app.page();
  const folder = folderOfTest();
  const filePath = path.join(folder, 'chat.pdf');

  // Each bar ends at y = 150, whatever its height: bar 23 starts at 115 and is 35 high.
  const bars = Array.from(
    { length: 24 },
    (_, n) =>
      `<rect x="${n * 28}" y="${n * 5}" width="20" height="${150 - n * 5}" fill="#3b73d8"/>`,
  ).join('');
  const chart = `<svg viewBox="0 0 680 160" width="680" height="160">${bars}</svg>`;
  const answer = `<h3>论命宫</h3><p>${'紫微在午，府相朝垣，主其人稳重。'.repeat(30)}</p>
<table><tbody>${'<tr><td>命宫</td><td>紫微</td></tr>'.repeat(4)}</tbody></table>`;
  // Even turns are questions, odd ones answers. A chart goes to turns 1, 11, 21 and so on to 91,
  // which makes ten. `TURNS / CHARTS` must stay even, or some of those turns would be questions
  // and lose their chart.
  const turns = Array.from({ length: TURNS }, (_, n) => {
    const body =
      n % 2 === 0 ? '<p>今年如何？</p>' : answer + (n % (TURNS / CHARTS) === 1 ? chart : '');
    const kind = n % 2 === 0 ? 'turn-user' : 'turn-ai';
    return `<section class="turn ${kind}"><div class="turn-body">${body}</div></section>`;
  });
  const plate = `data:image/png;base64,${(await page.screenshot()).toString('base64')}`;

  const times: number[] = [];
  for (let run = 0; run < 3; run++) {
    // The answer to the save dialog is laid down before the export asks for a path.
    app.boxes.answer('saveFile', filePath);
    const start = performance.now();
    await page.evaluate((request) => desk.export.run(request), {
      format: 'pdf' as const,
      title: '研习对话',
      charts: [{ dataUrl: plate }],
      bodyHtml: turns.join(''),
      scene: 'study',
    });
    times.push(performance.now() - start);
  }
  expect(statSync(filePath).size).toBeGreaterThan(0);
  await app.quit();

  figure('100 turns with ten charts as PDF', Math.max(...times), 'ms', 5000);
});
