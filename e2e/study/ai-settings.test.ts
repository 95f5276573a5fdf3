import { copyFileSync, renameSync, statSync } from 'node:fs';
import path from 'node:path';
import { expect, test } from 'vitest';
import { ANSWER, startProvider } from '../harness';
import { app, page, restart, startForFile } from '../harness/forFile';
import { tells } from '../harness/shortLived';

const provider = await startProvider();
startForFile({ open: openSection });

async function openSection(): Promise<void> {
  await page.getByRole('navigation').getByRole('button', { name: '设置' }).click();
  await page.getByRole('tab', { name: 'AI 通道' }).click();
  await page.getByRole('radio', { name: '自带模型（BYOK）' }).click();
}

const fill = (label: string, text: string) => page.getByLabel(label, { exact: true }).fill(text);
const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
const says = (text: string) => page.getByRole('status').filter({ hasText: text }).waitFor();
const rows = () => page.locator('.ai-providers > li').allInnerTexts();
const stored = () => page.evaluate(() => desk.aiConfig.get());

test('a provider is entered by hand, with fetched models, tested and listed once', async () => {
  await press('＋ 添加自定义提供方');
  await press('创建提供方');
  await says('请填 Provider ID');
  await fill('Provider ID', 'acme');
  await fill('API 地址', `${provider.baseUrl}/chat/completions/`);
  await fill('API 密钥', 'sk-acme');
  await press('获取可用模型');
  await says('已获取 3 个模型，新增 3 个');
  await press('测试连通');
  await says('✓ 连通成功');
  expect(provider.received.at(-1)).toMatchObject({
    path: '/v1/chat/completions',
    headers: { authorization: 'Bearer sk-acme' },
    body: { model: 'star-large', stream: false, max_tokens: 16 },
  });
  await tells(page, '[role=status]', '提供方已创建', () => press('创建提供方'));
  expect(await rows()).toEqual([expect.stringContaining('acme')]);
  expect(await stored()).toMatchObject({
    providers: [{ id: 'acme', baseUrl: provider.baseUrl, models: [{}, {}, {}] }],
    default: { providerId: 'acme', modelId: 'star-large' },
  });
});

test('without an online service, that provider answers a question in AI 研习', async () => {
  await page.getByRole('navigation').getByRole('button', { name: /^研习/ }).click();
  await press('AI 研习');
  await page.locator('.study-input').fill('命宫如何看？');
  await page.keyboard.press('Enter');
  await page.getByText(ANSWER.text.join('')).waitFor();
  await openSection();
});

test('a failed test stores nothing, so the good key stays', async () => {
  const before = await stored();
  provider.behave({ status: 401, reply: '{"error":"bad key"}' });
  await page.getByRole('button', { name: '编辑' }).click();
  await fill('API 密钥', 'sk-mistyped');
  await press('测试连通');
  await says('× bad key');
  expect(provider.received.at(-1)?.headers.authorization).toBe('Bearer sk-mistyped');
  expect(await page.evaluate(() => desk.byok.loadKey('acme'))).toBe('sk-acme');
  await press('取消');
  await press('＋ 添加自定义提供方');
  await fill('Provider ID', 'acme');
  await fill('API 地址', provider.baseUrl);
  await fill('API 密钥', 'sk-other');
  await press('添加模型');
  await fill('模型 ID', 'star-new');
  await press('测试连通');
  await says('× bad key');
  expect(await rows()).toHaveLength(1);
  expect(await stored()).toEqual(before);
  expect(await page.evaluate(() => desk.byok.hasKey('acme-2'))).toBe(false);
  await press('取消');
});

test('a provider is added from a preset, and both keep their own key after a restart', async () => {
  await press('＋ 添加提供方');
  await fill('API 密钥', 'sk-deep');
  await press('添加模型');
  await fill('模型 ID', 'deepseek-chat');
  await press('创建提供方');
  // The message 提供方已创建 may still be that of the first provider.
  await expect.poll(async () => (await stored()).providers.length).toBe(2);
  await restart();
  await expect
    .poll(rows)
    .toEqual([expect.stringContaining('acme'), expect.stringContaining('DeepSeek')]);
  await expect.poll(() => page.getByLabel('已配置 API 密钥').count()).toBe(2);
  const edit = page.getByRole('button', { name: '编辑' });
  await edit.nth(1).click();
  await edit.nth(0).click();
  await expect
    .poll(() => page.getByLabel('API 密钥', { exact: true }).inputValue())
    .toBe('sk-acme');
  await press('取消');
});

