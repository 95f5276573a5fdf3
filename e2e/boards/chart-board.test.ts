/*
 * Drives the board of 紫微斗数 in one running application: its styles, window sizes, flying lines,
 * layers of time, stepped hours, and what the archive keeps. Before each test the open charts are
 * closed and the default chart, born 1984-02-04 23:30, is opened in the style 四化. Window size,
 * settings and the state of the side panel are not reset there, so tests that change the size set
 * it back, and some rely on a panel left open earlier. Many checks poll, because the board follows
 * an action with a delay.
 */
import type { Locator } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { shownInTraditional } from '@vondrel/bridge/chinese';
import { appOf } from '../harness/appState';
import { lineEndsOffBorders } from '../harness/boardLines';
import { page, startForFile } from '../harness/forFile';
import { closeCharts, openChart, setSetting } from '../harness/openChart';

startForFile();
beforeEach(async () => {
  await closeCharts(page);
  await openChart(page);
  await pickStyle('四化');
});

const pickStyle = (name: string) => page.getByRole('tab', { name, exact: true }).click();
/**
 * A palace is addressed by its earthly branch, which keeps its place on the board while the palace
 * names change with the layer.
 */
const palace = (dizhi: string) => page.locator(`[data-dizhi=${dizhi}]`);
/**
 * The texts are, in order, the kind of chart, the style, the open layer and the state of the data.
 * Tests read the layer from here.
 */
const status = () => page.locator('.statusbar > span').allTextContents();
const center = () => page.locator('.mp-center-data').textContent();

const offBorders = (lines: string) => lineEndsOffBorders(page, lines);

// This test comes first, while the panel has its initial state. The panel then stays open.
test('in a narrow window the panel starts closed, and scrolls to each new section', async () => {
  const section = (title: string) =>
    page.locator('.timeline-section').filter({ has: page.getByRole('heading', { name: title }) });
  await page.setViewportSize({ width: 1024, height: 700 });
  await pickStyle('三合');
  expect(await section('大限').count()).toBe(0);
  await page.getByRole('button', { name: '时间维度' }).click();
  // A click on the first entry of one section opens the next, so the pairs have to run from the
  // decade down to the hour.
  for (const [from, to] of [
    ['大限', '流年'],
    ['流年', '流月'],
    ['流月', '流日'],
    ['流日', '流时'],
  ] as const) {
    await section(from).getByRole('button').first().click();
    await expect
      .poll(() =>
        section(to).evaluate((opened) => {
          const { top, bottom } = opened.getBoundingClientRect();
          const list = opened.parentElement!.getBoundingClientRect();
          // The new section has to lie wholly inside the visible part of its list; merely existing
          // further down isn't enough. Polling gives the scrolling time to finish.
          return top >= list.top && bottom <= list.bottom;
        }),
      )
      .toBe(true);
  }
  await page.setViewportSize({ width: 1460, height: 905 });
});

test('each style has its own cells, and its lines stay on the borders of the palaces', async () => {
  const styles = [
    ['四化', '.mp-sihua', '.fg-sanfang polyline, .fg-long-inner polyline'],
    ['飞星', '.mp-feixing', '.fg-sanfang polyline'],
    ['三合', '.mp-sanhe', '.fg-sanfang polyline'],
  ] as const;
  // The changes add up: small window, large font, panel toggled. The last three undo them in the
  // same order, so the next style starts from the same state. The lines are measured after every
  // step, since each may alter the size of the palaces.
  const changes = [
    () => page.setViewportSize({ width: 1024, height: 700 }),
    () => setSetting(page, 'app.fontScale', '150'),
    () => page.getByRole('button', { name: '时间维度' }).click(),
    () => page.setViewportSize({ width: 1460, height: 905 }),
    () => setSetting(page, 'app.fontScale', '100'),
    () => page.getByRole('button', { name: '时间维度' }).click(),
  ];
  for (const [name, cell, lines] of styles) {
    await pickStyle(name);
    // There is one cell of the style for each of the twelve palaces.
    await expect.poll(() => page.locator(cell).count()).toBe(12);
    expect(await status()).toEqual(['紫微斗数', name, '本命盘', '本地数据 · 未登录']);
    await expect.poll(() => offBorders(lines)).toBeLessThan(1);
    for (const change of changes) {
      await change();
      await expect.poll(() => offBorders(lines)).toBeLessThan(1);
    }
  }
});

