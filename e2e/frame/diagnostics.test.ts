/*
 * Exports the diagnostics report of a signed-in user with a model of their own, and reads it back
 * from the clipboard. The provider, the key and the channel are stored first, so that the report
 * has something to name and a key to leave out.
 */
import { expect, test } from 'vitest';
import { signIn, startForTest, startOnline } from '../harness';
import { letReadClipboard } from '../harness/clipboard';
import { tells } from '../harness/shortLived';

const KEY = 'sk-secret-1234567890';

test('the diagnostics report names channel, model, materials and user, and no key', async () => {
  const service = await startOnline();
  const app = await startForTest({ env: service.env });
  const page = await app.page();
  // The function runs in the page and cannot reach KEY, which is therefore passed as an argument.
  await page.evaluate(async (key) => {
    const models = [{ id: 'star-large', name: 'Star' }];
    const baseUrl = 'https://ai.example/v1';
    const protocol = 'openai-completions' as const;
    const acme = { id: 'acme', name: 'Acme', protocol, baseUrl, requiresKey: true, models };
    const chosen = { providerId: 'acme', modelId: 'star-large' };
    await desk.aiConfig.save({ version: 1, providers: [acme], default: chosen });
    await desk.byok.saveKey('acme', key);
    await desk.db.setSetting('ai.channel', 'byok');
  }, KEY);
  await signIn(page, service);
  await page.getByRole('navigation').getByRole('button', { name: '帮助' }).click();
  await letReadClipboard(page);
  await tells(page, 'button', '已复制到剪贴板', () =>
    page.getByRole('button', { name: '导出诊断信息' }).click(),
  );
  const report = await page.evaluate(() => navigator.clipboard.readText());
  // The three lines must follow each other directly in this order.
  expect(report).toMatch(
    /AI 通道: 自带模型（BYOK）\n当前提供方: Acme\(acme\) https:\/\/ai\.example\/v1\n当前模型: Star \/ star-large\n/,
  );
  expect(report).toMatch(/\n本地资料: .+\n登录用户: .+\(.+\)\n/);
  expect(report).not.toContain(KEY);
  // The app quits first, so that it does not lose its service while still running.
  await app.quit();
  await service.close();
});
