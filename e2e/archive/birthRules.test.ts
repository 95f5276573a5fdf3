/*
 * Checks that pillars in the Library follow a changed calculation rule even if the application is
 * killed right after the change. Both starts use the same data folder, so the second one finds the
 * persons and the setting that the first one stored.
 */
import { expect, test } from 'vitest';
import { startForTest } from '../harness';
import { folderOfTest } from '../harness/folders';

test('the Library shows each birth by the current rules, also after a crash', async () => {
  const userData = folderOfTest();
  const first = await startForTest({ userData });
  const page = await first.page();
  await page.getByTitle('档案库').click();
  await page.evaluate(async () => {
    // 23:30 lies in the double hour 子, which spans midnight, so the rule decides the day: first 戊辰
    // with the hour 壬子, after the change 己巳 with 甲子.
    await desk.db.addPerson({ name: '甲一', gender: 1, bornDate: '1984-02-04 23:30' });
    // Without a day no pillars can be worked out, and the row shows dashes.
    await desk.db.addPerson({ name: '乙二', gender: 0, bornDate: '1984-02' });
  });
  const row = (name: string) => page.getByRole('row', { name }).textContent();
  await expect.poll(() => row('甲一')).toContain('甲子丙寅戊辰壬子寅辰');
  expect(await row('乙二')).toContain('公历——');

  // The application is killed before the page can react to the new rule.
  await page.evaluate(() => desk.db.setSetting('mingpan.bazi.splitzi', 'true'));
  await first.kill();
  const second = await startForTest({ userData });
  const again = await second.page();
  await again.getByTitle('档案库').click();
  await again.getByText('甲子丙寅己巳甲子').waitFor();
  await second.quit();
});
