import { LunarUtil } from '@vondrel/engine';
import { expect, test } from 'vitest';
import { layoutRelations } from './relationLayout';
import { buildBaziRelLines } from './relations';

const GANS = LunarUtil.GAN.slice(1);
const ZHIS = LunarUtil.ZHI.slice(1);

const linesOf = (gans: string, zhis = '') => buildBaziRelLines(gans.split(''), zhis.split(''));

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

test('each kind of branch relation keeps its distance round the circle', () => {
  const found: Record<string, string[]> = {};
  const expected: Record<string, string[]> = { 六冲: [], 六合: [], 相害: [], 相破: [], 三合: [] };
  for (let a = 0; a < 12; a++) {
    for (let b = a + 1; b < 12; b++) {
      const pair = `${ZHIS[a]}${ZHIS[b]}`;
      for (const { title } of linesOf('', pair)) {
        (found[title.slice(2)] ??= []).push(pair);
      }
      if (b - a === 6) expected['六冲']?.push(pair);
      if ((a + b) % 12 === 1) expected['六合']?.push(pair);
      if ((a + b) % 12 === 7) expected['相害']?.push(pair);
      // A yin branch breaks with the third one on.
      if ((a % 2 && b - a === 3) || (b % 2 && b - a === 9)) expected['相破']?.push(pair);
      if ((b - a) % 4 === 0) expected['三合']?.push(pair);
    }
  }
  expect(found).toMatchObject(expected);
  expect(found['相刑']).toEqual(['子卯', '丑未', '丑戌', '寅巳', '寅申', '巳申', '未戌']);
});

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
  expect(inside).toEqual([
    ['甲子：支生干（水生木）', 'up', ['g0', 'z0']],
    ['甲午：干生支（木生火）', 'down', ['g2', 'z2']],
    ['庚午：支克干（火克金）', 'up', ['g3', 'z3']],
  ]);
});

test.each([
  ['each further arc of a pillar', '甲己戊戊', [52, 42, 32, 22]],
  ['a control against its combination, so that both are seen', '乙庚庚乙', [52, 48]],
])('%s rises higher', (_, gans, expected) => {
  const { stemArcs } = layoutRelations(linesOf(gans));
  const peaks = stemArcs.map(({ d }) => {
    const [, y1 = 0, , control = 0, , y2 = 0] = (d.match(/-?[\d.]+/g) ?? []).map(Number);
    return Math.round((y1 + 2 * control + y2) / 4);
  });
  expect(peaks.slice(0, expected.length)).toEqual(expected);
});

test('no label covers another one or a column title, and none is cut off', () => {
  // Every seventh of all charts.
  const charts = [GANS, ZHIS].flatMap((names) =>
    Array.from({ length: Math.floor(names.length ** 4 / 7) }, (_, i) =>
      [3, 2, 1, 0].map(
        (place) => names[Math.floor((i * 7) / names.length ** place) % names.length]!,
      ),
    ),
  );
  const faults = charts.filter((names) => {
    const isStem = GANS.includes(names[0]!);
    const lines = buildBaziRelLines(isStem ? names : [], isStem ? [] : names);
    const { top, bottom, stemArcs, branchArcs } = layoutRelations(lines);
    const labels = [...stemArcs, ...branchArcs].map(({ target, label }) => ({
      ...label,
      width: target.type === 'sanhe' ? 21 : 10.5,
    }));
    const titles = [100, 300, 500, 700].map((x) => ({ x, y: 20, width: 26 }));
    return labels.some(
      (a, i) =>
        a.y - 9 < top ||
        a.y > bottom ||
        [...titles, ...labels.slice(0, i)].some(
          (b) => Math.abs(a.x - b.x) < (a.width + b.width) / 2 && Math.abs(a.y - b.y) < 10.5,
        ),
    );
  });
  expect(faults).toEqual([]);
});
