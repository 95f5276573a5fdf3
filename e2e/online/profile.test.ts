import { operations } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { signIn } from '../harness';
import { appOf } from '../harness/appState';
import { app, page, service, startForFile } from '../harness/forFile';
import { openChart } from '../harness/openChart';

const RESEARCHER = '13900000000';

startForFile({
  online: true,
  async begin() {
    await page.evaluate(() => desk.db.setSetting('app.sidebarCollapsed', '0'));
    await page.reload();
  },
});

const button = (name: string) => page.getByRole('button', { name, exact: true });
const dialog = () => page.getByRole('dialog');
const note = () => dialog().getByRole('alert').textContent();

async function openProfile(tab: string) {
  await page.getByTitle('个人中心').click();
  await page.getByRole('tab', { name: new RegExp(`^${tab}`) }).click();
}

test('the login dialog explains each mistake, and signs in with number and code', async () => {
  await page.getByTitle('点击登录').click();
  const [phone, code] = [page.getByLabel('手机号'), page.getByLabel('验证码', { exact: true })];
  await phone.fill('12345');
  await button('获取验证码').click();
  expect(await note()).toBe('请输入 11 位手机号');
  await phone.fill(RESEARCHER);
  await button('登录').click();
  expect(await note()).toBe('请先获取验证码');

  service.behave({ breaks: true });
  await button('获取验证码').click();
  await page.getByText('网络异常，请检查网络后重试').waitFor();
  service.behave({});
  await button('获取验证码').click();
  await page.getByText('验证码已发送').waitFor();
  await code.fill('1');
  await button('登录').click();
  await page.getByText('验证码错误，请重新输入').waitFor();
  const right = service.codeFor(RESEARCHER);
  service.forgetCodes();
  await code.fill(right);
  await button('登录').click();
  await page.getByText('验证码已失效，请重新获取验证码后登录').waitFor();

  await button('获取验证码').click();
  await page.getByText('验证码已发送').waitFor();
  await code.fill(service.codeFor(RESEARCHER));
  await button('登录').click();
  await page.getByTitle('个人中心').getByText('云山').waitFor();
  await page.reload();
  await page.getByTitle('个人中心').getByText('云山').waitFor();
});

test('a new nickname appears in the sidebar at once', async () => {
  await signIn(page, service, RESEARCHER);
  await page.getByTitle('个人中心').click();
  await page.getByText('VDL2-000217').waitFor();
  await button('修改昵称').click();
  // Another computer may have a newer name, which an unchanged one must not replace.
  expect(await button('确认').isDisabled()).toBe(true);
  const name = page.getByRole('textbox', { name: '昵称' });
  await name.fill('  ');
  await button('确认').click();
  expect(await note()).toBe('昵称不能为空');
  await name.fill(' 云水 ');
  const held = service.hold();
  await page.keyboard.press('Enter');
  await held.arrived;
  // A correction would no longer be sent.
  expect(await name.isEditable()).toBe(false);
  held.release();
  await dialog().waitFor({ state: 'hidden' });
  await page.getByTitle('个人中心').getByText('云水').waitFor();
  // After a reload the page is open again, although the login is read later.
  await page.reload();
  await page.getByText('VDL2-000217').waitFor();
});

test('a refresh does not overwrite what is being typed', async () => {
  await openProfile('收益结算');
  await page.getByText('138****5678 · 张*').waitFor();
  let held = service.hold(operations.profile.settleBalance);
  await button('刷新').click();
  await page.getByText('支付宝账户').click();
  await page.getByLabel('真实姓名').fill('李四');
  held.release();
  await page.getByText('刷新中…').waitFor({ state: 'detached' });
  expect(await page.getByLabel('真实姓名').inputValue()).toBe('李四');
  await button('取消').click();

  held = service.hold(operations.profile.settleBalance);
  await button('刷新').click();
  await button('申请结算').click();
  await page.getByLabel('输入Vond币数量').fill('20000');
  held.release();
  await page.getByText('刷新中…').waitFor({ state: 'detached' });
  expect(await page.getByLabel('输入Vond币数量').inputValue()).toBe('20000');
  await button('取消').click();
  // An amount that was typed before the refresh is replaced by the proposed one.
  await button('刷新').click();
  await button('申请结算').click();
  await expect.poll(() => page.getByLabel('输入Vond币数量').inputValue()).toBe('10000');
  await button('取消').click();
});

test('nothing can be paid out while the page may show a former account', async () => {
  await openProfile('收益结算');
  await page.getByText('138****5678 · 张*').waitFor();
  service.behave({ only: operations.profile.alipayInfo, breaks: true });
  await button('刷新').click();
  await page.getByText('收益数据获取失败').waitFor();
  expect(await button('申请结算').isDisabled()).toBe(true);
  service.behave({});
  await button('重试').click();
  await expect.poll(() => button('申请结算').isEnabled()).toBe(true);
});

