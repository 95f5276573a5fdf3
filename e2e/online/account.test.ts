import { readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { errMsg } from '@vondrel/bridge';
import sharp from 'sharp';
import { expect, test } from 'vitest';
import { signIn } from '../harness';
import { app, page, service, startForFile } from '../harness/forFile';

const PHONE = '13812345678';
startForFile({ online: true, begin: () => signIn(page, service, PHONE) });

const failureOf = (work: () => Promise<unknown>) =>
  page.evaluate(work).then(
    () => 'no failure',
    (error: Error) =>
      errMsg(error.message.replace(/^page\.evaluate: (Error: )?/, '').split('\n')[0]),
  );

test.each([
  { renewed: '短', replacesRefresh: false },
  { renewed: '短+长', replacesRefresh: true },
])('several requests at once renew an expired login ($renewed)', async (row) => {
  const { renewed, replacesRefresh } = row;
  service.behave({ replacesRefresh });
  service.db.exec('update login set expires = 0');
  const answers = await page.evaluate(() =>
    Promise.all([desk.pay.balance(), desk.message.unread(), desk.pay.balance()]),
  );
  expect(answers).toMatchObject([{ balance: 3000 }, { totalUnread: 2 }, { balance: 3000 }]);
  expect(app.log()).toContain(`[auth] 登录凭证已自动更新并落盘（${renewed} token）`);
  expect(await page.evaluate(() => desk.auth.readLocal())).toMatchObject({
    phone: '138****5678',
    token: '',
  });
});

test('nickname and picture can be changed, and a refused nickname is explained', async () => {
  const picture = path.join(app.userData, 'me.png');
  writeFileSync(
    picture,
    await sharp({ create: { width: 2000, height: 1000, channels: 4, background: '#a01020' } })
      .png()
      .toBuffer(),
  );
  const upload = () => page.evaluate((file) => desk.auth.uploadAvatar(file), picture);
  await expect(upload()).rejects.toThrow('请先选择图片');
  app.boxes.answer('openFile', picture);
  expect(await page.evaluate(() => desk.auth.chooseAvatar())).toMatchObject({
    canceled: false,
    path: picture,
    preview: expect.stringMatching(/^data:image\/png;base64,/),
  });
  await page.evaluate(() => desk.auth.updateNickname('云水'));
  const { avatarUrl } = await upload();
  const [, base64 = ''] = avatarUrl.split('base64,');
  expect(await sharp(Buffer.from(base64, 'base64')).metadata()).toMatchObject({
    format: 'png',
    width: 512,
    height: 256,
  });
  expect(await page.evaluate(() => desk.auth.readLocal())).toMatchObject({
    nickname: '云水',
    avatarUrl,
  });
  expect(await failureOf(() => desk.auth.updateNickname('官方客服'))).toBe(
    '昵称不能包含「官方」，请换一个',
  );
});

test('refusals and outages are told in one sentence, and a damaged login is removed', async () => {
  service.behave({ refusal: '服务维护中，请稍后再来' });
  expect(await failureOf(() => desk.pay.balance())).toBe('服务维护中，请稍后再来');
  await service.close();
  expect(await failureOf(() => desk.pay.balance())).toBe('网络异常，请检查网络后重试');

  const file = path.join(app.userData, 'vd-l-t-local');
  expect(readFileSync(file, 'utf8')).not.toContain('{');
  writeFileSync(file, 'AAAA');
  expect(await page.evaluate(() => desk.auth.readLocal())).toBeNull();
  expect(() => readFileSync(file)).toThrow();
  expect(await failureOf(() => desk.auth.userInfo())).toBe('请先登录');
});
