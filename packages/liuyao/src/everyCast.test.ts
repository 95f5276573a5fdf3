import { expect, test } from 'vitest';
import { bianRelationsOf, buildLiuYaoChart, relationsOf } from './index';

/** One short value for many casts. */
async function valueOf(casts: unknown): Promise<string> {
  const text = new TextEncoder().encode(JSON.stringify(casts));
  return Buffer.from(await crypto.subtle.digest('SHA-256', text)).toString('hex', 0, 6);
}

/** How an element stands at a branch, as far as it matters for a change. Earth goes with water. */
const GROWTH = new Map([
  ['木', '亥化生 卯化旺 午化死 未化墓 申化绝'],
  ['火', '寅化生 午化旺 酉化死 戌化墓 亥化绝'],
  ['金', '巳化生 酉化旺 子化死 丑化墓 寅化绝'],
  ['水', '申化生 子化旺 卯化死 辰化墓 巳化绝'],
  ['土', '申化生 子化旺 卯化死 辰化墓 巳化绝'],
]);

test('all 4,096 casts, one each day', async () => {
  const spirits: unknown[] = [];
  const lines: unknown[] = [];
  const relations: unknown[] = [];
  const changes: unknown[] = [];
  for (let cast = 0; cast < 4096; cast++) {
    const chart = buildLiuYaoChart({
      askTime: new Date(2020, 0, 1 + cast, 12),
      method: 'MANUAL',
      yao: [0, 1, 2, 3, 4, 5].map((line) => 6 + ((cast >> (2 * line)) & 3)),
    });
    spirits.push(chart.shenSha);
    lines.push(chart.benGua, chart.timeInfo.xunKong, chart.yaoList);
    for (const { pos, wuxing, bianYao } of chart.yaoList) {
      relations.push(relationsOf(chart, pos).map((edge) => edge.relations));
      const types = bianRelationsOf(chart, pos).map(({ type }) => type);
      changes.push(types.filter((type) => !/化/.test(type)));
      const growth = types.filter((type) => /化/.test(type)).map((type) => bianYao?.dizhi + type);
      const stages = GROWTH.get(wuxing)?.split(' ') ?? [];
      expect(growth).toEqual(stages.filter((stage) => stage.charAt(0) === bianYao?.dizhi));
    }
  }
  // Each value changes with any entry of the tables behind it. Before you write a new one here,
  // print the charts of these casts before and after the change, and look up every difference in a
  // printed handbook.
  expect({
    神煞: await valueOf(spirits),
    六爻: await valueOf(lines),
    生克冲合: await valueOf(relations),
    变爻: await valueOf(changes),
  }).toEqual({
    神煞: '1a1d9b1e56fe',
    六爻: '1b0a3319bd0d',
    生克冲合: '9b27a41abac0',
    变爻: '29d8a36fc4d8',
  });
});
