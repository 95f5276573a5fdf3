/*
 * Draws on the board with pointer and keys and judges much of the result by its pixels, decoding
 * saved files, the shared picture, the clipboard and screenshots and counting exact colours in
 * them. The panel is opened before a test if it is not on screen. Drawings, the chosen tool and
 * colour and the open charts carry over, so the order of the tests matters: the blue shapes of the
 * first one are what the shared and the copied picture are searched for, and the restart clears
 * them. `saveAs` prepares the answer of the file box, presses the button and returns what the box
 * was asked.
 */
import path from 'node:path';
import type { Locator } from 'playwright-core';
import sharp from 'sharp';
import { beforeEach, expect, test } from 'vitest';
import { appOf } from '../harness/appState';
import { letReadClipboard } from '../harness/clipboard';
import { folderOfFile } from '../harness/folders';
import { app, page, restart, startForFile } from '../harness/forFile';
import { openChart } from '../harness/openChart';

const picture = path.join(folderOfFile(), 'picture.png');
startForFile({ begin: () => openChart(page) });
beforeEach(async () => {
  // The panel usually stays open from one test to the next, so the button is pressed only when
  // there is no panel.
  if (!(await panel().isVisible())) await button('画板').click();
});

/**
 * Names must match exactly, because 画板 is also part of 关闭画板.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const panel = () => page.locator('.draw-panel');
const tool = (name: string) => panel().getByRole('button', { name, exact: true });
const canvas = () => page.locator('.drawing > canvas');

async function boxOf(target: Locator) {
  const box = await target.boundingBox();
  if (!box) throw new Error('Not on screen');
  return box;
}

/** Drags the pointer through these points of the canvas. */
async function drag(...points: (readonly [x: number, y: number])[]) {
  // Points count from the upper left corner of the canvas in pixels of the page, and may lie
  // outside it. The button goes down at the first point and up after the last.
  const { x, y } = await boxOf(canvas());
  for (const [i, [dx, dy]] of points.entries()) {
    await page.mouse.move(x + dx, y + dy, { steps: 4 });
    if (i === 0) await page.mouse.down();
  }
  await page.mouse.up();
}

/** How many pixels of a picture have this colour. */
async function pixels(file: string | Buffer, [red, green, blue]: readonly number[]) {
  // Without alpha a pixel is three bytes, which is why the loop steps by three. Blended pixels at
  // the edge of a stroke do not match the exact colour, so the tests ask for a minimum and not for
  // an exact number.
  const { data } = await sharp(file).removeAlpha().raw().toBuffer({ resolveWithObject: true });
  let count = 0;
  for (let i = 0; i < data.length; i += 3) {
    if (data[i] === red && data[i + 1] === green && data[i + 2] === blue) count++;
  }
  return count;
}
const BLUE = [0, 0, 255] as const;

async function drawLine() {
  await tool('直线').click();
  await drag([600, 300], [700, 300]);
}

async function movePanelTo(x: number, y: number) {
  const head = await boxOf(panel().locator('header'));
  await page.mouse.move(head.x + 20, head.y + 10);
  await page.mouse.down();
  await page.mouse.move(x + 20, y + 10, { steps: 3 });
  await page.mouse.up();
}

async function saveAs(file: string | undefined) {
  // The answer must be ready before the click opens the box. `undefined` stands for a user who
  // closes it.
  app.boxes.answer('saveFile', file);
  const before = app.boxes.asked.length;
  // The button ignores clicks until the previous picture is finished.
  await page.locator(':root:not([data-picture])').waitFor();
  await tool('保存截图').click();
  await expect.poll(() => app.boxes.asked.length).toBe(before + 1);
  return app.boxes.asked.at(-1)?.args[0] as { defaultPath: string };
}

