/*
 * Calls the `desk` bridge from a real page and checks what comes back: returned and thrown
 * failures, default arguments, screenshots and clipboard contents. The calls run inside
 * `page.evaluate`, and results that leave the page are checked from outside, such as a saved
 * picture that is read with sharp. Answers to native boxes are set through `app.boxes` before the
 * call that opens the box.
 */
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { errMsg } from '@vondrel/bridge';
import sharp from 'sharp';
import { expect, test } from 'vitest';
import { letReadClipboard } from '../harness/clipboard';
import { folderOfFile } from '../harness/folders';
import { app, page, startForFile } from '../harness/forFile';

const folder = folderOfFile();

startForFile();

test('expected failures are returned, other errors are thrown as one sentence', async () => {
  const answers = await page.evaluate(async () => {
    const groups = [];
    // The application begins with five groups, so 6 to 10 fill the limit of ten and 11 is refused.
    for (let n = 6; n <= 11; n++) groups.push(await desk.db.addGroup(`分组 ${n}`));
    return groups;
  });
  expect(answers.map(({ ok }) => ok)).toEqual([true, true, true, true, true, false]);
  expect(answers.at(-1)).toEqual({ ok: false, error: '最多创建 10 个分组' });

  // The error is caught inside the page, because Playwright adds its own words to an error that
  // leaves `evaluate`.
  const failure = await page.evaluate(() =>
    desk.caseCategory.add('  ').catch((error: Error) => error.message),
  );
  expect(errMsg(failure)).toBe('分类名不能为空');
});

test('missing arguments get their defaults, null does not', async () => {
  const result = await page.evaluate(async () => {
    const chat = await desk.chatHistory.create('study_test');
    const messages = [
      await desk.chatHistory.saveMsg(chat.id, 'system', '一', '有'),
      await desk.chatHistory.saveMsg(chat.id, 'assistant', '二', null, {}),
    ];
    const first = await desk.caseCategory.add('占卜');
    // Saving a name that exists gives back the existing category, so both ids must be equal.
    const again = await desk.caseCategory.save('占卜');
    const { uid } = await desk.qimen.saveCase({ title: '出行', chartJson: '{}' });
    await desk.caseCategory.bulkSet('qimen', [uid], '占卜');
    return {
      title: chat.title,
      messages: messages.map(({ role, refChart, isErr }) => [role, refChart, isErr]),
      listed: [
        (await desk.chatHistory.list(null, 'study_test')).length,
        (await desk.chatHistory.list(0)).length,
      ],
      sameCategory: first.id === again.id,
      cases: [
        (await desk.qimen.listCases(undefined, '占卜')).length,
        (await desk.qimen.listCases(null, null, 5)).length,
        (await desk.qimen.listCases('', '')).length,
      ],
      missing: [
        await desk.kb.getEntry('x'),
        await desk.customSkill.get(9),
        await desk.auth.readLocal(),
      ],
    };
  });
  // Flags come back as 0 or 1. In the first message the text '有' makes `refChart` 1 and the
  // missing `isErr` becomes 0; in the second, null makes `refChart` 0 and the object makes `isErr`
  // 1. The role 'system' is stored as 'user'.
  expect(result).toEqual({
    title: '',
    messages: [
      ['user', 1, 0],
      ['assistant', 0, 1],
    ],
    listed: [1, 0],
    sameCategory: true,
    cases: [1, 1, 0],
    missing: [null, null, null],
  });
});

test('a part of the page is saved as a picture', async () => {
  await page.evaluate(() => {
    const square = document.createElement('div');
    square.style.cssText =
      'position:fixed;left:100px;top:50px;width:80px;height:60px;background:#a01020;z-index:99999';
    document.body.append(square);
  });
  const filePath = path.join(folder, '命盘.png');
  app.boxes.answer('saveFile', filePath);
  // The crop is measured from the corner of the captured rectangle: 90 + 10 and 40 + 10 give 100
  // and 50, and the crop is 80 by 60, which is exactly the red square.
  const saved = await page.evaluate(() =>
    desk.capture.save({
      x: 90,
      y: 40,
      width: 200,
      height: 200,
      namePrefix: '六爻卦盘',
      crop: { x: 10, y: 10, width: 80, height: 60 },
    }),
  );
  expect(saved).toEqual({ ok: true, filePath });
  expect(app.boxes.asked.at(-1)).toMatchObject({
    box: 'saveFile',
    args: [
      { title: '保存裁剪截图', defaultPath: expect.stringMatching(/^六爻卦盘_裁剪_\d{14}\.png$/) },
    ],
  });
  // Equal minimum and maximum in a channel mean that all pixels have one value. A crop that is off
  // by a pixel would take in the background and spread them.
  const { channels } = await sharp(readFileSync(filePath)).stats();
  expect(channels.slice(0, 3).map(({ min, max }) => [min, max])).toEqual([
    [0xa0, 0xa0],
    [0x10, 0x10],
    [0x20, 0x20],
  ]);
  // The right prefix is not enough; the content must be a picture too. The failure is returned,
  // not thrown.
  expect(await page.evaluate(() => desk.capture.saveData('data:image/png;base64,AAAA'))).toEqual({
    ok: false,
    error: '图片数据无效',
  });
});

test('a copied picture can be pasted as a picture or as its link', async () => {
  // The page needs this permission before it can read the clipboard back.
  await letReadClipboard(page);
  const pasted = await page.evaluate(async () => {
    const shot = await desk.capture.capture({ x: 100, y: 50, width: 80, height: 60 });
    if (!shot.ok) throw new Error(shot.error);
    await desk.capture.copyImage(shot.dataUrl, 'https://a.example/?a=1&b=2');
    // One clipboard item carries all the forms, and the program that pastes picks the one it
    // wants.
    const [item] = await navigator.clipboard.read();
    const read = async (type: string) => item!.getType(type);
    // Decoding the picture proves that it is intact and gives its real size in pixels.
    const picture = await createImageBitmap(await read('image/png'));
    return {
      size: [picture.width, picture.height],
      text: await (await read('text/plain')).text(),
      html: await (await read('text/html')).text(),
    };
  });
  expect(pasted).toEqual({
    // Pictures have two pixels for each pixel of the page, so that they are sharp in print.
    size: [160, 120],
    text: 'https://a.example/?a=1&b=2',
    html: expect.stringContaining('href="https://a.example/?a=1&amp;b=2"'),
  });
  // A missing text clears the clipboard's text and does not write the word "undefined".
  await page.evaluate(() => desk.clipboard.writeText());
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('');
});