test('in the smallest window a birth in a leap month is whole above the board', async () => {
  await page.setViewportSize({ width: 1024, height: 700 });
  await openChart(page, { name: '李小明', born: { year: 2023, month: 4, day: 18 } });
  const birth = page.getByText('农历 2023年闰二月廿八');
  // Text that is cut off has a scroll width greater than its visible width, so a difference of 0
  // means that the whole date can be read.
  expect(await birth.evaluate((text) => text.scrollWidth - text.clientWidth)).toBe(0);
  await page.setViewportSize({ width: 1460, height: 905 });
});

test('in a small upright window a closed panel leaves its room to the board', async () => {
  await page.setViewportSize({ width: 600, height: 800 });
  const rail = page.locator('.dock-rail');
  const panel = page.locator('.dock .side-panel');
  await rail.getByRole('button', { name: 'AI 解析' }).click();
  await panel.waitFor();
  // A second click on the button of an open panel closes it.
  await rail.getByRole('button', { name: 'AI 解析' }).click();
  await panel.waitFor({ state: 'hidden' });
  const heightOf = async (shown: Locator) => (await shown.boundingBox())!.height;
  // Under 60 pixels the rail is just a strip, and the closed panel takes up no height.
  expect(await heightOf(rail)).toBeLessThan(60);
  // The styles of panels don't apply to the question whether to save the chart first.
  await rail.getByRole('button', { name: '批注' }).click();
  expect(await heightOf(page.getByRole('dialog'))).toBeLessThan(250);
  await page.keyboard.press('Escape');
  // The panel of the layers is opened again, because later tests click its entries without opening
  // it first.
  await rail.getByRole('button', { name: '时间维度' }).click();
  await page.setViewportSize({ width: 1460, height: 905 });
});

test('a clicked palace shows where its stem flies, and a second click hides it', async () => {
  const labels = page.locator('.fg-feigong text');
  // 丙 sends 禄, 权, 科 and 忌 to 天同, 天机, 文昌 and 廉贞, in this order.
  await palace('寅').click();
  // The stem is 丙.
  await expect
    .poll(() => labels.allTextContents())
    .toEqual(['天同·禄', '天机·权', '文昌·科', '廉贞·忌']);
  const ends = await page.evaluate(() => {
    // The points of a line count from the corner of the drawing, while elementsFromPoint wants
    // window coordinates, so the corner is added.
    const { left, top } = document.querySelector('.fg-main')!.getBoundingClientRect();
    return [...document.querySelectorAll<SVGPolylineElement>('.fg-feigong polyline')].map(
      ({ points }) => {
        const end = points[points.length - 1]!;
        // The drawing lies over the stars, so all elements at the point are searched and not just
        // the topmost. Where a line misses its star the result is undefined, and the comparison
        // fails.
        const under = document
          .elementsFromPoint(end.x + left, end.y + top)
          .find((element) => element.matches('[data-star]'));
        return under?.getAttribute('data-star');
      },
    );
  });
  expect(ends).toEqual(['天同', '天机', '文昌', '廉贞']);
  await palace('寅').click();
  await expect.poll(() => labels.count()).toBe(0);

  // Enter selects a palace, too. A change of the layer clears the selection.
  await palace('寅').press('Enter');
  await expect.poll(() => labels.count()).toBe(4);
  // The first click opens the decade and the second closes it. The layer is then the same as
  // before, but the selected palace must be gone.
  await page.getByRole('button', { name: /^36-45/ }).click();
  await page.getByRole('button', { name: /^36-45/ }).click();
  await expect.poll(status).toContain('本命盘');
  expect(await labels.count()).toBe(0);
});

