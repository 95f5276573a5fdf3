import { readFileSync } from 'node:fs';
import path from 'node:path';
import { PICTURE_DENSITY } from '@vondrel/bridge';
import { buildLiuYaoChart } from '@vondrel/liuyao';
import sharp from 'sharp';
import { expect, test } from 'vitest';
import { appOf, dialogsOf } from '../harness/appState';
import { app, page, restart, startForFile } from '../harness/forFile';
import { openChart, setSetting } from '../harness/openChart';

startForFile();

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
/** Sorted, because notes that were changed within one second have no fixed order. */
const notes = async () => (await page.locator('.note-card > p').allTextContents()).toSorted();
const typed = () => page.getByLabel('批注', { exact: true }).and(page.locator('textarea'));

async function write(text: string, confirm = '添加批注') {
  await typed().fill(text);
  await button(confirm).click();
}

test('notes can be added once the chart is saved, and are there after a restart', async () => {
  await openChart(page);
  await button('批注').click();
  await page.getByText('该命盘尚未保存').waitFor();
  await button('立即保存并继续').click();
  await write('命宫贪狼\n化忌入田宅');
  await write(' 第二条 ');
  await expect.poll(notes).toEqual(['命宫贪狼\n化忌入田宅', '第二条']);

  const linkOf = (text: string, name: string) =>
    page.locator('.note-card', { hasText: text }).getByRole('button', { name });
  // A new note that was begun before an edit comes back after it.
  await typed().fill('第三条');
  await linkOf('命宫贪狼', '编辑').click();
  await write('命宫贪狼坐守', '保存修改');
  await expect.poll(() => typed().inputValue()).toBe('第三条');
  await button('添加批注').click();
  await expect.poll(notes).toEqual(['命宫贪狼坐守', '第三条', '第二条']);
  await linkOf('第二条', '删除').click();
  await page.getByText('「第二条」').waitFor();
  await button('确定').click();
  await expect.poll(notes).toEqual(['命宫贪狼坐守', '第三条']);

  await typed().fill('写到一半');
  await restart();
  await expect.poll(notes).toEqual(['命宫贪狼坐守', '第三条']);
  expect(await typed().inputValue()).toBe('写到一半');
  await typed().fill('');

  // A changed note waits while another one is edited.
  await linkOf('第三条', '编辑').click();
  await typed().fill('改到一半');
  await linkOf('命宫贪狼坐守', '编辑').click();
  await typed().fill('改错了');
  await button('取消').click();
  await expect.poll(() => typed().inputValue()).toBe('改到一半');
  expect(await notes()).toEqual(['命宫贪狼坐守', '第三条']);
  await button('取消').click();

  // The note changes elsewhere while it is being edited.
  await linkOf('第三条', '编辑').click();
  await typed().fill('旧稿');
  await page.evaluate(async () => {
    const [person] = await desk.db.listPersons();
    const note = (await desk.db.listNotes(person!.uid)).find((one) => one.note === '第三条')!;
    await desk.db.saveNote(person!.uid, '第三条，别处又写了许多', note.id);
  });
  await page.getByText('第三条，别处又写了许多').waitFor();
  await button('保存修改').click();
  await button('两条都留下').click();
  await expect.poll(notes).toEqual(['命宫贪狼坐守', '旧稿', '第三条，别处又写了许多']);
  await linkOf('旧稿', '删除').click();
  await button('确定').click();
  await expect.poll(notes).toHaveLength(2);
});

test('the export of notes fails if the board changes to another hour meanwhile', async () => {
  const state = await appOf(page);
  await button('导出').click();
  const format = await page.getByRole('menuitem', { name: 'HTML' }).elementHandle();
  await state.evaluate(({ actions }, item) => {
    (item as HTMLElement).click();
    actions.adjustActiveHour(-2);
  }, format);
  await page.getByText('截图时盘面换成了另一张').waitFor();
  await button('确定').click();
  await state.evaluate(({ actions }) => actions.resetActiveHour());
});

test('a document shows the board without what the pointer highlights', async () => {
  const file = path.join(app.userData, 'notes.html');
  const pictureWhilePointingAt = async (target: string) => {
    await page.locator(target).first().hover();
    app.boxes.answer('saveFile', file);
    await button('导出').press('Enter');
    await page.getByRole('menuitem', { name: 'HTML' }).press('Enter');
    await button('确定').press('Enter');
    return /src="data:image[^"]+/.exec(readFileSync(file, 'utf8'))?.[0];
  };
  const plain = await pictureWhilePointingAt('.note-card');
  expect(plain).toBeDefined();
  expect((await pictureWhilePointingAt('.mp-palace')) === plain).toBe(true);
  expect((await pictureWhilePointingAt('.sidebar')) === plain).toBe(true);
});

