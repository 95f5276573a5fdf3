/*
 * Checks which relations `buildBaziRelLines` finds between stems and branches, then how
 * `layoutRelations` draws them. The expected branch pairs are computed from positions around the
 * circle, independently of the tables in the code. The drawing is tested by the height of its arcs
 * and by measuring labels over a wide sample of charts.
 */
import { LunarUtil } from '@vondrel/engine';
import { expect, test } from 'vitest';
import { layoutRelations } from './relationLayout';
import { buildBaziRelLines } from './relations';

/**
 * Without the first entry 甲 and 子 stand at index 0, on which the sums of positions below rely.
 */
const GANS = LunarUtil.GAN.slice(1);
const ZHIS = LunarUtil.ZHI.slice(1);

const linesOf = (gans: string, zhis = '') => buildBaziRelLines(gans.split(''), zhis.split(''));

// Titles name the branches in the order of the pillars, so 卯子 is found in the group 子卯. Several
// relations of one pair follow the order of `BRANCH_RULES`.
test.each([
  ['巳申', ['巳申六合', '巳申相刑', '巳申相破']],
  ['寅申', ['寅申六冲', '寅申相刑']],
  ['寅亥', ['寅亥六合', '寅亥相破']],
  ['卯子', ['卯子相刑']],
  ['午午', ['午午自刑']],
  ['子子', []],
  ['子寅', []],
])('the branches %s are %j', (zhis, titles) => {
  expect(linesOf('', zhis).map((line) => line.title)).toEqual(titles);
});

test('each kind of relation joins branches at fixed distances around the circle', () => {
  const found: Record<string, string[]> = {};
  const expected: Record<string, string[]> = { 六冲: [], 六合: [], 相害: [], 相破: [], 三合: [] };
  for (let a = 0; a < 12; a++) {
    for (let b = a + 1; b < 12; b++) {
      const pair = `${ZHIS[a]}${ZHIS[b]}`;
      for (const { title } of linesOf('', pair)) {
        // Cutting off the two branches leaves the kind: 子午六冲 becomes 六冲.
        (found[title.slice(2)] ??= []).push(pair);
      }
      if (b - a === 6) expected['六冲']?.push(pair);
      // 子丑 gives 0 + 1 = 1, 寅亥 gives 2 + 11 = 13, which is 1 again.
      if ((a + b) % 12 === 1) expected['六合']?.push(pair);
      if ((a + b) % 12 === 7) expected['相害']?.push(pair);
      // 相破 joins a yin branch with the third one after it.
      if ((a % 2 && b - a === 3) || (b % 2 && b - a === 9)) expected['相破']?.push(pair);
      // Two branches of a triad are enough: 子辰 are 4 apart, 子申 8.
      if ((b - a) % 4 === 0) expected['三合']?.push(pair);
    }
  }
  expect(found).toMatchObject(expected);
  // 相刑 follows no fixed distance, so its pairs are listed: one from 子卯 and three from each group
  // of three.
  expect(found['相刑']).toEqual(['子卯', '丑未', '丑戌', '寅巳', '寅申', '巳申', '未戌']);
});

// `rev` marks an action from the later pillar to the earlier one: in 乙庚 the second stem controls
// the first. Stems of one element, such as 甲乙, give no line.
test.each([
  ['甲己', ['甲己天干五合', '木克土（甲克己）'], [undefined, undefined]],
  ['乙庚', ['乙庚天干五合', '金克木（庚克乙）'], [undefined, true]],
  ['丙甲', ['木生火（甲生丙）'], [true]],
  ['甲乙', [], []],
])('the stems %s are %j', (gans, titles, reversed) => {
  const lines = linesOf(gans);
  expect(lines.map((line) => line.title)).toEqual(titles);
  expect(lines.map((line) => line.rev)).toEqual(reversed);
});

