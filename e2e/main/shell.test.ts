/*
 * Tests the browser shell on its own, with a small fixture as the application: messages, links,
 * keys, windows, captures, printing and the shell's own address scheme. Requests go from the page
 * through `port` by way of `ask` and `askBytes`, and the tests compare the answers, the state of
 * the page or what the application has noted. They share one application and one page, so a test
 * that opens a second window closes it again, because others count the pages. Lists that the
 * application keeps also grow from test to test, which is why some tests compare with an earlier
 * reading.
 */
import { once } from 'node:events';
import { createServer } from 'node:net';
import type { AddressInfo } from 'node:net';
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs';
import sharp from 'sharp';
import { expect, test } from 'vitest';
import { letReadClipboard } from '../harness/clipboard';
import { buildFixture } from '../harness/fixture';
import { app, page, startForFile } from '../harness/forFile';

// The fixture must be built before the application can start, hence the `await` at the top level.
startForFile({ entry: await buildFixture() });

/** Sends a request from the page, through the `port` that its preload script has set. */
const ask = <T>(name: string, ...args: unknown[]) =>
  page.evaluate(`port.request(${JSON.stringify(name)}, ${JSON.stringify(args)})`) as Promise<T>;

/** The same for byte arrays, which leave the page as plain arrays. */
async function askBytes(name: string, ...args: unknown[]): Promise<Buffer> {
  // The arguments become source text by way of JSON, so this suits plain values. Undefined, NaN
  // and byte arrays would be changed, and the next test therefore creates them inside the page.
  const call = `port.request(${JSON.stringify(name)}, ${JSON.stringify(args)})`;
  return Buffer.from((await page.evaluate(`${call}.then((bytes) => [...bytes])`)) as number[]);
}

test('plain data arrives as it was sent, byte arrays and gaps included', async () => {
  // JSON alone would turn NaN and the undefined list item into null. The text holds a quote and a
  // line separator, which need escaping inside a script, and the key `$shell` must come back as
  // ordinary data.
  const kinds = await page.evaluate(`(async () => {
    const sent = { bytes: new Uint8Array([0, 128, 255]), list: [1, undefined, null], number: NaN };
    const back = await port.request('echo', [{ ...sent, text: '甲\\u2028"', $shell: 'bytes' }]);
    return [
      back.bytes instanceof Uint8Array && [...back.bytes],
      back.list.map(String), String(back.number), back.text, back.$shell,
    ];
  })()`);
  expect(kinds).toEqual([[0, 128, 255], ['1', 'undefined', 'null'], 'NaN', '甲\u2028"', 'bytes']);
  // Two characters repeated a million times give 2e6. The length alone is returned, so Playwright
  // need not carry the text out of the page.
  const large = await page.evaluate(
    `port.request('echo', ['甲"'.repeat(1e6)]).then((t) => t.length)`,
  );
  expect(large).toBe(2e6);
});

test('a failing handler reaches the page with its message', async () => {
  await expect(ask('fail', '坏了')).rejects.toThrow(
    "Error invoking remote method 'fail': TypeError: 坏了",
  );
  // A request without a handler must be rejected too; otherwise the page would wait for ever.
  await expect(ask('nobody')).rejects.toThrow("No handler registered for 'nobody'");
});

test('messages and events keep their order', async () => {
  await page.evaluate(`for (let n = 1; n <= 50; n++) port.send('tell', [n])`);
  const numbers = Array.from({ length: 50 }, (_, index) => index + 1);
  // `send` gives no answer to wait for. This request goes out after the fifty messages and must
  // find them all handled, so no polling is needed.
  expect(await ask('heard')).toEqual(numbers);
  // The listener is in place before `push` asks for the events, so the first one cannot be missed.
  // It removes itself at number 50.
  const events = await page.evaluate(`new Promise((done) => {
    const seen = [];
    const stop = port.on('n', (n) => { seen.push(n); if (n === 50) { stop(); done(seen); } });
    port.request('push', ['n', 50]);
  })`);
  expect(events).toEqual(numbers);
});

test('links never leave the page; their addresses are passed to the application', async () => {
  await page.click('#link');
  await page.click('#blank');
  await page.click('#link', { modifiers: ['Control'] });
  await page.evaluate(`window.open('https://elsewhere.example/script')`);
  await page.evaluate(`location.href = 'https://elsewhere.example/script-link'`);
  // The names show which attempt each address came from; `page` appears twice because the plain
  // click and the one with Control use the same link. The order is checked as well.
  await expect
    .poll(() => ask('outside'))
    .toEqual(
      ['page', 'blank', 'page', 'script', 'script-link'].map(
        (name) => `https://elsewhere.example/${name}`,
      ),
    );
  // These keys would reload the page, go back or open a window in an ordinary browser. Address and
  // page count must stay as they were.
  for (const key of ['F5', 'Control+r', 'Alt+ArrowLeft', 'Control+n', 'Control+t'])
    await page.keyboard.press(key);
  expect(page.url()).toBe('https://app.invalid/index.html');
  expect(app.pages()).toHaveLength(1);
});