test('the labels of flying lines leave the button free that hides the centre', async () => {
  const labels = page.locator('.fg-feigong text');
  // The button is measured once, outside the page, and handed to the evaluated function as an
  // argument, because that function can't see variables of the test.
  const eye = (await page.getByRole('button', { name: '隐藏中宫' }).boundingBox())!;
  for (const branch of ['子', '未']) {
    await palace(branch).click();
    await expect.poll(() => labels.count()).toBe(4);
    const isCovered = () =>
      labels.evaluateAll(
        (all, { x, y, width, height }) =>
          all.some((label) => {
            const { left, right, top, bottom } = label.getBoundingClientRect();
            // Two boxes overlap only if they do so in both directions; boxes that merely share an
            // edge don't count.
            return left < x + width && right > x && top < y + height && bottom > y;
          }),
        eye,
      );
    await expect.poll(isCovered).toBe(false);
    await palace(branch).click();
  }
});

test('the characters of a name stand below each other in any font', async () => {
  // This font has no metrics for vertical writing. Without it, the default font is tested.
  await setSetting(page, 'app.fontFamily', 'WenQuanYi Zen Hei');
  for (const style of ['四化', '飞星', '三合']) {
    await pickStyle(style);
    const tight = await page.locator('[data-star], .mp-ganzhi').evaluateAll((names) =>
      names.flatMap(({ firstChild, textContent }) => {
        // A range around each of the first two characters gives their boxes, which the element
        // itself doesn't offer. This needs names of at least two characters in a single text node.
        const tops = [0, 1].map((at) => {
          const range = document.createRange();
          range.setStart(firstChild!, at);
          range.setEnd(firstChild!, at + 1);
          return range.getBoundingClientRect();
        });
        // The second character has to start at least 95% of a character's width below the first.
        // At 20 pixels that is 19; characters side by side have a distance of 0 and are reported
        // by name.
        return tops[1]!.top - tops[0]!.top < tops[0]!.width * 0.95 ? textContent : [];
      }),
    );
    expect(tight).toEqual([]);
  }
  await setSetting(page, 'app.fontFamily', '');
});

test('selecting a palace moves nothing that is written on the board', async () => {
  // The label .mp-zhuangong is left out because selecting a palace is what writes it. The rest is
  // compared as text with position and size, so a shift of a fraction of a pixel shows up.
  const texts = () =>
    page.locator('[data-dizhi] span:not(.mp-zhuangong)').evaluateAll((spans) =>
      spans.map((span) => {
        const { x, y, width, height } = span.getBoundingClientRect();
        return [span.textContent, x, y, width, height].join(' ');
      }),
    );
  await setSetting(page, 'mingpan.sanhe.showZhuanGong', '1');
  for (const name of ['四化', '三合']) {
    await pickStyle(name);
    const before = await texts();
    await palace('寅').click();
    // Without this wait the board might be read before the selection took effect, and the
    // comparison would prove nothing.
    await page.locator('.mp-star-hit').first().waitFor();
    expect(await texts()).toEqual(before);
  }
  // Seen from the selected 寅, 丑 is the next palace, so its label names it as the 兄 of that 命.
  expect(await palace('丑').locator('.mp-zhuangong').textContent()).toBe('命之兄');
});

test('繁體 also applies to text that changes in place, not to a name in a question', async () => {
  await setSetting(page, 'app.complex', '1');
  await openChart(page, { name: '马东', born: { year: 1990, hour: 8 } });
  await pickStyle('三合');
  await page.getByRole('button', { name: '起限前' }).click();
  await expect.poll(status).toContain('大限');
  // The text is taken after the layer has changed, so it includes words that were replaced in
  // place and not just those of the first rendering.
  const shown = await page.locator('.chart-page').innerText();
  await page.getByText('批註', { exact: true }).click();
  // The sentence is in traditional characters, but the name inside the brackets keeps its
  // simplified 马.
  await page.getByText('是否先將「马东」保存到檔案庫').waitFor();
  await page.keyboard.press('Escape');
  // The setting is put back before the collected text is checked, so a failure below doesn't leave
  // later tests in traditional characters.
  await setSetting(page, 'app.complex', '0');
  expect(shown).toContain('马东');
  // The branch 丑 is written the same in both scripts; a conversion by single characters could turn
  // it into 醜.
  expect(shown).toContain('己丑');
  // Converting text that is already traditional must change nothing. The names are passed along
  // because they stay as they were entered.
  expect(shownInTraditional(shown, ['马东', '马', '张'])).toBe(shown);
});