/** The caption of a shared picture, an exported document, and the name proposed for its file. */
async function readCaptions() {
  await button('分享').click();
  await page.locator('.share-preview').waitFor();
  const caption = await page.locator('.share-caption').allTextContents();
  await button('取消').click();
  await setSetting(page, 'mingpan.rightDock', 'notes');
  const file = path.join(app.userData, 'notes.html');
  app.boxes.answer('saveFile', file);
  await button('导出').click();
  await page.getByRole('menuitem', { name: 'HTML' }).click();
  await button('确定').click();
  const { defaultPath } = app.boxes.asked.at(-1)!.args[0] as { defaultPath: string };
  // A picture as text may have any characters in it.
  const document = readFileSync(file, 'utf8').replaceAll(/(?<=base64,)[^"]+/g, '');
  return [caption.join('\n'), document, defaultPath] as const;
}

test('a picture and a document say whose board they show and of which year, unless that is hidden', async () => {
  await setSetting(page, 'mingpan.rightDock', 'timeline');
  const periods = page.locator('.timeline-section');
  await periods.nth(0).getByRole('button').nth(3).click();
  await periods.nth(1).getByRole('button').first().click();
  const year = (await periods.nth(1).getByRole('button').first().textContent())!;
  const [caption, document] = await readCaptions();
  for (const text of [caption, document]) {
    for (const part of ['张三', '男 · 1984-02-04 23:30', `流年 ${year}`])
      expect(text).toContain(part);
  }
  await button('隐藏中宫').click();
  for (const text of await readCaptions()) expect(text).not.toMatch(/张三|1984/);
  await button('显示中宫').click();
});

test('a shared picture of 八字 names nobody, unlike a document', async () => {
  const [person] = await page.evaluate(() => desk.db.listPersons());
  await openChart(page, { uid: person!.uid, shushu: 'char8' });
  const [caption, document] = await readCaptions();
  expect(caption).toMatch(/^大运 .+，流年 /);
  expect(caption).not.toMatch(/张三|男|1984/);
  expect(document).toContain('张三 · 男 · 1984-02-04 23:30');
  await (
    await appOf(page)
  ).evaluate(({ actions, store }) => actions.closeTab(store.get().activeTab!.id));
});

test('the Library exports notes with a white picture of their board', async () => {
  const state = await appOf(page);
  await setSetting(page, 'app.skin', 'dark');
  await state.evaluate(({ actions }) => actions.setPage('library'));
  await button('批注(2)').click();
  await expect.poll(notes).toHaveLength(2);
  const file = path.join(app.userData, 'notes.html');
  app.boxes.answer('saveFile', file);
  await page.locator('.side-panel').getByRole('button', { name: '导出' }).click();
  await page.getByRole('menuitem', { name: 'HTML' }).click();
  await page.getByText(`已导出到：`).waitFor();
  await button('确定').click();

  const document = readFileSync(file, 'utf8');
  const picture = /<img src="data:image\/png;base64,([^"]+)/.exec(document);
  const board = sharp(Buffer.from(picture![1]!, 'base64'));
  const { width, height } = await board.metadata();
  expect([width > 900, height > 500]).toEqual([true, true]);
  const { channels } = await board.stats();
  expect(Math.min(...channels.slice(0, 3).map(({ mean }) => mean))).toBeGreaterThan(220);
  expect(await page.locator(':root').getAttribute('data-skin')).toBe('dark');
  const order = ['<img', '张三 · 男 · 1984-02-04 23:30', '命宫贪狼坐守', '第三条'].map((part) =>
    document.indexOf(part),
  );
  expect(order).toEqual(order.toSorted((a, b) => a - b));
  expect(order[0]).toBeGreaterThan(0);

  await state.evaluate(({ actions }) => actions.setComplex(true));
  app.boxes.answer('saveFile', file);
  await page.locator('.side-panel').getByRole('button', { name: '導出' }).click();
  await page.getByRole('menuitem', { name: 'HTML' }).click();
  await button('確定').click();
  expect(readFileSync(file, 'utf8')).toContain('命宮貪狼坐守');
  await state.evaluate(({ actions }) => actions.setComplex(false));

  const rename = (from: string, to: string) =>
    page.evaluate(
      async (names) => {
        const person = (await desk.db.listPersons()).find(({ name }) => name === names[0]);
        await desk.db.updatePerson(person!.uid, { name: names[1]! });
      },
      [from, to],
    );
  await rename('张三', '张三丰');
  await page.getByRole('heading', { name: '批注 · 张三丰' }).waitFor();
  await rename('张三丰', '张三');
  await button('关闭批注').click();
  expect(await button('批注(2)').count()).toBe(1);
});

