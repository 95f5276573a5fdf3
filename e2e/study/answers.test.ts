import { readFileSync } from 'node:fs';
import path from 'node:path';
import { expect, test } from 'vitest';
import { brokenNames } from '../harness/brokenNames';
import { app, page, startForFile } from '../harness/forFile';

startForFile({ open: () => page.goto('https://app.invalid/answers.html') });

const fence = (spec: object) => `\`\`\`chart\n${JSON.stringify(spec)}\n\`\`\`\n`;
const bars = {
  type: 'bar',
  title: '三家',
  xAxis: ['甲'],
  series: ['一', '二', '三'].map((name) => ({ name, values: [1] })),
};
const triad = {
  type: 'triad-matrix',
  nodes: [{ name: '张三' }, { name: '李四' }, { name: '王五' }],
  axes: ['性情', '事业', '钱财'],
  edges: [
    [0, 1],
    [1, 2],
    [2, 0],
  ].map(([from, to]) => ({ from, to, score: 60, dims: [50, 60, 70] })),
};

const chart = (name: string) => page.getByLabel(name, { exact: true });

test('a growing answer shows a cursor, a placeholder for a chart, and then the chart', async () => {
  await page.getByLabel('原文').fill(`命宫在寅。\n${fence(bars)}完`);
  await page.getByLabel('每次字数').fill('1');
  // Each state lasts only for a few frames, so the page itself watches for them.
  const grows = page.waitForFunction(() =>
    document.querySelector('p:has(.study-cursor)')?.textContent.includes('命宫'),
  );
  const draws = page.waitForFunction(
    () =>
      document.body.innerText.includes('图表生成中…') && !document.querySelector('.study-cursor'),
  );
  await Promise.all([grows, draws, page.getByRole('button', { name: '逐字生成' }).click()]);
  await chart('三家').waitFor();
  await page.getByRole('button', { name: '逐字生成' }).waitFor();
  expect(await page.locator('.study-cursor').count()).toBe(0);
});

test('a narrow table breaks neither the years of a 大限 nor the names of stars', async () => {
  const sentence = '宜守不宜攻。'.repeat(8);
  const rows = [
    '|大限|年龄|宫位|星曜|说明|',
    '|---|',
    `|乙巳|14-23岁|父母|太阴、文曲|${sentence}|`,
  ];
  await page.setViewportSize({ width: 700, height: 800 });
  await page.getByLabel('原文').fill(rows.join('\n'));
  await page.getByRole('cell', { name: sentence }).waitFor();
  expect(await brokenNames(page)).toEqual([sentence]);
});

test('hiding a series in the legend does not change the colours of the others', async () => {
  await page.getByLabel('原文').fill(fence(bars));
  const colors = () =>
    chart('三家')
      .locator('g > rect[fill]')
      .evaluateAll((rects) => rects.map((rect) => rect.getAttribute('fill')));
  await expect.poll(colors).toHaveLength(3);
  const [, ...others] = await colors();
  await page.getByRole('button', { name: '一', exact: true }).click();
  expect(await colors()).toEqual(others);
});

test('an exported answer has its charts in place, on white, and its markup as text', async () => {
  await page.evaluate(() => (document.documentElement.dataset['skin'] = 'dark'));
  const markup = '<img src=x onerror=alert(1)>';
  const broken = '```chart\n{"type":\n```\n';
  await page.getByLabel('原文').fill(`${markup}\n${fence(triad)}${broken}${fence(bars)}`);
  await page.getByText('图表无法渲染：JSON 解析失败（以下为原始数据）').waitFor();
  // A wide invisible line over each edge takes the clicks.
  await page.locator('.triad-hit').first().dispatchEvent('click');
  await page.getByText('下钻：张三 × 李四 各维度').waitFor();
  await chart('张三 × 李四 各维度').waitFor();

  const file = path.join(app.userData, 'answer.html');
  app.boxes.answer('saveFile', file);
  await page.getByRole('button', { name: '导出', exact: true }).click();
  await page.getByRole('menuitem', { name: 'HTML' }).click();
  const read = () => {
    try {
      return readFileSync(file, 'utf8');
    } catch {
      return '';
    }
  };
  await expect.poll(read).toContain('</html>');
  await page.getByRole('button', { name: '确定' }).click();
  const marks = read().match(
    /&lt;img src=x|<img|aria-label="[^"]*(矩阵|维度|三家)"|此处图表未能导出/g,
  );
  expect(marks).toEqual([
    '&lt;img src=x',
    'aria-label="三角关系矩阵"',
    '此处图表未能导出',
    'aria-label="三家"',
  ]);
  const [, ground] = /class="chart-card"[^>]*background-color:([^;]+)/.exec(read()) ?? [];
  expect(ground).toBe('rgb(255, 255, 255)');
  expect(await page.evaluate(() => document.documentElement.dataset['skin'])).toBe('dark');
});

test('charts in a document show what the page shows under the pointer, and all labels', async () => {
  const months = Array.from({ length: 12 }, (_, i) => `${i + 1}月`);
  const specs = [
    { type: 'bar', xAxis: months, series: [{ name: '财', values: months.map((_, i) => i + 50) }] },
    {
      type: 'radar',
      axes: ['性情', '钱财', '沟通'],
      series: [{ name: '合盘', values: [4, 3, 5] }],
      notes: { 钱财: '用度不同' },
    },
    { type: 'pie', items: ['木', '火', '土'].map((name, i) => ({ name, value: i + 1 })) },
  ];
  await page.setViewportSize({ width: 700, height: 800 });
  await page.getByLabel('原文').fill(specs.map(fence).join('\n'));
  await expect.poll(() => page.locator('.chart-drawing').count()).toBe(3);
  const shown = await page.locator('.chart-axis-label').allTextContents();
  expect(shown.length).toBeLessThan(12);

  const file = path.join(app.userData, 'charts.html');
  app.boxes.answer('saveFile', file);
  await page.getByRole('button', { name: '导出', exact: true }).click();
  await page.getByRole('menuitem', { name: 'HTML' }).click();
  await page.getByText('已导出到').waitFor();
  await page.getByRole('button', { name: '确定' }).click();
  const [bar = '', radar, pie] = readFileSync(file, 'utf8')
    .split('class="chart-card"')
    .slice(1)
    .map((card) => card.replaceAll(/<[^>]+>/g, ' ').replaceAll(/\s+/g, ' '));
  const values = months.map((_, i) => i + 50);
  expect(bar).toContain(months.join(' '));
  expect(bar).toContain(`项目 ${months.join(' ')} 财 ${values.join(' ')}`);
  expect(radar).toContain('钱财 ：用度不同');
  for (const name of ['木 16.7%', '火 33.3%', '土 50.0%']) expect(pie).toContain(name);
  // The page is as it was.
  expect(await page.locator('.chart-axis-label').allTextContents()).toEqual(shown);
});
