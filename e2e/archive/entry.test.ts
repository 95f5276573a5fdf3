/*
 * Drives the dialog for a person's birth data with keys, mouse, wheel and input-method text, then
 * checks the dialog, the charts and the stored persons. The tests work on one page: the open hook
 * assigns the dialog's locator, and a reload after each test drops what is left of its entry. A
 * test that leaves the dialog open has to cancel it first, and one that changes the window size or
 * the script has to change it back. Where a state or a deletion has to come from outside the
 * dialog, the tests call desk.db inside the page.
 */
import type { Locator } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { appOf } from '../harness/appState';
import { page, startForFile } from '../harness/forFile';

/**
 * Assigned in open. The helpers that use it are functions, so they read it only when a test calls
 * them.
 */
let dialog: Locator;

startForFile({
  async open() {
    dialog = page.getByRole('dialog');
    await page.getByTitle('档案库').click();
  },
});
afterEach(async () => {
  // A reload clears the entry that the dialog remembers.
  await page.reload();
});

/**
 * The label is matched in simplified characters, so the test that switches to traditional ones
 * looks up the button by its other name.
 */
const add = () => page.getByRole('button', { name: '＋ 添加档案' });
/**
 * Without exact, the name 年 would also match the select 年柱天干, because a select has the role
 * combobox too.
 */
const wheel = (name: string) => dialog.getByRole('combobox', { name, exact: true });
const alert = () => dialog.getByRole('alert');

/** Presses the keys in turn; other texts are typed. */
async function keys(...strokes: string[]) {
  // A single character or a capitalised Latin word, such as "9" or "Tab", is pressed as a key.
  // "2020", "-4" and "张三" do not match and are typed. A combination such as "Shift+F10" would be
  // typed as well, so it cannot be passed here.
  for (const stroke of strokes) {
    if (/^([A-Z][A-Za-z]+|.)$/.test(stroke)) await page.keyboard.press(stroke);
    else await page.keyboard.type(stroke);
  }
}

test('with an empty archive, a person can be added while asking the AI', async () => {
  const state = await appOf(page);
  await state.evaluate(({ actions }) => actions.setPage('study'));
  await page.getByRole('button', { name: /从档案库选择/ }).click();
  // This button belongs to the picker for a chart, so saving must also select the new person
  // there, not just store it.
  await add().click();
  await dialog.getByLabel('姓名').fill('李四');
  await dialog.getByRole('button', { name: '保存并选中' }).click();
  await page.locator('.study-case', { hasText: '李四' }).waitFor();
  // Goes back to the library, because the next test begins with the add button on that page.
  await state.evaluate(({ actions }) => actions.setPage('library'));
  await page.getByRole('heading', { name: '档案库' }).waitFor();
});

test('a birth in a leap month is entered by keyboard, charted twice and opened again', async () => {
  await add().focus();
  await keys('Enter');
  await dialog.waitFor();
  // Name, gender, then the lunar date: 2020 闰四月 初九, 23:30.
  await keys('张三', 'Enter', 'Tab', 'Tab', 'ArrowRight');
  // A leap month is typed as a negative number: -4 gives 闰四月, while 4 would be the ordinary fourth
  // month. Enter takes the month from its list, and Tab leads on to the day, the hour and the
  // minute.
  await keys('Tab', '2020', 'Tab', '-4', 'Enter', 'Tab', '9', 'Tab', '23', 'Tab', '30');
  await keys('Tab', 'ArrowRight', 'Tab');
  expect(await wheel('月').textContent()).toContain('闰四月');
  // 23:30 already counts as 子, the double hour that runs from 23:00 to 1:00.
  expect(await wheel('时').textContent()).toContain('23 子时');
  await dialog.getByLabel('省份').selectOption('新疆');
  await dialog.getByLabel('城市').selectOption('乌鲁木齐');
  await dialog.getByRole('tab', { name: '紫微+八字' }).click();
  await dialog.getByLabel('所属分组').selectOption('朋友');
  await dialog.getByRole('button', { name: '排盘并保存' }).press('Enter');

  const center = page.locator('.mp-center-data');
  // Gives undefined as long as the centre of the chart shows no complete time, so polling goes on
  // until the chart is drawn.
  const solarTime = async () =>
    /真太阳时:(\S+ \S{8})/.exec((await center.textContent()) ?? '')?.[1];
  // 闰四月初九 is 31 May; 87.617° E lies 2 h 9 min 32 s behind 120°, and the sun is 2 min ahead.
  await expect.poll(solarTime).toMatch(/^2020-05-31 21:22:/);
  // 23:30 less 2:09:32 is 21:20:28, and the lead of the sun brings it to 21:22. The pattern above
  // leaves the seconds open, so the whole text is kept for comparison with the reopened chart.
  const shown = await solarTime();
  const tabs = page.locator('.tabbar').getByText('张三');
  // One tab for 紫微 and one for 八字. The count does not wait, but the polling above has already seen
  // a chart.
  expect(await tabs.count()).toBe(2);

  // Empties the saved session, so that the reload does not bring the two tabs back and the chart
  // has to be built from the stored person.
  await page.evaluate(() => localStorage.setItem('vdl.session.v1', 'null'));
  await page.reload();
  await page.getByTitle('首页').click();
  // The entry shows the birth as it was entered, with the leap month as 闰04 and the clock time
  // 23:30, not the solar time.
  await page.getByRole('button', { name: /张三.*农历2020-闰04-09 23:30 · 紫微/ }).click();
  // Equal down to the second only if the leap month and the place of birth were both stored with
  // the person.
  await expect.poll(solarTime).toBe(shown);
});

