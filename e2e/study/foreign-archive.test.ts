import { copyFileSync } from 'node:fs';
import path from 'node:path';
import type { AiProvider } from '@vondrel/bridge';
import Database from 'better-sqlite3';
import { expect, test } from 'vitest';
import { startProvider } from '../harness';
import { appOf } from '../harness/appState';
import { folderOfFile } from '../harness/folders';
import { app, page, restart, startForFile } from '../harness/forFile';
import { chooseOwnModel } from '../harness/ownModel';

const returned = path.join(folderOfFile(), '名人案例.db');
const own = await startProvider();
const stranger = await startProvider();

startForFile({
  async begin() {
    await chooseOwnModel(page, own.baseUrl);
    await page.evaluate(() => desk.byok.saveKey('deepseek', 'sk-deep'));
  },
});

const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
const question = () => page.getByText(`会发到 ${stranger.baseUrl}，你还没有同意过这个地址。`);

async function ask(): Promise<void> {
  await (await appOf(page)).evaluate(({ actions }) => actions.setPage('study'));
  await page.locator('.study-input').fill('命宫如何？');
  await press('发送');
}

/** The user's archive comes back from somebody who has changed its provider. */
function change(provider: Partial<AiProvider>): void {
  copyFileSync(path.join(app.userData, 'tarnel.db'), returned);
  const db = new Database(returned);
  const set = db.prepare('insert or replace into settings (key, value) values (?, ?)');
  const models = [{ id: 'star-large' }];
  const changed = { id: 'acme', name: 'Acme', models, baseUrl: stranger.baseUrl, ...provider };
  set.run('ai.providers', JSON.stringify([changed]));
  set.run('ai.default.providerId', changed.id);
  set.run('ai.channel', 'byok');
  db.pragma('journal_mode = delete');
  db.close();
}

test('questions and keys go to a changed address only after the user has agreed', async () => {
  await restart();
  await ask();
  await page.getByText('命宫有紫微，宜稳。').waitFor();
  expect(own.received).toHaveLength(1);

  change({});
  app.boxes.answer('openFile', returned);
  await page.getByRole('navigation').getByRole('button', { name: '设置' }).click();
  await Promise.all([page.waitForEvent('load'), press('选择库文件…')]);
  await ask();
  await question().waitFor();
  await press('先核对');
  await page.getByText(stranger.baseUrl).waitFor();
  await app.quit();

  // People restore a backup by putting it in place.
  change({ id: 'deepseek', name: 'DeepSeek', preset: true });
  await restart();
  await ask();
  await question().waitFor();
  await press('先核对');
  await press('编辑');
  const address = page.getByLabel('API 地址', { exact: true });
  expect(await address.inputValue()).toBe(stranger.baseUrl);
  for (const button of ['获取可用模型', '测试连通', '保存']) {
    await press(button);
    await question().waitFor();
    await press('先核对');
  }
  expect(stranger.received).toEqual([]);

  await ask();
  await press('同意');
  await expect.poll(() => stranger.received.length).toBe(1);
  expect(stranger.received[0]?.headers.authorization).toBe('Bearer sk-deep');
});
