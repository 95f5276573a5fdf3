/*
 * Checks the shapes that `overlayLayout` computes for a board of fixed size: long and short
 * self-transformation lines, the 三方 figure and flying lines with their labels. Palaces and star
 * labels are plain rectangles built here, so the expected points can be worked out by hand and no
 * page is needed. Each case spreads `BASE` and adds only the input it is about. One case instead
 * fills a thousand boards from a seeded generator and looks for labels that overlap written text.
 */
import { describe, expect, it } from 'vitest';
import type { ZihuaLine } from '../types';
import { HUA_COLOR, RED } from './hua';
import { type OverlayInput, overlayLayout } from './overlayLayout';
import type { Rect } from './geometry/shapes';
import { type PalaceRect, starKey, type StarChipRect } from './rects';

/** A board of cells 200 × 150 with its top left corner at (50, 40). */
const GRID = ['巳午未申', '辰  酉', '卯  戌', '寅丑子亥'];
/**
 * The board spans x 50 to 850 and y 40 to 640. The blanks in `GRID` are the centre panel and get
 * no entry.
 */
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
/**
 * `to` plays no part here: an outer line is placed by its palace and the label of its star.
 */
const outer = (from: string, star: string): ZihuaLine => ({
  from,
  to: '',
  hua: 'ji',
  type: 'outer',
  star,
});
const points = (shape: { points: { x: number; y: number }[] } | undefined) =>
  shape?.points.map(({ x, y }) => [x, y]);

/**
 * A Lehmer generator: the same seed gives the same boards in every run, so a failure can be
 * repeated. The products stay far below 2^53 and are therefore exact, and the results stay below
 * 1, which keeps the index in `pick` within the list.
 */
function sequence(seed: number): () => number {
  let state = seed;
  return () => (state = (state * 48271) % 2147483647) / 2147483647;
}
const pick = <T>(list: readonly T[], random: () => number): T =>
  list[Math.floor(random() * list.length)]!;

/** A 三合 board: stars above, ages in the middle, names and cycles below, the person inside. */
function crowdedBoard(random: () => number) {
  const texts: Rect[] = [];
  const stars: StarChipRect[] = [];
  const write = (left: number, top: number, width: number, height: number) =>
    texts.push({ left, top, right: left + width, bottom: top + height });
  for (const { dizhi, left, top } of palacePositions.values()) {
    // Two to ten stars. The tenth begins at 5 + 9 × 17 = 158 and ends at 173, still inside the
    // palace's width of 200.
    const count = 2 + Math.floor(random() * 9);
    for (let i = 0; i < count; i++) {
      const [, star] = chip(dizhi, `${dizhi}${i}`, 5 + i * 17);
      // Narrows the label from 20 to 15, so that neighbours 17 apart do not overlap; `right`,
      // `width` and the middle `x` must change together.
      stars.push({ ...star, right: star.left + 15, width: 15, x: star.left + 7.5 });
      write(star.left, star.top, 15, 40);
    }
    write(left + 50, top + 68, 100, 26);
    write(left + 5, top + 112, 26, 36);
    write(left + 75, top + 105, 50, 40);
    write(left + 168, top + 112, 26, 36);
  }
  write(400, 205, 100, 24);
  for (let row = 0; row < 9; row++) write(330, 240 + row * 20, 80 + random() * 120, 15);
  return { texts, stars };
}