test('an export says so if its page is left meanwhile', async () => {
  const state = await appOf(page);
  await button('批注(2)').click();
  await page.locator('.side-panel').getByRole('button', { name: '导出' }).click();
  const format = await page.getByRole('menuitem', { name: 'HTML' }).elementHandle();
  await state.evaluate(({ actions }, item) => {
    (item as HTMLElement).click();
    actions.setPage('home');
  }, format);
  await page.getByText('截图时页面已关闭').waitFor();
  await button('确定').click();
  await setSetting(page, 'app.skin', 'default');
});

test('a note typed before its hexagram is saved is added afterwards', async () => {
  const chart = buildLiuYaoChart({
    askTime: '2026-02-10 10:30',
    method: 'MANUAL',
    question: '能否成交',
    category: '财运',
    yao: [6, 7, 8, 9, 7, 8],
  });
  const state = await appOf(page);
  await state.evaluate(({ actions }, cast) => {
    const { question, category, timeInfo } = cast;
    actions.addLiuYaoTab({ chart: cast, askTime: timeInfo.solar, question, category });
    actions.setPage('liuyao');
  }, chart);
  // The Library, which is still shown for a moment, has buttons with the same name.
  await page.getByRole('main', { name: '六爻' }).waitFor();
  await button(/^批注/).click();
  await write('先写下来');
  await page.getByText('请先保存案例').waitFor();
  await page.keyboard.press('Enter');
  await button('保存案例').click();
  await page.getByRole('dialog').getByRole('button', { name: '保存' }).click();
  await button('添加批注').click();
  await expect.poll(notes).toEqual(['先写下来']);
  await expect.poll(() => typed().inputValue()).toBe('');
  await button(/^批注/).click();
});

test('a board that is higher than its view is shared as one seamless picture', async () => {
  await page.locator('button.ly-row').nth(2).click();
  const body = page.locator('.ly-chart-body');
  const share = async (style: string) => {
    await body.evaluate((element, css) => {
      element.setAttribute('style', `scrollbar-width: none; ${css}`);
      element.scrollTop = 50;
    }, style);
    const before = await body.evaluate((element) => element.scrollTop);
    await button('分享').click();
    const preview = await page.getByAltText('六爻盘面截图').getAttribute('src');
    expect(await body.evaluate((element) => element.scrollTop)).toBe(before);
    await button('取消').click();
    const png = Buffer.from(preview!.split(',')[1]!, 'base64');
    return sharp(png).removeAlpha().raw().toBuffer({ resolveWithObject: true });
  };
  const [inTwo, inMany] = [await share(''), await share('height: 177px')];
  expect(inTwo.info.height).toBeGreaterThan(900);
  expect(inMany.info).toEqual(inTwo.info);
  // Slanted lines are smoothed a little differently in each picture.
  const differing = inMany.data.filter((value, i) => Math.abs(value - inTwo.data[i]!) > 8);
  expect(differing.length).toBeLessThan(1000);
});

/** The texts of this board are long: 克应 doesn't fit into the smallest window. */
const openQimen = async () =>
  (await appOf(page)).evaluate(({ actions }) => {
    actions.addQimenTab({ askTime: '2026-06-21 12:00' });
    actions.setPage('qimen');
  });

test('the picture of a qimen board leaves out the empty space beside it', async () => {
  await openQimen();
  const sharedWidth = async () => {
    await button('分享').click();
    const preview = page.getByAltText('奇门遁甲盘面截图');
    const width = await preview.evaluate(async (image: HTMLImageElement) => {
      await image.decode();
      return image.naturalWidth;
    });
    await button('取消').click();
    return width / PICTURE_DENSITY;
  };
  const view = (await page.locator('.qm-board-view').boundingBox())!.width;
  expect(await sharedWidth()).toBeLessThan(view * 0.7);
  await page.locator('.qm-plate button').first().click();
  await page.getByRole('region', { name: '宫位详情' }).waitFor();
  expect(await sharedWidth()).toBeGreaterThan(view * 0.9);
});

async function shareQimen(meanwhile?: () => Promise<void>) {
  await button('分享').click();
  await meanwhile?.();
  const preview = page.getByAltText('奇门遁甲盘面截图');
  const png = Buffer.from((await preview.getAttribute('src'))!.split(',')[1]!, 'base64');
  await button('取消').click();
  return sharp(png).removeAlpha().raw().toBuffer({ resolveWithObject: true });
}