test('browser keys cannot close, print or zoom the page, and editing keys still work', async () => {
  // The listeners note whether an event was already refused when it reached them, so Control+w is
  // recorded as "refused w" and a plain w as "w".
  await page.evaluate(`(() => {
    window.heard = [];
    const hear = (event) =>
      heard.push((event.defaultPrevented ? 'refused ' : '') + (event.key ?? event.type));
    addEventListener('keydown', hear);
    addEventListener('wheel', hear);
  })()`);
  // `splice(0)` empties the list while reading it, so each check sees what has come since the last
  // one.
  const heard = () => page.evaluate('heard.splice(0)') as Promise<string[]>;
  for (const key of ['Control+w', 'Control+Shift+P', 'Control+=', 'F12', 'Shift+Escape'])
    await page.keyboard.press(key);
  // Playwright presses Control and Shift as keys of their own, and these entries are filtered out.
  expect((await heard()).filter((key) => !/^(Control|Shift)$/.test(key))).toEqual(
    ['w', 'P', '=', 'F12', 'Escape'].map((key) => `refused ${key}`),
  );
  for (const key of ['Escape', 'w', 'Delete']) await page.keyboard.press(key);
  expect(await heard()).toEqual(['Escape', 'w', 'Delete']);
  await page.mouse.wheel(0, 10);
  await expect.poll(heard).toEqual(['wheel']);
  await page.keyboard.down('Control');
  await page.mouse.wheel(0, 10);
  // Control with the wheel would zoom the page. The list may also hold the Control key itself, so
  // the check looks for one entry and not for an exact list.
  await expect.poll(heard).toContain('refused wheel');
  await page.keyboard.up('Control');
});

test.each([
  'about:blank',
  '/nowhere.html',
  `URL.createObjectURL(new Blob(['<p>foreign'], { type: 'text/html' }))`,
])('no address leads out of the page: %s', async (address) => {
  const before = await ask('outside');
  // The blob row is an expression that must run in the page, where its address is made; the other
  // rows are quoted as plain strings.
  const url = address.startsWith('URL') ? address : JSON.stringify(address);
  await page.evaluate(`void (location.href = ${url})`);
  await page.evaluate(`void window.open(${url})`);
  // An answer shows that the page is still alive and its port still works after both attempts.
  expect(await ask('echo', '甲')).toBe('甲');
  expect(page.url()).toBe('https://app.invalid/index.html');
  // Unlike links to other sites, these addresses are dropped and not passed to the application.
  expect(await ask('outside')).toEqual(before);
});