describe('long outer lines', () => {
  // The star stands 10 from the left of its palace, and its label ends 50 below the top. For 子 the
  // tip is the board's bottom plus the reach, 640 + 24 = 664. For 酉 the elbow lies at 190 + 20 for
  // half a label, plus two widths of 20, plus one more for the only star: 270. 卯 on the left side
  // adds nothing for its first star: 340 + 20 + 40 = 400.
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
        [70, 390],
        [70, 400],
        [26, 400],
      ],
      [37, 416],
    ],
    [
      '酉',
      [
        [670, 240],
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
  // Not under a self-transformation of the same two palaces.
  const zihuaLines: ZihuaLine[] = [{ from: '申', to: '寅', hua: 'lu', type: 'inner' }];
  // The shapes come as triangle, opposite line, self-transformation. One such line between the two
  // palaces makes the opposite line the first of two places, half a gap aside: 150 × 0.055 / 2,
  // about 4.1 pixels.
  const [, beside, zihua] = overlayLayout({ ...BASE, sanFang, zihuaLines }).main.map(points);
  expect(zihua).toEqual([
    [650, 190],
    [250, 490],
  ]);
  expect(beside?.[0]).not.toEqual([250, 490]);
  expect(beside?.[1]).not.toEqual([650, 190]);
  // With one of the four palaces unknown, neither the triangle nor the line is drawn.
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
    // The first line stays in its own palace and has no star label, so it ends 20 above the
    // centre. The second ends 4 below the top of the label of 太阳. The third finds no label for 天相
    // and ends at the centre of 午.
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
    // The input asks for red, but that choice applies to self-transformations only.
    const line = overlayLayout(input).flying[1];
    expect(line).toMatchObject({ color: HUA_COLOR.ji, label: { text: '太阳·忌' } });
  });

  it('have labels that cover nothing written, on a thousand crowded boards', () => {
    // Every draw comes from this one sequence, so an added or removed call changes all boards
    // after it.
    const random = sequence(7);
    const faults = Array.from({ length: 1000 }, () => {
      const { texts, stars } = crowdedBoard(random);
      const fromDizhi = pick([...palacePositions.keys()], random);
      // Two lines may pick the same star and then run along the same path; their labels must still
      // keep apart.
      const lines = (['lu', 'quan', 'ke', 'ji'] as const).map((hua) => {
        const { dizhi, starName } = pick(stars, random);
        return { from: fromDizhi, to: dizhi, hua, star: starName };
      });
      const starPositions = new Map(
        stars.map((star) => [starKey(star.dizhi, star.starName), star]),
      );
      const { flying } = overlayLayout({ ...BASE, fromDizhi, lines, texts, starPositions });
      // Four characters of about a fiftieth of the board's height.
      const labels = flying.map(({ label }) => {
        // `at` is the middle of the baseline, so nearly all of the box lies above it.
        const { x, y } = label!.at;
        return { left: x - 22, right: x + 22, top: y - 10, bottom: y + 1 };
      });
      // Each label is held against the texts and the labels before it, which covers every pair
      // once. Boxes that merely touch do not count as overlapping.
      return labels.filter((label, i) =>
        [...texts, ...labels.slice(0, i)].some(
          (text) =>
            text.left < label.right &&
            text.right > label.left &&
            text.top < label.bottom &&
            text.bottom > label.top,
        ),
      ).length;
    });
    expect(faults.filter((count) => count > 0)).toEqual([]);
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
    // When they take turns, both lines still reach their own tip: the bottom border of 午 is at
    // 190, the top border of 子 at 490.
    expect(plain.map((shape) => shape.points[1])).toEqual([
      { x: 550, y: 490 },
      { x: 350, y: 190 },
    ]);
    // The track is about 360.6 long and the aim is 15, a tenth of the cell's 150. That makes 24
    // pieces, so both lines get dashes and gaps of about 15.02.
    expect(plain[0]?.dash).toEqual(plain[1]?.dash);
    expect(points(spread[0])).not.toEqual(points(plain[0]));
    // After the sideways move each end is put back onto its palace's border, so only x may change.
    for (const { points: ends } of spread)
      expect(new Set(ends.map(({ y }) => y))).toEqual(new Set([190, 490]));
    // Texts are placed from the end of the line before it is spread.
    expect(spread.map((shape) => shape.label)).toEqual(plain.map((shape) => shape.label));
  });

  it('are short marks over the centre panel on the other boards', () => {
    // Without `zihuaMark` a short mark has no text, whereas a long line would fall back to the
    // letter.
    const short = overlayLayout({ ...BASE, zihuaLines, shortMode: true, zihuaLineColor: 'red' });
    expect(short.main).toEqual([]);
    expect(short.top[0]).toMatchObject({ color: RED, arrow: 't-arrow-red' });
    expect(short.top[0]?.label).toBeUndefined();
    const named = overlayLayout({ ...BASE, zihuaLines, shortMode: true, zihuaMark: 'hanzi' });
    expect(named.top.map((shape) => shape.label?.text)).toEqual(['禄', '忌']);
  });
});