test('a provider from a preset can be given another name', async () => {
  await page.getByRole('button', { name: '编辑' }).nth(1).click();
  await fill('显示名称', '备用');
  await tells(page, '[role=status]', '提供方已保存', () => press('保存'));
  expect(await rows()).toEqual([expect.stringContaining('acme'), expect.stringContaining('备用')]);
});

test('deleting a provider closes its open form', async () => {
  await press('＋ 添加自定义提供方');
  await fill('Provider ID', 'brief');
  await fill('API 地址', provider.baseUrl);
  await press('创建提供方');
  await expect.poll(rows).toHaveLength(3);
  await page.getByRole('button', { name: '编辑' }).last().click();
  await page.getByRole('button', { name: '删除' }).last().click();
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click();
  await page.getByRole('form').waitFor({ state: 'detached' });
  await expect.poll(async () => (await stored()).providers.length).toBe(2);
});

test('a quick change of provider and model is stored, also when the page is left at once', async () => {
  await page.getByLabel('提供方', { exact: true }).selectOption('acme');
  await page.getByLabel('模型', { exact: true }).selectOption('star-old');
  await page.getByRole('button', { name: '首页' }).click();
  await expect
    .poll(async () => (await stored()).default)
    .toEqual({ providerId: 'acme', modelId: 'star-old' });
});

// Windows doesn't allow renaming an open file.
test.skipIf(process.platform === 'win32')(
  'a failure to read the providers is shown, and the next try loads them',
  async () => {
    const file = path.join(app.userData, 'tarnel.db');
    await page.getByTitle('首页').click();
    renameSync(file, `${file}.away`);
    await openSection();
    await page.getByText('读取失败：数据库文件已不在原处').waitFor();
    renameSync(`${file}.away`, file);
    await press('重试');
    await page.locator('.ai-providers > li').first().waitFor();
  },
);

// Windows doesn't allow replacing an open file.
test.skipIf(process.platform === 'win32')(
  'the providers of a restored backup are shown, and another choice of model keeps them',
  async () => {
    const file = path.join(app.userData, 'tarnel.db');
    const settled = () => expect.poll(() => statSync(`${file}-wal`).size).toBe(0);
    const before = await stored();
    await settled();
    copyFileSync(file, `${file}.backup`);
    const others = before.providers.filter(({ id }) => id !== 'acme');
    await page.evaluate((providers) => desk.aiConfig.save({ version: 1, providers }), others);
    await page.reload();
    await openSection();
    await expect.poll(rows).toHaveLength(others.length);
    await settled();
    copyFileSync(`${file}.backup`, file);
    // The next request opens the restored file, and the window loads anew.
    const asked = page.evaluate(() => desk.db.listGroups()).catch(() => {});
    await Promise.all([page.waitForEvent('load'), asked]);
    await openSection();
    await expect.poll(rows).toHaveLength(before.providers.length);
    await page.getByLabel('提供方', { exact: true }).selectOption('acme');
    await page.getByLabel('模型', { exact: true }).selectOption('star-large');
    await says('已保存到本地设置');
    expect((await stored()).providers).toEqual(before.providers);
  },
);

test('if the key cannot be stored safely, the form says so and keeps its entries', async () => {
  await restart({ VONDREL_TEST_KEY: '' });
  const before = await stored();
  await press('＋ 添加自定义提供方');
  await fill('Provider ID', 'nokey');
  await fill('API 地址', provider.baseUrl);
  await fill('API 密钥', 'sk-typed');
  await press('创建提供方');
  await says('保存失败：系统加密不可用');
  expect(await page.getByLabel('API 密钥', { exact: true }).inputValue()).toBe('sk-typed');
  expect(await stored()).toEqual(before);
});