test('the panel opens each layer down to the hour, and closes them again', async () => {
  await pickStyle('三合');
  const steps = [
    ['起限前', '大限'],
    ['1984 甲子', '流年'],
    ['正月 丙寅', '流月'],
    ['初二 丁卯', '流日'],
    ['子时 庚子', '流时'],
  ] as const;
  for (const [entry, layer] of steps) {
    await page.getByRole('button', { name: entry }).click();
    await expect.poll(status).toContain(layer);
  }
  // With all five layers open, the list of months still offers the last month of the year.
  expect(await page.getByRole('button', { name: '腊月 丁丑' }).count()).toBe(1);
  for (const [i, [entry]] of steps.toReversed().entries()) {
    await page.getByRole('button', { name: entry }).click();
    // Closing a layer leads to the one above it. For i = 0 the hour closes and at(-2) is 流日; for i
    // = 4 at(-6) is undefined, which leaves the birth chart. toReversed returns a copy, so steps
    // keeps its order for this lookup.
    await expect.poll(status).toContain(steps.at(-2 - i)?.[1] ?? '本命盘');
  }
});

test('a chosen year stays after a visit to the settings, unless a chart rule changes', async () => {
  await page.getByRole('button', { name: '起限前' }).click();
  await page.getByRole('button', { name: '1984 甲子' }).click();
  await expect.poll(status).toContain('流年');
  const state = await appOf(page);
  // The setting is changed while the board is gone from the page, so the chosen year has to
  // survive outside the board. Waiting for the detached board makes sure of that.
  const set = async (key: Parameters<typeof setSetting>[1], value: string) => {
    await state.evaluate(({ actions }) => actions.setPage('settings'));
    await page.locator('.mp-board').waitFor({ state: 'detached' });
    await setSetting(page, key, value);
    await state.evaluate(({ actions }) => actions.setPage('chart'));
    await page.locator('.mp-board').waitFor();
  };
  // This setting only concerns what is shown, so the year stays. The rule for leap months below
  // changes the chart itself, and the board returns to the birth chart.
  await set('mingpan.sihua.showGod', '0');
  await expect.poll(status).toContain('流年');
  await set('mingpan.leapMonth', 'nextMonth');
  await expect.poll(status).toContain('本命盘');
});

test('ages, years and palace names on the board open their layers', async () => {
  await palace('午').getByText('46-55岁').click();
  await expect.poll(status).toContain('大限');
  expect(await palace('午').textContent()).toContain('大命');
  // By the count that starts at 1 in the year of birth, 2038 is the age 2038 − 1984 + 1 = 55, the
  // last year of the decade just opened.
  await palace('午').getByText('2038年').click();
  await expect.poll(status).toContain('流年');
  await palace('午').getByText('官禄').click();
  await expect.poll(status).toContain('本命盘');
});

test('hour and day are stepped and restored, and the eye hides the person', async () => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  // ↓ steps forwards and ↑ backwards. From 23:30 the hour wraps to 00:30 while the date stays 4
  // February; only the buttons for the day change the date.
  await press('时↓');
  await expect.poll(center).toContain('钟表时间:1984-02-04 00:30:00');
  await press('日↑');
  await expect.poll(center).toContain('钟表时间:1984-02-03 00:30:00');
  // One reset takes back the stepped hour and the stepped day together.
  await press('重置');
  await expect.poll(center).toContain('钟表时间:1984-02-04 23:30:00');
  // The head and the tab say that the board was stepped, and the head leads back as well.
  const tab = page.getByRole('tab', { name: '紫微 · 已调' });
  expect(await tab.count()).toBe(0);
  await press('时↑');
  await tab.waitFor();
  await press('已调');
  await expect.poll(center).toContain('钟表时间:1984-02-04 23:30:00');
  expect(await tab.count()).toBe(0);
  await press('隐藏中宫');
  await expect.poll(center).toContain('姓名：**');
  // Hiding the name alone isn't enough: the date of birth must disappear from the centre as well.
  expect(await center()).not.toContain('1984');
  await press('显示中宫');
  expect(await center()).toContain('姓名：张三');
});