test('a lunar year offers its own months, and a date that does not exist is refused', async () => {
  await add().click();
  await dialog.getByLabel('姓名').fill('李四');
  await dialog.getByRole('tab', { name: '农历' }).click();
  await wheel('年').focus();
  // Tab takes over the year, and Enter then opens the list of months for it.
  await keys('1984', 'Tab', 'Enter');
  const months = await dialog.getByRole('listbox').getByRole('option').allTextContents();
  // 1984 has thirteen lunar months, with the leap month directly after the tenth.
  expect(months.join()).toBe('正月,二月,三月,四月,五月,六月,七月,八月,九月,十月,闰十月,冬月,腊月');
  // Escape may close only the list. If it reached the dialog as well, the whole entry would be
  // lost.
  await keys('Escape');
  expect(await dialog.isVisible()).toBe(true);

  await wheel('年').focus();
  await keys('2020', 'Tab', '-4', 'Enter');
  await wheel('年').focus();
  // 1990 has a leap month too, but it follows the fifth month. The field still keeps 闰四月 instead
  // of quietly choosing another month, and the mistake is reported on saving.
  await keys('1990', 'Enter');
  expect(await wheel('月').textContent()).toContain('闰四月');
  await dialog.getByRole('button', { name: '仅保存' }).click();
  expect(await alert().textContent()).toBe('农历日期无效，请检查该年是否闰月/该月天数');
  const focused = () => page.evaluate(() => document.activeElement?.getAttribute('aria-label'));
  // A refused entry puts the focus on the field to correct, here the first one of the date.
  await expect.poll(focused).toBe('年');
  // A name of spaces counts as missing. The date is still wrong at this point, so the focus on 姓名
  // also shows that the name is checked first.
  await dialog.getByLabel('姓名').fill(' ');
  await dialog.getByRole('button', { name: '仅保存' }).click();
  await expect.poll(focused).toBe('姓名');
  // An entry that is not cancelled would outlast the reload.
  await dialog.getByRole('button', { name: '取消' }).click();
});

test('four pillars are converted to a solar date and time', async () => {
  await add().click();
  await dialog.getByLabel('姓名').fill('王五');
  await dialog.getByRole('tab', { name: '四柱' }).click();
  // The stem has to be chosen before the branch, because it decides which branches the second
  // select offers.
  const choose = (pillar: string, gan: string, zhi: string) =>
    dialog
      .getByLabel(`${pillar}天干`)
      .selectOption(gan)
      .then(() => dialog.getByLabel(`${pillar}地支`).selectOption(zhi));
  await choose('年柱', '甲', '子');
  const branches = await dialog.getByLabel('年柱地支').getByRole('option').allTextContents();
  // Stems and branches pair only by equal parity, so 甲 leaves six of the twelve branches. The
  // leading 地支 is the text of the option that stands for no choice.
  expect(branches.join('')).toBe('地支子寅辰午申戌');
  await dialog.getByLabel('年柱天干').selectOption('乙');
  // The month, day and hour pillars have not been chosen yet, so the chart is refused.
  await dialog.getByRole('button', { name: '仅排盘' }).click();
  expect(await alert().textContent()).toBe('请完整选择四柱的天干地支');

  await choose('年柱', '甲', '子');
  await choose('月柱', '丙', '寅');
  // 立春 came at 23:19 of that 戊辰 day: only its late 子 hour belongs to the new year.
  await choose('日柱', '戊', '辰');
  await choose('时柱', '壬', '子');
  await dialog.getByRole('button', { name: '仅排盘' }).click();
  // 23:59 lies in the 子 hour and after 23:19. At 23:00 the day and the double hour would be the
  // same, but the year would still be 癸亥 and the month 乙丑.
  await page.getByText('1984-02-04 23:59:00').first().waitFor();
});