test('inside its pillar a stem acts down and a branch up', () => {
  const lines = linesOf('甲戊甲庚', '子戌午午');
  const inside = lines
    .filter((line) => line.j < 0)
    .map(({ title, dir, nodes }) => [title, dir, nodes]);
  // 戊戌 is missing because both signs are earth. The stem comes first in `nodes` whichever way the
  // relation acts.
  expect(inside).toEqual([
    ['甲子：支生干（水生木）', 'up', ['g0', 'z0']],
    ['甲午：干生支（木生火）', 'down', ['g2', 'z2']],
    ['庚午：支克干（火克金）', 'up', ['g3', 'z3']],
  ]);
});

// A curve peaks at half its lift. All arcs of 甲己戊戊 set out from the first pillar with lifts 44,
// 64, 84 and 104, so they peak at 74 − 22 = 52, then 42, 32 and 22. The control in 乙庚 starts at
// the other end and is raised by 8, to 48.
test.each([
  ['each further arc of a pillar', '甲己戊戊', [52, 42, 32, 22]],
  ['a control against its combination, so that both are seen', '乙庚庚乙', [52, 48]],
])('%s rises higher', (_, gans, expected) => {
  const { stemArcs } = layoutRelations(linesOf(gans));
  const peaks = stemArcs.map(({ d }) => {
    // The path holds x and y of start, control point and end; only the y values are taken.
    const [, y1 = 0, , control = 0, , y2 = 0] = (d.match(/-?[\d.]+/g) ?? []).map(Number);
    return Math.round((y1 + 2 * control + y2) / 4);
  });
  expect(peaks.slice(0, expected.length)).toEqual(expected);
});

test.each([1, 1.9])('with texts × %d no label covers another one, a circle or a title', (zoom) => {
  // Every 23rd combination of branches, each time with other stems.
  const charts = Array.from({ length: Math.floor(12 ** 4 / 23) }, (_, i) => {
    // Reads `n` as a number of four digits whose base is the count of names, one digit per pillar.
    // For the branches 23 is 0, 0, 1, 11, so 子子丑亥.
    const pick = (names: readonly string[], n: number) =>
      [3, 2, 1, 0].map((place) => names[Math.floor(n / names.length ** place) % names.length]!);
    return [pick(GANS, i * 11), pick(ZHIS, i * 23)] as const;
  });
  const faults = charts.filter(([gans, zhis]) => {
    const layout = layoutRelations(buildBaziRelLines(gans, zhis), zoom);
    const size = { width: 10.5 * zoom, height: 10.5 * zoom };
    const labels = [...layout.stemArcs, ...layout.branchArcs].map(({ target, label }) => ({
      x: label.x,
      y: label.y - 4 * zoom,
      width: size.width * (target.type === 'sanhe' ? 2 : 1),
      height: size.height,
    }));
    // These labels begin at their `x` rather than being centred on it, so the middle of the box
    // lies further right.
    for (const { label } of layout.inside)
      labels.push({ x: label.x + 5 * zoom, y: label.y - 4 * zoom, ...size });
    const columns = [100, 300, 500, 700];
    const y = layout.titleY - 4.5 * zoom;
    const titles = columns.map((x) => ({ x, y, width: 26 * zoom, height: 13 * zoom }));
    return labels.some(
      (a, i) =>
        a.y - a.height / 2 < layout.top ||
        a.y + a.height / 2 > layout.bottom ||
        [...titles, ...labels.slice(0, i)].some(
          (b) =>
            Math.abs(a.x - b.x) < (a.width + b.width) / 2 &&
            Math.abs(a.y - b.y) < (a.height + b.height) / 2,
        ) ||
        columns.some((x) =>
          [74, 150].some((row) => {
            // The distance from a circle's centre to the nearest point of the label; an axis on
            // which they overlap counts as 0.
            const dx = Math.max(0, Math.abs(a.x - x) - a.width / 2);
            const dy = Math.max(0, Math.abs(a.y - row) - a.height / 2);
            return Math.hypot(dx, dy) < 18;
          }),
        ),
    );
  });
  expect(faults).toEqual([]);
});
