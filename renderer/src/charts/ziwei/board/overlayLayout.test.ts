import { describe, expect, it } from 'vitest';
import type { ZihuaLine } from '../types';
import { HUA_COLOR, RED } from './hua';
import { type OverlayInput, overlayLayout } from './overlayLayout';
import { type PalaceRect, starKey, type StarChipRect } from './rects';

/** A board of cells 200 × 150 with its top left corner at (50, 40). */
const GRID = ['巳午未申', '辰  酉', '卯  戌', '寅丑子亥'];
const palacePositions = new Map<string, PalaceRect>();
GRID.forEach((line, row) =>
  Array.from(line, (dizhi, column) => {
    const left = 50 + column * 200;
    const top = 40 + row * 150;
    const sides = { left, top, right: left + 200, bottom: top + 150 };
    if (dizhi !== ' ')
      palacePositions.set(dizhi, { dizhi, ...sides, cx: left + 100, cy: top + 75 });
  }),
);

/** A label 20 × 40, `x` from the left of its palace and 10 below its top. */
function chip(dizhi: string, starName: string, x = 10): [string, StarChipRect] {
  const palace = palacePositions.get(dizhi)!;
  const left = palace.left + x;
  const top = palace.top + 10;
  const sides = { left, top, right: left + 20, bottom: top + 40, width: 20, height: 40 };
  return [starKey(dizhi, starName), { dizhi, starName, ...sides, x: left + 10, y: top + 20 }];
}

const BASE: OverlayInput = {
  lines: [],
  zihuaLines: [],
  palacePositions,
  starPositions: new Map(),
  fromDizhi: null,
  shortMode: false,
};
const outer = (from: string, star: string): ZihuaLine => ({
  from,
  to: '',
  hua: 'ji',
  type: 'outer',
  star,
});
const points = (shape: { points: { x: number; y: number }[] } | undefined) =>
  shape?.points.map(({ x, y }) => [x, y]);

describe('long outer lines', () => {
  it.each([
    [
      '子',
      [
        [470, 540],
        [470, 664],
      ],
      [476, 658],
    ],
    [
      '巳',
      [
        [70, 50],
        [70, 16],
      ],
      [76, 33],
    ],
    [
      '卯',
      [
        [70, 360],
        [70, 400],
        [26, 400],
      ],
      [37, 416],
    ],
    [
      '酉',
      [
        [670, 210],
        [670, 270],
        [874, 270],
      ],
      [861, 286],
    ],
  ])('leave the board from a star in %s', (dizhi, path, label) => {
    const { main } = overlayLayout({
      ...BASE,
      zihuaLines: [outer(dizhi, '太阳')],
      starPositions: new Map([chip(dizhi, '太阳')]),
    });
    expect(points(main[0])).toEqual(path);
    expect(main[0]?.label).toMatchObject({ text: 'D', at: { x: label[0], y: label[1] } });
  });

  it('nest the elbows of two stars of one palace', () => {
    const { main } = overlayLayout({
      ...BASE,
      zihuaLines: [outer('酉', '太阳'), outer('酉', '天梁')],
      starPositions: new Map([chip('酉', '太阳'), chip('酉', '天梁', 40)]),
    });
    // The star further right turns higher, so its line does not cross the other one's.
    expect(main.map((shape) => shape.points.at(-1)?.y)).toEqual([290, 270]);
  });

  it('are left out for a star without a label', () => {
    expect(overlayLayout({ ...BASE, zihuaLines: [outer('子', '太阳')] }).main).toEqual([]);
  });
});

it('draws 三方 as a triangle and a line to the opposite palace, or not at all', () => {
  const sanFang = { from: '寅', targets: ['午', '戌', '申'] };
  const { main } = overlayLayout({ ...BASE, sanFang });
  expect(main.map(points)).toEqual([
    [
      [250, 490],
      [350, 190],
      [650, 415],
      [250, 490],
    ],
    [
      [250, 490],
      [650, 190],
    ],
  ]);
  const without = new Map([...palacePositions].filter(([dizhi]) => dizhi !== '戌'));
  expect(overlayLayout({ ...BASE, sanFang, palacePositions: without }).main).toEqual([]);
});

describe('flying lines', () => {
  const input: OverlayInput = {
    ...BASE,
    fromDizhi: '子',
    lines: [
      { from: '子', to: '子', hua: 'lu', star: '太阴' },
      { from: '子', to: '午', hua: 'ji', star: '太阳' },
      { from: '子', to: '午', hua: 'ke', star: '天相' },
    ],
    starPositions: new Map([chip('午', '太阳')]),
    zihuaLineColor: 'red',
  };

  it('end at the star, else at its palace', () => {
    expect(overlayLayout(input).flying.map(points)).toEqual([
      [
        [550, 565],
        [550, 545],
      ],
      [
        [550, 565],
        [270, 54],
      ],
      [
        [550, 565],
        [350, 115],
      ],
    ]);
  });

  it('name star and transformation in the colour of the transformation', () => {
    const line = overlayLayout(input).flying[1];
    expect(line).toMatchObject({ color: HUA_COLOR.ji, label: { text: '太阳·忌' } });
  });

  it('need a palace to start from', () => {
    expect(overlayLayout({ ...input, fromDizhi: null }).flying).toEqual([]);
  });
});

describe('self-transformations towards the centre', () => {
  const zihuaLines: ZihuaLine[] = [
    { from: '午', to: '子', hua: 'lu', type: 'inner' },
    { from: '子', to: '午', hua: 'ji', type: 'inner' },
  ];

  it('take turns on one track, or lie side by side when spread, with their texts in place', () => {
    const plain = overlayLayout({ ...BASE, zihuaLines }).main;
    const spread = overlayLayout({ ...BASE, zihuaLines, zihuaSpread: true }).main;
    expect(plain.map((shape) => shape.points[1])).toEqual([
      { x: 550, y: 490 },
      { x: 350, y: 190 },
    ]);
    expect(plain[0]?.dash).toEqual(plain[1]?.dash);
    expect(points(spread[0])).not.toEqual(points(plain[0]));
    for (const { points: ends } of spread)
      expect(new Set(ends.map(({ y }) => y))).toEqual(new Set([190, 490]));
    expect(spread.map((shape) => shape.label)).toEqual(plain.map((shape) => shape.label));
  });

  it('are short marks over the centre panel on the other boards', () => {
    const short = overlayLayout({ ...BASE, zihuaLines, shortMode: true, zihuaLineColor: 'red' });
    expect(short.main).toEqual([]);
    expect(short.top[0]).toMatchObject({ color: RED, arrow: 't-arrow-red' });
    expect(short.top[0]?.label).toBeUndefined();
    const named = overlayLayout({ ...BASE, zihuaLines, shortMode: true, zihuaMark: 'hanzi' });
    expect(named.top.map((shape) => shape.label?.text)).toEqual(['禄', '忌']);
  });
});