test('a time field changes by wheel, by dragging and by typing', async () => {
  await add().click();
  const hour = wheel('时');
  const text = () => hour.textContent();
  const box = (await hour.boundingBox())!;
  const [x, y] = [box.x + 30, box.y + 12];
  await page.mouse.move(x, y);
  // One notch of 120 downwards adds an hour, and the opposite notch takes it away again.
  await page.mouse.wheel(0, 120);
  await expect.poll(text).toContain('13时');
  await page.mouse.wheel(0, -120);
  await expect.poll(text).toContain('12时');

  const list = dialog.getByRole('listbox');
  await page.mouse.down();
  // 24 pixels downwards turn 12 into 15, which makes eight pixels an hour.
  await page.mouse.move(x, y + 24);
  await expect.poll(text).toContain('15时');
  // At that rate 500 pixels upwards are about 62 hours, far more than the twelve that lead down to
  // 0.
  await page.mouse.move(x, y - 500);
  await page.mouse.up();
  await expect.poll(text).toContain('0时');
  // A drag must not end as a click, which would open the list.
  expect(await list.count()).toBe(0);

  // A press that moves by a few pixels still counts as a click.
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x, y + 3);
  await page.mouse.up();
  await list.waitFor();
  // 99 is no hour. Leaving the field turns it into the highest one, 23.
  await keys('99');
  // This click does two things: it takes over the hour, and it opens the list of minutes used
  // below.
  await wheel('分').click();
  expect(await text()).toContain('23时');

  // The Enter that confirms an input method's text must not choose an entry.
  const typing = await page.context().newCDPSession(page);
  await typing.send('Input.imeSetComposition', { text: '5', selectionStart: 1, selectionEnd: 1 });
  await page.evaluate(() => {
    // isComposing marks the key as one that the input method is still using. The field has to look
    // at it, as the key itself is an ordinary Enter.
    const init = { key: 'Enter', isComposing: true, bubbles: true, cancelable: true };
    document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', init));
  });
  expect(await list.count()).toBe(1);
  // Full-width digits and the unit 分 are accepted: ５９分 is read as 59.
  await typing.send('Input.insertText', { text: '５９分' });
  await keys('Enter');
  expect(await wheel('分').textContent()).toContain('59分');
  expect(await list.count()).toBe(0);

  // Resizing the window moves the field, so its open list closes.
  await wheel('日').click();
  // Only the event is sent and the window keeps its size, so the click positions below stay valid.
  await page.evaluate(() => window.dispatchEvent(new Event('resize')));
  await list.waitFor({ state: 'detached' });
  await wheel('分').focus();

  // The first click beside the dialog closes the list, the second the dialog.
  await keys('7');
  await page.mouse.click(5, 5);
  // The click that closes the list also takes over the typed 7 instead of dropping it.
  expect(await wheel('分').textContent()).toContain('7分');
  await page.mouse.click(5, 5);
  expect(await dialog.count()).toBe(0);
});

test('a birth is entered as it is typed while an answer arrives behind the dialog', async () => {
  // Imitates an answer that scrolls along as it grows, outside the dialog. If such scrolling
  // closed the open list or reset the field, digits would be lost between two keystrokes.
  await page.evaluate(() => {
    const answer = document.createElement('div');
    Object.assign(answer.style, { position: 'fixed', height: '99px', overflow: 'auto' });
    answer.textContent = '命'.repeat(9000);
    document.body.append(answer);
    const arrive = () => {
      answer.scrollTop += 2;
      // The loop ends by itself once the element has left the page.
      if (answer.isConnected) requestAnimationFrame(arrive);
    };
    arrive();
  });
  await add().click();
  await wheel('年').focus();
  for (const text of ['1977', '8', '25', '23', '45']) {
    // The delay lets the answer scroll between the digits. Typed at once, they could all arrive
    // before the next frame.
    await page.keyboard.type(text, { delay: 40 });
    await page.keyboard.press('Tab');
  }
  const fields = await dialog.getByRole('combobox').allTextContents();
  // The selects of the dialog, such as the one for the group, are comboboxes too, so only the
  // first five are compared.
  expect(fields.slice(0, 5).join(' ')).toBe('1977年 8月 25日 23时 45分');
  await dialog.getByRole('button', { name: '取消' }).click();
});

