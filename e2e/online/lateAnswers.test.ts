/*
 * Holds back a page's first list, lets the user choose a tab meanwhile, and then releases the old
 * answer to see that the rows stay. One test body serves every entry of LISTS, which gives the
 * page, its request, the tab to choose and the selector of the rows.
 */
import { operations } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import type { PageKey } from '../../renderer/src/app/pageKeys';
import { signIn } from '../harness';
import { appOf } from '../harness/appState';
import { page, service, startForFile } from '../harness/forFile';

startForFile({ online: true });

const open = async (key: PageKey) =>
  (await appOf(page)).evaluate(({ actions }, next) => actions.setPage(next), key);

const { pay, message, community } = operations;
const LISTS: [
  key: PageKey,
  list: Parameters<typeof service.hold>[0],
  chosen: string,
  row: string,
][] = [
  ['market', pay.assetProductsPage, '技能', '.market-shelf li'],
  ['plaza', community.listSquare, '八字', '.plaza-card'],
  ['message', message.list, '系统', '.message-row'],
];

test.each(LISTS)(
  'on the page %s, a late answer does not replace what the user has chosen since',
  async (key, list, chosen, row) => {
    await signIn(page, service, '13900000000');
    await open('home');
    // Set while the home page is open, so that the request made on opening the list page is the
    // one caught.
    const held = service.hold(list);
    await open(key);
    await held.arrived;
    // The next requests are answered at once.
    service.behave({});
    await page.getByRole('tab', { name: new RegExp(`^${chosen}`) }).click();
    await page.locator(row).first().waitFor();
    const rows = () => page.locator(row).allTextContents();
    // Taken before the release, as the state the late answer must not change.
    const before = await rows();

    held.release();
    // This answer comes after the late one.
    await page.evaluate(() => desk.message.unread());
    expect(await rows()).toEqual(before);
  },
);