test('the archive records the birth as it was opened, not a stepped hour', async () => {
  const uid = await page.evaluate(async () => {
    const person = await desk.db.addPerson({
      groupId: null,
      name: '李四',
      gender: 1,
      bornDate: '1984-02-04 23:30',
      dateType: 'EN',
      monthType: 'NORMAL',
    });
    return person.uid;
  });
  // Returns the statistics of the person, the stored eight characters and the number of snapshots
  // together, so that one poll can wait for all three.
  const recorded = () =>
    page.evaluate(async (id) => {
      const stats = await desk.db.listPersonStats();
      const { bazi } = (await desk.db.getPerson(id)) ?? {};
      const opened = await desk.db.listSnapshots();
      return [stats.find((stat) => stat.uid === id), bazi, opened.length] as const;
    }, uid);
  // This chart has another hour than the archive, as if the person had been edited meanwhile.
  await openChart(page, { name: '李四', uid, born: { hour: 5 } });
  await expect.poll(center).toContain('05:30:00');
  await openChart(page, { name: '李四', uid });
  // The person was opened twice, yet one snapshot is expected, and the values belong to 23:30, not
  // to the chart with the hour 5.
  await expect.poll(recorded).toMatchObject([{ mingDizhi: '寅' }, '甲子丙寅戊辰壬子', 1]);
  const [asBorn] = await recorded();
  await page.getByRole('button', { name: '时↑', exact: true }).click();
  // Waiting for the stepped hour on the board comes first; otherwise the archive would be compared
  // before the step could have reached it.
  await expect.poll(center).toContain('22:30:00');
  expect((await recorded())[0]).toEqual(asBorn);
});

test('a date that does not exist is explained, and the other tabs still work', async () => {
  await openChart(page, { name: '错日', born: { month: 2, day: 30 } });
  await page.getByText('历法中没有这个出生时间').waitFor();
  expect(await page.locator('.chart-person').textContent()).toBe('错日男 · 1984-02-30 23:30');
  // This is the chart opened before the test. It has to be drawn although the other tab holds an
  // impossible date.
  await page.getByRole('tab', { name: '张三' }).click();
  await expect.poll(() => palace('寅').count()).toBe(1);
});

test('the board changes its width only once when another panel takes the place of one', async () => {
  await page.setViewportSize({ width: 1024, height: 700 });
  const state = await appOf(page);
  await state.evaluate(({ actions }) => actions.setRightDock('timeline'));
  await page.locator('.timeline-section').first().waitFor();
  // The code of the panel AI 研习 is loaded while it opens.
  for (const panel of ['study', 'timeline', 'help', 'timeline'] as const) {
    const widths = await state.evaluate(async ({ actions }, key) => {
      const board = document.querySelector('.mp-board')!;
      // The set starts with the current width and gains an entry only when a frame shows a new
      // one.
      const seen = new Set([board.clientWidth]);
      actions.setRightDock(key);
      // Only frames with a visible panel count towards the twenty. While the code of a panel is
      // still loading the loop goes on, so it can't end before the new panel has appeared and
      // settled.
      for (let rest = 20; rest > 0;) {
        await new Promise(requestAnimationFrame);
        seen.add(board.clientWidth);
        const panels = [...document.querySelectorAll('.timeline-section, .side-panel')];
        if (panels.some((each) => each.checkVisibility())) rest--;
      }
      return [...seen];
    }, panel);
    // Two widths mean one change, from the old panel to the new. A third would show that the board
    // widened in between, as if the first panel had closed before the next one opened.
    expect(widths, panel).toHaveLength(2);
  }
  await page.setViewportSize({ width: 1460, height: 905 });
});