test('scrolling a dialog leaves the dates alone that come under the pointer', async () => {
  const size = page.viewportSize() ?? { width: 1460, height: 905 };
  // The window is made so low that the body of the dialog has to scroll.
  await page.setViewportSize({ width: 1024, height: 420 });
  await add().click();
  const year = wheel('年');
  const { x, y } = (await year.boundingBox())!;
  // The pointer starts 20 pixels above the year. Scrolling then moves the field up to it, although
  // the mouse hardly moves.
  await page.mouse.move(x + 9, y - 20);
  for (let notch = 0; notch < 4; notch++) {
    await page.mouse.wheel(0, 30);
    await page.waitForFunction(() => new Promise((resolve) => requestAnimationFrame(resolve)));
    // A mouse trembles when its wheel is turned.
    await page.mouse.move(x + 9 + (notch % 2), y - 20);
  }
  // Makes sure that the field has really passed the pointer. Otherwise the unchanged year below
  // would prove nothing.
  await expect.poll(async () => (await year.boundingBox())!.y).toBeLessThan(y - 20);
  expect(await year.textContent()).toBe('2000年');

  // An open list follows its field.
  await year.focus();
  await page.keyboard.type('1977');
  await dialog.locator('.modal-body').evaluate((body) => body.scrollBy(0, -20));
  await page.waitForFunction(() => new Promise((resolve) => requestAnimationFrame(resolve)));
  // Had scrolling closed the list and dropped the typed text, Tab would find no 1977 to take over.
  await page.keyboard.press('Tab');
  expect(await year.textContent()).toBe('1977年');
  await page.setViewportSize(size);
  await dialog.getByRole('button', { name: '取消' }).click();
});

test('a place that is chosen in traditional characters is stored in simplified ones', async () => {
  const showTraditional = async (on: boolean) => {
    // The value is passed as an argument because the function runs in the page, where the
    // variables of the test do not exist.
    await (await appOf(page)).evaluate(({ actions }, value) => actions.setComplex(value), on);
  };
  await showTraditional(true);
  await page.getByRole('button', { name: '＋ 添加檔案' }).click();
  await dialog.getByLabel('姓名').fill('周八');
  await dialog.getByRole('tab', { name: '使用', exact: true }).click();
  await dialog.getByLabel('省份').selectOption({ label: '遼寧' });
  await dialog.getByLabel('城市').selectOption({ label: '大連' });
  await dialog.getByRole('button', { name: '僅保存' }).click();
  await dialog.waitFor({ state: 'detached' });
  // Relies on listPersons giving the person just saved first.
  const [saved] = await page.evaluate(() => desk.db.listPersons());
  // Province and city are stored as one text in simplified characters, together with the longitude
  // of the city that was chosen by its traditional label.
  expect(saved).toMatchObject({ name: '周八', city: '辽宁大连', longitude: 121.602 });
  await showTraditional(false);

  // For the next person the dialog keeps the name and 使用, but not the place of birth.
  await page.getByRole('button', { name: '＋ 添加档案' }).click();
  expect(await dialog.getByLabel('姓名').inputValue()).toBe('周八');
  expect(await dialog.getByLabel('省份').inputValue()).toBe('');
  await dialog.getByRole('button', { name: '仅保存' }).click();
  expect(await alert().textContent()).toBe('请选择出生城市，或不使用真太阳时');
  await dialog.getByLabel('省份').selectOption('上海');
  // 上海 is both province and city, so choosing the province fills in the city.
  expect(await dialog.getByLabel('城市').inputValue()).toBe('上海');
  // The complaint goes away as soon as its cause does, without another attempt to save.
  expect(await alert().textContent()).toBe('');
  await dialog.getByRole('button', { name: '取消' }).click();
});