test('the saved part contains an arrow and a text, but not the panel', async () => {
  await tool('#0000FF').click();
  await tool('箭头').click();
  await drag([150, 150], [300, 260]);
  await tool('文字').click();
  const { x, y } = await boxOf(canvas());
  await page.mouse.click(x + 180, y + 330);
  await page.keyboard.type('看这里');
  await page.keyboard.press('Enter');
  await tool('裁剪').click();
  // The selection is 300 by 300 pixels of the page.
  await drag([100, 100], [400, 400]);
  // The panel now covers the selected part.
  await movePanelTo(x + 120, y + 60);

  const { defaultPath } = await saveAs(undefined);
  expect(defaultPath).toMatch(/^紫微斗数_裁剪_\d{14}\.png$/);
  // A cancelled box keeps the selection, so the button still offers 保存截图. After a real save it
  // says 保存屏幕 again.
  await expect.poll(() => tool('保存截图').count()).toBe(1);

  await saveAs(picture);
  await expect.poll(() => tool('保存屏幕').count()).toBe(1);
  const { width, height } = await sharp(picture).metadata();
  // The picture has two pixels for each pixel of the page.
  expect([width, height]).toEqual([600, 600]);
  // These areas are in pixels of the picture: subtract 100 for the corner of the selection, then
  // double. The arrow from (150, 150) to (300, 260) becomes (100, 100) to (400, 320), inside the
  // first area. The text clicked at (180, 330) starts near (160, 460), inside the second.
  const parts = [
    { left: 80, top: 80, width: 360, height: 260 },
    { left: 150, top: 410, width: 140, height: 60 },
  ];
  for (const part of parts) {
    expect(await pixels(await sharp(picture).extract(part).toBuffer(), BLUE)).toBeGreaterThan(60);
  }
  // This is the colour of a swatch in the panel, which must not be in the picture.
  expect(await pixels(picture, [255, 0, 255])).toBe(0);
});

/** How many blue pixels the shared picture of the board has. */
async function sharedBlue(): Promise<number> {
  await button('分享').click();
  const preview = await page.locator('.share-preview').getAttribute('src');
  await button('取消').click();
  // The preview is a data URL, and the part after the comma is the picture in base64.
  return pixels(Buffer.from(preview!.split(',')[1]!, 'base64'), BLUE);
}

test('the shared picture of a board has the drawing on it', async () => {
  expect(await sharedBlue()).toBeGreaterThan(300);
});

test('copying puts a picture on the clipboard, and our address as text', async () => {
  await letReadClipboard(page);
  await page.keyboard.press('Control+c');
  await page.getByText('已复制到剪贴板', { exact: true }).waitFor();
  const { text, png } = await page.evaluate(async () => {
    const [item] = await navigator.clipboard.read();
    const bytes = await (await item!.getType('image/png')).arrayBuffer();
    const text = await (await item!.getType('text/plain')).text();
    // The bytes leave the page as an array of plain numbers and are made into a buffer again on
    // this side.
    return { text, png: [...new Uint8Array(bytes)] };
  });
  expect(text).toBe('https://www.vondrel.example');
  expect(await pixels(Buffer.from(png), BLUE)).toBeGreaterThan(300);

  // Enter closes the message about the copy. Only then can Escape reach the drawing and bring up
  // the question about clearing it.
  await page.keyboard.press('Enter');
  await page.getByRole('dialog').waitFor({ state: 'detached' });

  // The second Escape answers the question and must not ask again.
  await page.keyboard.press('Escape');
  await page.getByText('确定要清除所有标注吗？').waitFor();
  await page.keyboard.press('Escape');
  expect(await page.getByRole('dialog').count()).toBe(0);
  // Escape on the question means no, so the drawing is still there to be undone.
  expect(await tool('撤销').isEnabled()).toBe(true);
});

test('after a restart the panel is where it was, and the drawing is gone', async () => {
  // The first test dragged the panel away, so this position was chosen by hand and has to be
  // remembered over the restart.
  const before = await boxOf(panel());
  await tool('关闭画板').click();
  await restart();
  await button('画板').click();
  expect(await boxOf(panel())).toEqual(before);
  expect(await tool('撤销').isDisabled()).toBe(true);
});

test('a double click selects a shape for moving, and a right click deletes it', async () => {
  const isRedAt = async (dx: number, dy: number) => {
    const { x, y } = await boxOf(canvas());
    // A square of 8 by 8 pixels around the point leaves room for a small shift of the line.
    const clip = { x: x + dx - 4, y: y + dy - 4, width: 8, height: 8 };
    return (await pixels(await page.screenshot({ clip }), [255, 0, 0])) > 0;
  };
  await drawLine();
  const { x, y } = await boxOf(canvas());
  await page.mouse.dblclick(x + 650, y + 300);
  // The line runs from 600 to 700 at height 300, so the double click takes its middle and the drag
  // moves it down by 40. Red must then be found at 340 and no longer at 300.
  await drag([650, 300], [650, 340]);
  await page.keyboard.press('Escape');
  await expect.poll(() => isRedAt(650, 340)).toBe(true);
  expect(await isRedAt(650, 300)).toBe(false);
  // The click is 160 pixels below the moved line, so it does not have to hit the shape. Nothing is
  // left to undo after it.
  await page.mouse.click(x + 700, y + 500, { button: 'right' });
  expect(await tool('撤销').isDisabled()).toBe(true);
});