test('a qimen board is shared with its whole palace detail, even if its width changes meanwhile', async () => {
  await page.setViewportSize({ width: 1024, height: 700 });
  await openQimen();
  await page.locator('.qm-plate button').first().click();
  await page.getByRole('tab', { name: '克应' }).click();
  const detail = page.locator('.qm-detail-body');
  await detail.evaluate((element) => (element.scrollTop = 80));
  const whole = await shareQimen();
  expect(await detail.evaluate((element) => element.scrollTop)).toBe(80);
  const length = await detail.evaluate((element) => element.scrollHeight);
  expect(length).toBeGreaterThan(600);
  expect(whole.info.height / PICTURE_DENSITY).toBeGreaterThan(length);

  const leaveFree = (room: string) =>
    page.locator('.qm-workspace').evaluate((element: HTMLElement, right) => {
      element.style.paddingRight = right;
    }, room);
  await leaveFree('60px');
  const narrow = await shareQimen();
  const widened = await shareQimen(async () => {
    await page.waitForFunction(() => document.documentElement.dataset['picture']);
    await leaveFree('');
  });
  // The picture may be complete before the board gets wider.
  expect([narrow, whole].some(({ data }) => data.equals(widened.data))).toBe(true);
  await page.setViewportSize({ width: 1460, height: 905 });
});

test('a picture that cannot be saved in one place can be saved in another', async () => {
  await button('分享').click();
  await page.locator('.share-preview').waitFor();
  app.boxes.answer('saveFile', path.join(app.userData, 'missing', 'board.png'));
  await button('保存本地').click();
  await page.getByRole('alert').waitFor();
  const file = path.join(app.userData, 'board.png');
  app.boxes.answer('saveFile', file);
  await button('保存本地').click();
  await page.locator('.share-preview').waitFor({ state: 'detached' });
  expect((await sharp(file).metadata()).format).toBe('png');
});

test('a message that opens while a picture is taken is not in it', async () => {
  const dialogs = await dialogsOf(page);
  const alone = await shareQimen();
  const { data } = await shareQimen(async () => {
    await dialogs.evaluate(({ alert }) => void alert('已导出'));
    await page.locator('.share-preview').waitFor({ state: 'attached' });
    await page.locator('.msg-dialog .btn-primary').click();
  });
  expect(data.equals(alone.data)).toBe(true);
});

test('in a small window a panel lies over the board, but is not in its picture', async () => {
  await page.setViewportSize({ width: 700, height: 600 });
  await openQimen();
  const board = page.locator('.qm-plate');
  const width = (await board.boundingBox())!.width;
  const alone = await shareQimen();
  await button('AI 解析（服务端奇门口径）').click();
  const panel = (await page.locator('.dock .side-panel').boundingBox())!;
  expect(panel.width).toBeGreaterThanOrEqual(320);
  expect((await board.boundingBox())!.width).toBe(width);
  expect((await shareQimen()).data.equals(alone.data)).toBe(true);
  await button('AI 解析（服务端奇门口径）').click();
  await page.setViewportSize({ width: 1460, height: 905 });
});

test('all windows show the same half-written note, until one of them adds it', async () => {
  const state = await appOf(page);
  await state.evaluate(({ actions }) => {
    actions.setPage('chart');
    actions.setRightDock('notes');
  });
  const tab = page.locator('.tabbar').getByText('张三');
  await tab.click({ button: 'right' });
  const float = await app.newWindow(() =>
    page.getByRole('menuitem', { name: '弹出为独立窗口' }).click(),
  );
  await page.getByTitle('首页').click();
  await page.getByRole('button', { name: /张三.*紫微/ }).click();
  await typed().fill('在这里写，');
  const there = float.locator('textarea');
  await expect.poll(() => there.inputValue()).toBe('在这里写，');
  await there.fill('在这里写，在那里写完');
  await expect.poll(() => typed().inputValue()).toBe('在这里写，在那里写完');
  await float.getByRole('button', { name: '添加批注' }).click();
  const added = async () => (await notes()).filter((text) => text === '在这里写，在那里写完');
  await expect.poll(added).toHaveLength(1);
  await expect.poll(() => typed().inputValue()).toBe('');
  expect(await added()).toHaveLength(1);
});

test('a half-written note stays in each window when its person is deleted', async () => {
  const uid = await page.evaluate(async () => {
    const person = { name: '赵六', gender: 1, bornDate: '1984-02-04 23:30' } as const;
    return (await desk.db.addPerson(person)).uid;
  });
  const float = async () => {
    await openChart(page, { name: '赵六', uid });
    const tab = page.locator('[data-tab]').filter({ hasText: '赵六' });
    await tab.click({ button: 'right' });
    const tearOff = page.getByRole('menuitem', { name: '弹出为独立窗口' });
    const window = await app.newWindow(() => tearOff.click());
    await tab.waitFor({ state: 'detached' });
    return window;
  };
  const fields = [await float(), await float()].map((window) => window.locator('textarea'));
  await fields[0]!.fill('写到一半');
  await expect.poll(() => fields[1]!.inputValue()).toBe('写到一半');
  await page.evaluate((gone) => desk.db.deletePerson(gone), uid);
  for (const field of fields) {
    await field.and(field.page().getByPlaceholder('先保存案例')).waitFor();
    expect(await field.inputValue()).toBe('写到一半');
    await field.page().close();
  }
});