test('a deleted person cannot be saved again, and an edit reaches the open charts', async () => {
  const uid = await page.evaluate(async () => {
    const born = { bornDate: '1990-05-03 08:07', gender: 1 };
    await desk.db.addPerson({ name: '赵六', ...born });
    return (await desk.db.addPerson({ name: '孙七', ...born })).uid;
  });
  await page.reload();
  await page.getByTitle('档案库').click();
  const row = (name: string) => page.getByRole('row', { name });
  await row('孙七').waitFor();
  // Opens the editor before the list has noticed the deletion.
  await row('孙七')
    .getByRole('button', { name: '编辑' })
    .evaluate((edit: HTMLElement, gone) => {
      // Not awaited on purpose: the click has to follow in the same step, before the row can
      // vanish.
      void desk.db.deletePerson(gone);
      edit.click();
    }, uid);
  await dialog.getByText('这份档案已不存在').waitFor();
  expect(await dialog.getByRole('button', { name: '保存修改' }).count()).toBe(0);
  await dialog.getByRole('button', { name: '取消' }).click();
  // The rows below move up, which must not happen during the next double click.
  await row('孙七').waitFor({ state: 'detached' });

  await row('赵六').dblclick();
  await page.locator('.tabbar').getByText('赵六').waitFor();
  await page.getByTitle('档案库').click();
  await row('赵六').getByRole('button', { name: '编辑' }).click();
  await dialog.getByLabel('姓名').fill('赵六六');
  await wheel('时').focus();
  await keys('9', 'Tab');
  await dialog.getByLabel('姓名').press('Enter');
  // Only the hour was typed, so the minutes stay at 07. The move from 08:07 to 09:07 passes from
  // the 辰 into the 巳 hour, which makes the last pillar 丁巳.
  await row('赵六六').getByText('1990-05-03 09:07').waitFor();
  // The pillars are updated, although no chart of the new birth has been opened.
  await row('赵六六').getByText('庚午庚辰戊辰丁巳').waitFor();
  await page.getByTitle(/紫微斗数/).click();
  await page.getByText('紫微斗数', { exact: true }).first().click();
  // This chart was opened before the edit, so it has to take over the new hour without being
  // opened again.
  await page.getByText('1990-05-03 09:07:00').first().waitFor();

  await page.getByTitle('档案库').click();
  await row('赵六六').getByRole('button', { name: '编辑' }).click();
  await dialog.getByLabel('姓名').fill('赵七');
  await page.evaluate(async () => {
    // The archive still has the old name, because 赵七 stands only in the open dialog.
    const { uid: open } = (await desk.db.listPersons()).find(({ name }) => name === '赵六六')!;
    await desk.db.deletePerson(open);
  });
  await dialog.getByRole('button', { name: '保存修改' }).click();
  await dialog.getByText('更新失败：这份档案已不存在').waitFor();
  await dialog.getByRole('button', { name: '取消' }).click();
});

test('a person without a full birth date has no chart until it is entered', async () => {
  // Written straight to the archive, with a year and a month but no day.
  await page.evaluate(() => desk.db.addPerson({ name: '郑十', gender: 1, bornDate: '1990-05' }));
  await page.getByTitle('档案库').click();
  const row = page.getByRole('row', { name: '郑十' });
  await row.dblclick();
  await dialog.getByText('「郑十」的档案没有完整的出生日期').waitFor();
  await dialog.getByRole('button', { name: '确定' }).click();
  await row.getByRole('button', { name: '编辑' }).click();
  await wheel('日').focus();
  await keys('17', 'Tab');
  await dialog.getByRole('button', { name: '保存修改' }).click();
  // The year and month were kept and only the day was typed. The missing time becomes 12:00.
  await row.getByText('1990-05-17 12:00').waitFor();
  await row.dblclick();
  await page.getByText('1990-05-17 12:00:00').first().waitFor();
});

/** Presses the control again and again until it is gone. The page can work in between. */
const pressUntilGone = (control: Locator) =>
  control.evaluate(async (element: HTMLElement) => {
    // Waiting for a message lets other tasks of the page run between two presses. An already
    // resolved promise would not, and nested timers are slowed down to some milliseconds, which
    // makes the presses rarer.
    const { port1, port2 } = new MessageChannel();
    // There is no limit: if the control stays, the test ends only by its timeout.
    while (element.isConnected) {
      const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true });
      // A text field is submitted by Enter, other controls are clicked.
      if (element instanceof HTMLInputElement) element.dispatchEvent(enter);
      else element.click();
      await new Promise((resolve) => {
        port1.onmessage = resolve;
        port2.postMessage(null);
      });
    }
  });

test('pressing a button repeatedly saves one person and creates one group', async () => {
  await page.getByTitle('档案库').click();
  // The chart page, which is still shown for a moment, has a button with the same name.
  await page.getByRole('heading', { name: '档案库' }).waitFor();
  await add().click();
  await dialog.getByLabel('姓名').fill('王五');
  await pressUntilGone(dialog.getByRole('button', { name: '仅保存' }));
  await page.getByRole('button', { name: '＋ 新建分组' }).click();
  await dialog.getByLabel('分组名称').fill('同门');
  await pressUntilGone(dialog.getByLabel('分组名称'));
  const [persons, groups] = await page.evaluate(() =>
    Promise.all([desk.db.listPersons(), desk.db.listGroups()]),
  );
  // The test of the four pillars only charted its 王五 and did not save it, so a single one is
  // expected.
  expect(persons.filter(({ name }) => name === '王五')).toHaveLength(1);
  expect(groups.filter(({ groupName }) => groupName === '同门')).toHaveLength(1);
});