test('Ctrl+Z does not remove a text that is being edited', async () => {
  const { x, y } = await boxOf(canvas());
  await drawLine();
  await tool('文字').click();
  await page.mouse.click(x + 600, y + 400);
  await page.keyboard.type('甲');
  await page.keyboard.press('Enter');
  await page.mouse.dblclick(x + 605, y + 395);
  expect(await page.getByLabel('标注文字').inputValue()).toBe('甲');
  // There are two shapes, the line and the text, yet a single 撤销 at the end empties the drawing.
  // Ctrl+Z has taken the line by then, and the text open in the editor is the one shape left.
  await page.keyboard.press('Control+z');
  await page.keyboard.press('Control+z');
  await page.getByLabel('标注文字').fill('乙');
  await page.keyboard.press('Enter');
  await tool('撤销').click();
  expect(await tool('撤销').isDisabled()).toBe(true);
});

test('a selection that reaches beyond the board is cut off at its edge', async () => {
  await tool('裁剪').click();
  // The drag ends far above and left of the board, so the selection stops at 0 on both axes. That
  // leaves 100 by 80 pixels of the page, or 200 by 160 in the picture.
  await drag([100, 80], [-400, -400]);
  await saveAs(picture);
  await expect.poll(() => tool('保存屏幕').count()).toBe(1);
  const { width, height } = await sharp(picture).metadata();
  expect([width, height]).toEqual([200, 160]);
});

test('saving a picture finishes the text that is still being typed', async () => {
  await tool('文字').click();
  await tool('#0000FF').click();
  const { x, y } = await boxOf(canvas());
  await page.mouse.click(x + 600, y + 500);
  await page.keyboard.type('甲乙丙');
  app.boxes.answer('saveFile', picture);
  const before = app.boxes.asked.length;
  // Enter has not been pressed, so the text is still in its input field when saving begins.
  await page.keyboard.press('Control+s');
  await expect.poll(() => app.boxes.asked.length).toBe(before + 1);
  await page.getByLabel('标注文字').waitFor({ state: 'detached' });
  expect(await tool('撤销').isEnabled()).toBe(true);
  // The file already exists from an earlier test, so the check repeats until the new picture with
  // the blue text has replaced it.
  await expect.poll(() => pixels(picture, BLUE)).toBeGreaterThan(60);
  // The dashed frame around the drawing is only on the page.
  const corner = sharp(picture).extract({ left: 0, top: 0, width: 40, height: 40 }).removeAlpha();
  // `stats` describes the input of sharp and not the result of `extract`, so the corner is first
  // written out and read again. A deviation of 0 in every channel means one even colour, without a
  // piece of the frame.
  const { channels } = await sharp(await corner.png().toBuffer()).stats();
  expect(channels.map(({ stdev }) => stdev)).toEqual([0, 0, 0]);
});

test('each tab has its own drawing, and the chosen tool stays the same', async () => {
  await drawLine();
  await tool('矩形').click();
  await openChart(page, { name: '李四' });
  await expect.poll(() => tool('撤销').isDisabled()).toBe(true);
  expect(await tool('矩形').getAttribute('aria-pressed')).toBe('true');
  // 张三 is the chart with the line, so its 撤销 becomes usable again on return, while 李四 had nothing
  // to undo.
  await page.locator('.tabbar').getByText('张三').click();
  await expect.poll(() => tool('撤销').isEnabled()).toBe(true);
});

test('关闭画板 on one board keeps the drawing on another', async () => {
  const show = (name: string) => page.locator('.tabbar').getByText(name).click();
  await show('李四');
  await expect.poll(() => tool('撤销').isDisabled()).toBe(true);
  // This builds on the two tabs of the test before. The panel is closed on 李四 only: on 张三 it must
  // still be open, with the line there to undo.
  await tool('关闭画板').click();
  await panel().waitFor({ state: 'detached' });
  await show('张三');
  await expect.poll(() => tool('撤销').isEnabled()).toBe(true);
  await show('李四');
  await button('画板').click();
  await show('张三');
  await expect.poll(() => tool('撤销').isEnabled()).toBe(true);
});