test('earnings are paid out and transferred only once, even if an answer is lost', async () => {
  await openProfile('收益结算');
  await page.getByText('138****5678 · 张*').waitFor();
  await button('申请结算').click();
  await page.getByLabel('输入Vond币数量').fill('20000');
  const preview = await dialog().locator('dd').allTextContents();
  expect(preview).toEqual(['¥200.00', '-¥40.00', '-¥5.00', '¥155.00']);
  await button('获取验证码').click();
  await page.getByText(/^\d+s后重发$/).waitFor();
  await page.getByLabel('短信验证码').fill(service.codeFor(RESEARCHER));
  service.behave({ only: operations.profile.settleApply, breaks: true });
  await button('确认结算').click();
  await page.getByText('网络异常，请检查网络后重试').waitFor();
  service.behave({});
  await button('确定').click();
  await button('确认结算').click();
  await page.getByText('上一次的结算申请已经提交').waitFor();
  await button('确定').click();
  await dialog().waitFor({ state: 'hidden' });
  await page.getByText('≈ ¥50.00 · 话题收益 5,000 + 打赏 0').waitFor();
  expect(await page.locator('.coin-row').first().textContent()).toContain('待审核');

  // The answer to the first transfer is lost, and the user refreshes to see what happened.
  const transfer = async () => {
    await button('转入Vond币余额').click();
    await page.getByLabel('输入转入Vond币数量').fill('2000');
    await button('确认转入').click();
  };
  service.behave({ only: operations.pay.transferSettleToBalance, breaks: true });
  await transfer();
  await page.getByText('网络异常，请检查网络后重试').waitFor();
  service.behave({});
  await button('确定').click();
  await button('取消').click();
  await button('刷新').click();
  await page.getByText('话题收益 3,000 + 打赏 0').waitFor();
  await transfer();
  const report = page.getByText('转入余额：1,600 Vond币');
  await report.waitFor();
  expect(await report.textContent()).toContain('剩余收益：话题 3,000');
  await button('确定').click();

  await page.getByRole('tab', { name: /^账户信息/ }).click();
  await page.getByText('≈ ¥46.00').waitFor();
  await expect.poll(() => page.locator('.coin-row').count()).toBe(2);
});

test('a profile that cannot be loaded is not shown as missing; signing out opens 首页', async () => {
  await openProfile('收益结算');
  service.behave({ refusal: '服务维护中' });
  await page.getByRole('tab', { name: /^个人主页/ }).click();
  await button('刷新').click();
  await page.getByText('研习档案获取失败：服务维护中').waitFor();
  expect(await page.getByText('尚未开通研习主页').count()).toBe(0);
  // Signing out does not wait for a service that never answers.
  service.behave({ silent: true });
  await button('退出登录').click();
  await button('确定').click();
  await page.getByTitle('点击登录').waitFor({ timeout: 8000 });
  service.behave({});
  await page.getByRole('main', { name: '首页' }).waitFor();
});

test('users who are signed in can close a notice for good', async () => {
  await openChart(page);
  await page.getByTitle('服务端通知（2 条），点击查看').click();
  const close = () => button('关闭并不再显示').first().click();
  await close();
  await dialog().getByText('关闭通知需要登录').waitFor();
  await button('去登录').click();
  await dialog().getByRole('heading', { name: '登录' }).waitFor();
  await signIn(page, service);
  await page.getByTitle('服务端通知（2 条），点击查看').click();
  await close();
  await page.getByTitle('服务端通知（1 条），点击查看').waitFor();
  await page.reload();
  await page.getByTitle('服务端通知（1 条），点击查看').waitFor();
});

test('signing in or out applies to all windows', async () => {
  await openChart(page, { name: '李四' });
  await page.getByRole('tab', { name: '李四' }).click({ button: 'right' });
  const float = await app.newWindow(() =>
    page.getByRole('menuitem', { name: '弹出为独立窗口' }).click(),
  );
  const seen = async () => (await appOf(float)).evaluate(({ store }) => store.get().user?.uid);
  await expect.poll(seen).toBeTypeOf('string');
  await page.evaluate(() => desk.auth.logout());
  await expect.poll(seen).toBeUndefined();
  await signIn(page, service);
  await expect.poll(seen).toBeTypeOf('string');

  service.db.exec('delete from login; delete from session');
  await page.evaluate(() => desk.message.unread().catch(() => {}));
  await page.getByTitle('点击登录').waitFor();
  await expect.poll(seen).toBeUndefined();
});
