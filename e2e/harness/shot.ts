/*
 * Takes a screenshot of one page of the application from the command line. The arguments are
 * checked before anything starts. Then come the service, the application, the login, the page with
 * its skin, the steps, `--eval` and at last the picture. Once both run, the `finally` block ends
 * them even after a failed step. An error is printed as a plain message and gives exit code 1.
 */
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { parseArgs } from 'node:util';
import type { Page } from 'playwright-core';
import type { PageKey } from '../../renderer/src/app';
import { startApp } from './app';
import { appOf } from './appState';
import { signIn, startOnline } from './online';

const USAGE = `npm run shot -- <page> <file.png> [options]
  <page>             index, float-window, answers, or a page of the main window such as library
  --size 1460x905    of the window
  --skin <id>        the skin to put on first
  --eval "js"        run in the page before the picture is taken; may return a promise
  --steps <file>     one step a line, done in order:
                       click <selector>        type <selector> => <text>    press <key>
                       hover <selector>        wait <selector or ms>        eval <js>
                       shot <file.png>         answer <box> <json>          # a remark
  --login <number>   sign in first; 13900000000 is a researcher, any other a new account
  --data <folder>    a user-data folder to keep; a new one each time unless given`;

/** Pages with a document of their own; `answers` shows any text as an answer. */
const ENTRIES = ['float-window', 'answers'];

/** Starts the application, opens a page and saves a screenshot of it. */
async function shoot(): Promise<void> {
  const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: {
      size: { type: 'string', default: '1460x905' },
      skin: { type: 'string' },
      eval: { type: 'string' },
      steps: { type: 'string' },
      login: { type: 'string' },
      data: { type: 'string' },
    },
  });
  const [name, file] = positionals;
  // A missing or unreadable number becomes 0 or NaN, and the next line refuses both: `1460` alone
  // gives a height of 0 and prints the usage.
  const [width = 0, height = 0] = values.size.split('x').map(Number);
  if (!name || !file || !width || !height) throw new Error(USAGE);

  const userData = values.data && path.resolve(values.data);
  const service = await startOnline({ folder: userData && path.join(userData, 'service') });
  const app = await startApp({ userData, env: service.env });
  try {
    if (values.login) await signIn(await app.page(), service, values.login);
    const page = await openPage(await app.page(), name, values.skin);
    page.on('pageerror', (error) => console.error(`Error in the page: ${error.message}`));
    await page.setViewportSize({ width, height });
    await settle(page);
    if (values.steps)
      for (const line of readFileSync(values.steps, 'utf8').split(/\r?\n/)) await step(page, line);
    if (values.eval) console.log((await page.evaluate(values.eval)) ?? '');
    await settle(page);
    await page.screenshot({ path: file });
    console.log(path.resolve(file));
  } finally {
    await app.quit();
    await service.close();
    // The log is read after the quit, so that complaints from the ending are shown, too.
    const complaints = app
      .log()
      .split('\n')
      .filter((line) => /error|错误|失败/i.test(line));
    if (complaints.length > 0) console.error(complaints.join('\n'));
  }

  async function step(page: Page, line: string): Promise<void> {
    // `  click  .tab ` gives the verb `click` and the rest `.tab`. An empty line or one that
    // begins with `#` doesn't match, so it has no verb and is skipped.
    const [, verb, rest = ''] = /^\s*(\w+)\s*(.*?)\s*$/.exec(line) ?? [];
    if (!verb) return;
    if (verb === 'click') await page.click(rest);
    else if (verb === 'hover') await page.hover(rest);
    else if (verb === 'press') await page.keyboard.press(rest);
    else if (verb === 'eval') console.log((await page.evaluate(rest)) ?? '');
    else if (verb === 'type') {
      // `type #name => 张三` fills `#name` with 张三. Without an arrow the text is empty, which clears
      // the field.
      const [selector = '', text = ''] = rest.split(/\s*=>\s*/);
      await page.fill(selector, text);
    } else if (verb === 'wait') {
      // Digits alone are milliseconds; anything else is a selector to wait for.
      if (/^\d+$/.test(rest)) await page.waitForTimeout(Number(rest));
      else await page.waitForSelector(rest);
    } else if (verb === 'shot') {
      await settle(page);
      await page.screenshot({ path: rest });
    } else if (verb === 'answer') {
      const [, box = '', answer = 'null'] = /^(\w+)\s*(.*)$/.exec(rest) ?? [];
      app.boxes.answer(box as Parameters<typeof app.boxes.answer>[0], JSON.parse(answer));
    } else throw new Error(`Unknown step: ${line}`);
  }
}

async function openPage(main: Page, name: string, skin: string | undefined): Promise<Page> {
  if (skin) {
    // The script is sent as text, so JSON.stringify puts the id in quotes and escapes it. The page
    // is then loaded again to start with the stored skin.
    await main.evaluate(`desk.db.setSetting('app.skin', ${JSON.stringify(skin)})`);
    await main.reload();
  }
  if (ENTRIES.includes(name)) await main.goto(`https://app.invalid/${name}.html`);
  else if (name !== 'index') {
    const app = await appOf(main);
    await app.evaluate(({ actions }, key) => actions.setPage(key), name as PageKey);
  }
  return main;
}

/** Waits until the page has not changed for 200 ms, but no longer than 3 seconds. */
async function settle(page: Page): Promise<void> {
  // Each change starts the 200 ms anew. The timer of 3 seconds is never reset, so a page that
  // keeps changing can't hold up the picture, but it starts only when the fonts are ready.
  await page.evaluate(`document.fonts.ready.then(() => new Promise((done) => {
    let quiet = setTimeout(done, 200);
    setTimeout(done, 3000);
    new MutationObserver(() => {
      clearTimeout(quiet);
      quiet = setTimeout(done, 200);
    }).observe(document, { subtree: true, childList: true, attributes: true, characterData: true });
  }))`);
}

await shoot().catch((error: Error) => {
  // Setting the exit code instead of calling process.exit lets pending output be written first.
  console.error(error.message);
  process.exitCode = 1;
});