test.each(['hour', 'client'])('a picture never shows the board of another %s', async (what) => {
  const copy = await tool('复制').elementHandle();
  const state = await appOf(page);
  // The click and the change of board happen in one function inside the page, so nothing can
  // finish in between. Two separate calls from here would leave the copy time to complete before
  // the board changes.
  await state.evaluate(
    ({ actions, store }, { copy: pressed, what: changed }) => {
      const { tabs, activeTab } = store.get();
      (pressed as HTMLElement).click();
      if (changed === 'hour') actions.adjustActiveHour(2);
      else actions.setActiveTabId(tabs.find((tab) => tab !== activeTab)!.id);
    },
    { copy, what },
  );
  await page.getByText('截图时盘面换成了另一张').waitFor();
  // The message must be closed, or it would lie above the page in the following test.
  await button('确定').click();
});

test('a drawing is still there after a look at another page', async () => {
  await drawLine();
  const state = await appOf(page);
  await state.evaluate(({ actions }) => actions.setPage('home'));
  await panel().waitFor({ state: 'detached' });
  await state.evaluate(({ actions }) => actions.setPage('chart'));
  await expect.poll(() => tool('撤销').isEnabled()).toBe(true);
});

test('a frame stays on its star when a panel opens, and on its text when the board scrolls', async () => {
  const frame = async (target: Locator) => {
    await tool('#FF0000').click();
    await tool('矩形').click();
    const { x, y, width, height } = await boxOf(target);
    // The rectangle is drawn 4 pixels outside the target on each side.
    await page.mouse.move(x - 4, y - 4);
    await page.mouse.down();
    await page.mouse.move(x + width + 4, y + height + 4, { steps: 4 });
    await page.mouse.up();
  };
  /** Looks for red pixels at the left edge of the frame. */
  const isFramed = async (target: Locator) => {
    const { x, y, height } = await boxOf(target);
    // The left edge of the frame is at x − 4, and this strip from x − 6 to x − 2 lies across it.
    // Half the height keeps it clear of the upper corner, and the position is measured anew each
    // time because the target moves.
    const clip = { x: x - 6, y: y + height / 2, width: 4, height: 4 };
    return (await pixels(await page.screenshot({ clip }), [255, 0, 0])) > 0;
  };
  await page.setViewportSize({ width: 1024, height: 700 });
  await openChart(page, { name: '王五' });
  const star = page.locator('[data-star=天同]');
  await frame(star);
  const before = await boxOf(star);
  await page.getByText('解析', { exact: true }).click();
  await expect.poll(async () => (await boxOf(star)).x).toBeLessThan(before.x - 50);
  await expect.poll(() => isFramed(star)).toBe(true);

  await openChart(page, { name: '王五', shushu: 'char8' });
  const text = page.getByText('纳音', { exact: true });
  await frame(text);
  const { x, y } = await boxOf(text);
  // The wheel scrolls what is under the pointer, so the pointer is put on the board first.
  await page.mouse.move(x, y - 100);
  await page.mouse.wheel(0, 120);
  await expect.poll(async () => (await boxOf(text)).y).toBeLessThan(y - 50);
  await expect.poll(() => isFramed(text)).toBe(true);
  // The window size outlasts the test, so it is put back for the tests that follow.
  await page.setViewportSize({ width: 1460, height: 905 });
});

test('the saved picture of a scrolling board has no scroll bar', async () => {
  await page.setViewportSize({ width: 1024, height: 700 });
  await openChart(page, { name: '赵六', shushu: 'char8' });
  // A file name of its own keeps an older picture from passing the check.
  const file = path.join(folderOfFile(), 'scrolling.png');
  app.boxes.answer('saveFile', file);
  await tool('保存屏幕').click();
  const { width } = await boxOf(canvas());
  // Twenty pixels of the picture are the last ten of the page at the right edge, where a scroll
  // bar would be. The file may not exist at first, and the poll below tries again until it can be
  // read.
  const bar = { left: 2 * width - 20, top: 0, width: 20, height: 600 };
  const edge = () => sharp(file).extract(bar).removeAlpha().png().toBuffer();
  await expect
    .poll(async () => (await sharp(await edge()).stats()).channels.map(({ stdev }) => stdev))
    .toEqual([0, 0, 0]);
  await page.setViewportSize({ width: 1460, height: 905 });
});

test('a dialog above the page gets keys and clicks before the drawing does', async () => {
  const entry = page.getByRole('navigation').getByRole('button', { name: '排盘' });
  const group = page.getByRole('dialog', { name: '排盘' });
  await entry.click();
  // Drawings are still on the boards, but Escape must close the dialog and not ask about clearing
  // them. The click on 六爻 must likewise reach the dialog and not the canvas.
  await page.keyboard.press('Escape');
  await group.waitFor({ state: 'detached' });
  await entry.click();
  await group.getByRole('button', { name: '六爻' }).click();
  await page.getByText('六爻工作区暂无卦盘').waitFor();
});
