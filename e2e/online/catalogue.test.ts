import { expect, test } from 'vitest';
import { addProduct } from '../../service/catalogue';
import { signIn } from '../harness';
import { appOf } from '../harness/appState';
import { page, service, startForFile } from '../harness/forFile';

const PHONE = '13800138000';

startForFile({ online: true });

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const dialog = (name: string) => page.getByRole('dialog', { name });
const covers = () => page.getByRole('listitem').filter({ has: page.getByTitle(/点击查看详情/) });

async function open(name: 'market' | 'myassets'): Promise<void> {
  const state = await appOf(page);
  await state.evaluate(({ actions }, key) => actions.setPage(key), name);
}

test('everybody can see the market, and after the login the chosen details open', async () => {
  await open('market');
  await expect.poll(() => covers().count()).toBe(5);
  await button(/^紫微斗数/).click();
  await expect.poll(() => covers().count()).toBe(1);
  await page.getByText('共 5 本 · 已筛「紫微斗数」1 本').waitFor();
  await button(/^全部/).click();

  await page.getByTitle(/^周易\n/).click();
  await page.getByLabel('手机号').fill(PHONE);
  await button('获取验证码').click();
  await page.getByText('验证码已发送').waitFor();
  await page.getByLabel('验证码', { exact: true }).fill(service.codeFor(PHONE));
  await button('登录').click();
  const details = dialog('书籍详情');
  await details.getByText('共 64 章').waitFor();
  await details.getByRole('button', { name: '关闭' }).last().click();
});

test('去研习 puts a skill or an entry pack into the study chat without sending it', async () => {
  await signIn(page, service, PHONE);
  const box = page.getByRole('main', { name: 'AI 研习' }).getByRole('textbox').last();
  for (const [skill, system] of [
    ['斗数六步读盘', 'ziwei'],
    ['八字取用五步', 'bazi'],
    ['六爻断卦', 'liuyao'],
  ]) {
    await open('market');
    await page.getByRole('tab', { name: '技能' }).click();
    await page.getByTitle(new RegExp(`^${skill}\n`)).click();
    await dialog('技能详情').getByRole('button', { name: '去研习' }).click();
    await expect.poll(() => box.inputValue()).toBe(`请用技能「${skill}」分析`);
    // The charts that are sent are of the kind for which the skill was written.
    expect(await page.getByLabel('类型').inputValue()).toBe(system);
  }

  await page.evaluate(() => desk.pack.download('liuyao_qianjin'));
  await open('market');
  await page.getByRole('tab', { name: 'AI注入' }).click();
  const pack = covers().filter({ has: page.getByTitle(/^千金赋选解\n/) });
  await pack.getByRole('button', { name: '去研习' }).click();
  await page.getByText(/已附知识原文（\d{3,} 字）/).waitFor();
});

test('a long list has pages, and choosing a category returns to the first', async () => {
  for (let i = 1; i <= 52; i++) addProduct(service.db, { name: `增补书目 ${i}` });
  await open('market');
  await page.getByText('第 1/2 页 · 共 57 本').waitFor();
  await page.getByTitle('第 2 页').click();
  await expect.poll(() => covers().count()).toBe(7);
  await button(/^其他/).click();
  await page.getByText('第 1/2 页 · 共 53 本').waitFor();
  await expect.poll(() => covers().count()).toBe(50);
});

test('users can write, edit, use and delete their own skills', async () => {
  await open('myassets');
  await page.getByRole('heading', { name: '我的书籍 2 本' }).waitFor();
  await button('⟳ 同步本地内容').click();
  await page.getByText('已就绪：注入语料 4/4、技能 2/2').waitFor();

  await button('＋ 新建自建技能').click();
  const editor = dialog('新建自建技能');
  await editor.getByLabel(/^标题/).fill(' 三步看婚期 ');
  await editor.getByLabel(/^技能内容/).fill('先看夫妻宫');
  await page.keyboard.press('Escape');
  await page.getByText('放弃尚未保存的内容？').waitFor();
  await page.getByRole('dialog').last().getByRole('button', { name: '取消' }).click();
  await editor.getByRole('radio', { name: '八字' }).click();
  await editor.getByRole('button', { name: '保存技能' }).click();
  const card = page.getByRole('article').filter({ hasText: '三步看婚期' });
  await card.getByText('八字 · 5 字').waitFor();

  await card.getByRole('button', { name: '编辑' }).click();
  await dialog('编辑自建技能').getByLabel(/^描述/).fill('看夫妻宫与大限');
  await button('保存修改').click();
  await card.getByText('看夫妻宫与大限').waitFor();

  await card.getByRole('button', { name: '去研习' }).click();
  const box = page.getByRole('main', { name: 'AI 研习' }).getByRole('textbox').last();
  await expect.poll(() => box.inputValue()).toBe('请用技能「三步看婚期」分析');
  // The chat switches to the kind of chart that the skill was written for.
  await expect.poll(() => page.getByLabel('类型').inputValue()).toBe('bazi');

  await open('myassets');
  await card.getByRole('button', { name: '删除' }).click();
  await button('确定').click();
  await page.getByText('暂无自建技能').waitFor();
});