test('no connection is made for a dropped link or a preconnect hint', async () => {
  let reached = 0;
  // The count rises as soon as a connection opens, so a preconnect that never sends a request is
  // noticed too.
  const server = createServer((socket) => {
    reached++;
    socket.destroy();
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`;
  await page.evaluate(`document.head.insertAdjacentHTML('beforeend',
    '<link rel="preconnect" href="${address}">')`);
  // The drag is sent through the DevTools protocol, so the browser itself handles the drop as it
  // would a real one; events made by a script in the page would not trigger that.
  const session = await page.context().newCDPSession(page);
  const data = {
    items: [{ mimeType: 'text/uri-list', data: address }],
    dragOperationsMask: 1,
  };
  async function drop(x: number, y: number) {
    for (const type of ['dragEnter', 'dragOver', 'drop'] as const)
      await session.send('Input.dispatchDragEvent', { type, x, y, data });
  }
  await drop(50, 20);
  // The browser would also open a link that is dropped on a read-only field.
  const field = page.locator('#field');
  await field.evaluate((input: HTMLInputElement) => (input.readOnly = true));
  const { x, y } = (await field.boundingBox())!;
  await drop(x + 5, y + 5);
  await field.evaluate((input: HTMLInputElement) => (input.readOnly = false));
  // A window for the link would have opened before this one, and would have connected by now.
  const next = await app.newWindow(() => ask('open', { width: 500, height: 400 }));
  await next.title();
  await next.close({ runBeforeUnload: true });
  // Closing with `runBeforeUnload` does not wait until the page is gone, hence the polling.
  await expect.poll(() => app.pages().length).toBe(1);
  await session.detach();
  server.close();
  expect(reached).toBe(0);
});

test('a page can fetch from no other site, read no clipboard and use no WebRTC', async () => {
  // Each refusal is turned into a word, so the three results can be compared as one list.
  const rights = await page.evaluate(`(async () => [
    await fetch('https://elsewhere.example/').then(() => 'answered', () => 'refused'),
    await navigator.permissions.query({ name: 'clipboard-read' }).then(({ state }) => state),
    typeof RTCPeerConnection,
  ])()`);
  expect(rights).toEqual(['refused', 'denied', 'undefined']);
});

test('a message that is too long is refused, and the next one arrives', async () => {
  // Each of these characters takes three bytes in UTF-8, so the 5e7 of them come to 150 million
  // bytes.
  const refused = page.evaluate(`port.request('echo', ['甲'.repeat(5e7)])`);
  await expect(refused).rejects.toThrow('内容太长，无法处理');
  // Here the request itself is short, so it is the answer that is too long.
  await expect(ask('noise', 75e6)).rejects.toThrow('内容太长，无法处理');
  expect(await ask('echo', '甲')).toBe('甲');
});

test('messages from a frame inside the page are ignored', async () => {
  await page.evaluate(`(() => {
    const frame = document.createElement('iframe');
    frame.name = 'inner';
    frame.srcdoc = '<p>foreign';
    document.body.append(frame);
  })()`);
  const frame = await page.waitForSelector('iframe').then((element) => element.contentFrame());
  const before = await ask<unknown[]>('heard');
  // The frame calls the binding directly, in the way the port does.
  const session = await page.context().newCDPSession(page);
  await session.send('Runtime.addBinding', { name: '__shellSend' });
  // Without this check the test could pass merely because the frame has no such function to call.
  expect(await frame?.evaluate(`typeof __shellSend`)).toBe('function');
  await frame?.evaluate(`__shellSend('0 tell\\n[["foreign"]]')`);
  // The request is answered after the frame's message was sent, so an accepted message would show
  // up as an extra entry.
  expect(await ask('heard')).toEqual(before);
  await session.detach();
});

test('a second window has its own position, size and id', async () => {
  // The wait for the new page surrounds the request, so the window cannot open unnoticed.
  const second = await app.newWindow(() => ask('open', { x: 120, y: 90, width: 500, height: 400 }));
  expect(await second.title()).toBe('试 <b>');
  const shape = `[innerWidth, innerHeight, screenX, screenY, new URLSearchParams(location.search).get('q')]`;
  // The window gets its bounds after it opens, hence the polling. The query must arrive decoded,
  // with its space and Chinese characters.
  await expect.poll(() => second.evaluate(shape)).toEqual([500, 400, 120, 90, '甲 乙']);
  const [first, other] = [await ask('who'), await second.evaluate(`port.request('who', [])`)];
  expect(other).not.toBe(first);
  expect(await ask('focused')).toBe(other);
  // A window that is made too small grows back to its minimum size.
  const session = await second.context().newCDPSession(second);
  const { windowId } = (await session.send('Browser.getWindowForTarget')) as { windowId: number };
  // 200 by 200 is below the minimum, so the size must return to 400 by 300.
  await session.send('Browser.setWindowBounds', { windowId, bounds: { width: 200, height: 200 } });
  await expect.poll(() => second.evaluate('[innerWidth, innerHeight]')).toEqual([400, 300]);
  // A page cannot keep its window from closing.
  await second.evaluate(`addEventListener('beforeunload', (event) => event.preventDefault())`);
  // `runBeforeUnload` makes the page's handler run. A plain `close` would skip it and prove
  // nothing about a page that objects.
  await second.close({ runBeforeUnload: true });
  await expect.poll(() => app.pages().length).toBe(1);
});

test('a rectangle is captured as it is displayed', async () => {
  // The rectangle spans x from 90 to 110 and y from 40 to 60, across the corner of a red area: its
  // first pixel is red and its last one white.
  const png = sharp(await askBytes('capture', { x: 90, y: 40, width: 20, height: 20 }));
  // Without the alpha channel each pixel takes three bytes, so the first and last three bytes are
  // the two corner pixels.
  const { data, info } = await png.removeAlpha().raw().toBuffer({ resolveWithObject: true });
  expect([info.width, info.height]).toEqual([20, 20]);
  expect([...data.subarray(0, 3)]).toEqual([255, 0, 0]);
  expect([...data.subarray(-3)]).toEqual([255, 255, 255]);
});

test('a document far higher than a screen is captured whole', async () => {
  const html =
    '<body style="margin:0"><div style="height:19990px"></div><div style="height:10px;background:#00f">';
  const png = sharp(await askBytes('tall', html, 20000));
  const { width, height } = await png.metadata();
  expect([width, height]).toEqual([600, 20000]);
  // This strip covers rows 19985 to 19994. The blue part starts at 19990, so the strip begins
  // white and ends blue; a picture cut off or repeated at screen height would fail here.
  const last = await png
    .extract({ left: 0, top: 19985, width: 1, height: 10 })
    .removeAlpha()
    .raw()
    .toBuffer();
  expect([...last.subarray(0, 3), ...last.subarray(-3)]).toEqual([255, 255, 255, 0, 0, 255]);
});

test('a document prints to A4 with page numbers in its footer', async () => {
  const pdf = await askBytes('pdf', '<p style="break-after:page">one<p>two', {
    footerTemplate:
      '<div style="font-size:9px"><span class="pageNumber"></span>/<span class="totalPages"></span></div>',
  });
  const document = await getDocument({ data: new Uint8Array(pdf) }).promise;
  expect(document.numPages).toBe(2);
  const first = await document.getPage(1);
  // PDF sizes are in points, 72 to the inch: 595 / 72 * 25.4 is 209.9, which rounds to the 210 mm
  // of A4.
  const millimetres = first.view.map((points: number) => Math.round((points / 72) * 25.4));
  expect(millimetres).toEqual([0, 0, 210, 297]);
  const { items } = await first.getTextContent();
  // The footer is real text in the PDF, so "1/2" follows the "one" of the first page.
  expect(items.map((item) => ('str' in item ? item.str : '')).join('')).toBe('one1/2');
});

test('printing fails when the document crashes while it loads', async () => {
  // The wait starts before the request, so the hidden page cannot open unnoticed.
  const opened = page.context().waitForEvent('page');
  // The expectation is attached now and awaited at the end, so the rejection already has a handler
  // when the crash comes.
  const printed = expect(ask('pdf', '<img src="vdkb://pack/never">', {})).rejects.toThrow(
    'PAGE_CRASHED',
  );
  const hidden = await opened;
  // 'commit' returns once the document begins to arrive; waiting for the load to finish would miss
  // the moment under test.
  await hidden.waitForURL('https://document.invalid/*', { waitUntil: 'commit' });
  const session = await page.context().newCDPSession(hidden);
  // A crashed page may never reply, so the command is not awaited and its error is dropped.
  session.send('Page.crash').catch(() => {});
  await printed;
});

test('text, HTML and a picture go to the clipboard in one write', async () => {
  await ask('copy', { x: 0, y: 0, width: 10, height: 10 });
  await letReadClipboard(page);
  // A separate write for each form would replace the one before, so finding all three in one item
  // shows that they were written together.
  const forms = await page.evaluate(`navigator.clipboard.read().then(async ([item]) =>
    [item.types, await (await item.getType('text/plain')).text(), (await item.getType('image/png')).size > 0])`);
  expect(forms).toEqual([
    expect.arrayContaining(['text/plain', 'text/html', 'image/png']),
    '甲',
    true,
  ]);
});

test('pictures and fetch can load addresses of our own scheme', async () => {
  const served = await page.evaluate(`(async () => {
    const image = new Image();
    image.src = 'vdkb://pack/a%20b/plate.svg';
    await image.decode();
    const [found, missing] = await Promise.all([fetch('vdkb://pack/x'), fetch('vdkb://pack/missing')]);
    return [image.naturalWidth, found.headers.get('content-type'), missing.status];
  })()`);
  // A missing file is answered with status 404, so `fetch` resolves and the page can read the
  // status.
  expect(served).toEqual([30, 'image/svg+xml', 404]);
});

test('addresses of our own scheme never open as pages', async () => {
  await page.evaluate(`(() => {
    const frame = document.createElement('iframe');
    frame.src = '/.scheme?url=vdkb://pack/x.svg';
    document.body.append(frame);
  })()`);
  await page.evaluate(`location.href = '/.scheme?url=vdkb://pack/x.svg'`);
  expect(await ask('echo', '甲')).toBe('甲');
  expect(page.url()).toBe('https://app.invalid/index.html');
  // The frame may exist, but it must not show the scheme's address.
  expect(page.frames().filter((frame) => frame.url().includes('.scheme'))).toEqual([]);
});

test('a page takes no input while its native box is open', async () => {
  const field = page.locator('#field');
  await field.focus();
  // Clears the field, types, and reads what got through; an empty result means that the keys were
  // blocked.
  const typed = async () => {
    await field.fill('');
    await page.keyboard.type('lost');
    return field.inputValue();
  };
  // The answer is a function, so its check runs while the box is still open; the box closes when
  // it returns.
  app.boxes.answer('openFile', async () => {
    // The box may open before the browser has blocked the page's input, hence the polling.
    await expect.poll(typed).toBe('');
    return '/tmp/甲.txt';
  });
  expect(await ask('choose')).toBe('/tmp/甲.txt');
  // The last attempt left the field empty, so "kept" stands alone if typing works again and
  // nothing held back arrives late.
  await page.keyboard.type('kept');
  expect(await field.inputValue()).toBe('kept');
});
