import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { buildQimenChart } from './chart';
import { palaceDetailOf } from './detail';
import {
  JIU_MEN_ORDER_9,
  JIU_XING_ORDER,
  jiuShenOrderOf,
  QI_YI_ORDER,
  RING_MEN,
  RING_STARS,
} from './palaces';
import { QIMEN_CENTER_GONG, QIMEN_GOD_STYLES, QIMEN_JU_METHODS } from './settingValues';
import type { QimenChart, QimenInput, QimenPalace } from './types';
import { defaultWangShuaiConfig } from './wangShuai';

// Where clocks are put forward, some of the moments don't exist.
beforeAll(() => void vi.stubEnv('TZ', 'Asia/Shanghai'));
afterAll(() => void vi.unstubAllEnvs());

const SAMPLE = 199;
/** With EVERY_BOARD=1 each double hour from 2020 to 2029, which takes minutes; else a sample. */
const STEP = process.env['EVERY_BOARD'] ? 1 : SAMPLE;

const methods = [...QIMEN_JU_METHODS, 'FUTOU'];
const plates: Partial<QimenInput>[] = [
  { dish: 'ZHUANPAN' },
  { dish: 'FEIPAN' },
  { dish: 'FEIPAN', feiPan: { centerMenIn: false, menForward: true } },
];

type Layer = 'xing' | 'men' | 'shen' | 'tianGan' | 'diGan';

const sorted = (names: readonly (string | null)[]): string =>
  names
    .map((name) => name ?? '–')
    .toSorted((a, b) => (a < b ? -1 : 1))
    .join(' ');

/** What the palaces must hold by the rules; on a rotating plate, only the outer ones. */
function expectedOf({ dish, ju, palaces }: QimenChart, centerMenIn: boolean) {
  if (dish === 'FEIPAN') {
    return {
      xing: sorted(JIU_XING_ORDER),
      men: sorted(centerMenIn ? JIU_MEN_ORDER_9 : [...RING_MEN, null]),
      shen: sorted(jiuShenOrderOf(ju.dun)),
      tianGan: sorted(QI_YI_ORDER),
      diGan: sorted(QI_YI_ORDER),
    };
  }
  const [gouChen, zhuQue] = palaces.some(({ shen }) => shen === '勾陈')
    ? ['勾陈', '朱雀']
    : ['白虎', '玄武'];
  const center = palaces[4]?.diGan;
  return {
    xing: sorted(RING_STARS.map((xing) => (xing === '天芮' ? '天芮天禽' : xing))),
    men: sorted(RING_MEN),
    shen: sorted(['值符', '螣蛇', '太阴', '六合', gouChen, zhuQue, '九地', '九天']),
    // The centre's earth stem stays where it is.
    tianGan: sorted(QI_YI_ORDER.filter((gan) => gan !== center)),
    diGan: sorted(QI_YI_ORDER.filter((gan) => gan !== center)),
  };
}

function laidOn(chart: QimenChart) {
  const palaces = chart.palaces.filter(({ gong }) => chart.dish === 'FEIPAN' || gong !== 5);
  const layer = (name: Layer) => sorted(palaces.map((palace) => palace[name]));
  return {
    xing: layer('xing'),
    men: layer('men'),
    shen: layer('shen'),
    tianGan: layer('tianGan'),
    diGan: layer('diGan'),
  };
}

/** Whether 值符 moves its star and god, and 值使 its door, to one palace each. */
function dutyOf({ palaces, zhiFuZhiShi: duty }: QimenChart): boolean {
  const at = (holds: (palace: QimenPalace) => boolean): string =>
    palaces
      .filter(holds)
      .map(({ gong }) => gong)
      .join();
  return (
    at(({ isZhiFu }) => isZhiFu) === `${duty.luoGong}` &&
    at(({ shen }) => shen === '值符') === `${duty.luoGong}` &&
    at(({ xing }) => xing?.startsWith(duty.xing) ?? false) === `${duty.luoGong}` &&
    at(({ isZhiShi }) => isZhiShi) === `${duty.menLuoGong}` &&
    at(({ men }) => men === duty.men) === `${duty.menLuoGong}`
  );
}

const marksOf = ({ xunKong, maXing, palaces }: QimenChart): unknown[] => [
  xunKong,
  maXing,
  palaces.map(({ jiXiong, patterns, ...marks }) => marks),
];

const verdictsOf = (chart: QimenChart): unknown[] =>
  chart.palaces.map(({ gong, jiXiong }) => {
    const { edges, keYingHit } = palaceDetailOf(chart, gong);
    const hits = keYingHit.map(({ item }) => [item.name, item.gradeText, item.jiXiong]);
    return [jiXiong, hits, edges.map(({ relations }) => relations)];
  });

/** One short value for many boards. */
async function valueOf(boards: unknown): Promise<string> {
  const text = new TextEncoder().encode(JSON.stringify(boards));
  return Buffer.from(await crypto.subtle.digest('SHA-256', text)).toString('hex', 0, 6);
}

test(
  'every moment gives a board that follows the rules, or a readable error',
  { timeout: 3_600_000 },
  async () => {
    const bureaus: unknown[] = [];
    const marks: unknown[] = [];
    const verdicts: unknown[] = [];
    let boards = 0;
    let refusals = 0;
    for (let hour = 0; hour < 3653 * 12; hour += STEP) {
      const day = Math.floor(hour / 12);
      // 子 is the first hour of one day and the last of another.
      const clock = hour % 12 === 0 && day % 2 ? 23 : (hour % 12) * 2;
      for (const juMethod of methods) {
        for (const plate of plates) {
          const input: QimenInput = {
            askTime: new Date(2020, 0, 1 + day, clock, 30),
            juMethod,
            ziShi: day % 4 < 2 ? 'nextDay' : 'currentDay',
            centerGong: QIMEN_CENTER_GONG[hour % 4],
            godStyle: QIMEN_GOD_STYLES[hour % 3],
            wangShuai: defaultWangShuaiConfig(),
            ...plate,
          };
          const about = () => `${input.askTime.toString()} ${juMethod} ${JSON.stringify(plate)}`;
          let chart: QimenChart;
          try {
            chart = buildQimenChart(input);
          } catch (refusal) {
            expect(String(refusal), about()).toMatch(
              /^Error: \[qimen\] .*(符头法在此无法定局|「中门参与飞宫」已关)/,
            );
            refusals++;
            continue;
          }
          boards++;
          const expected = expectedOf(chart, plate.feiPan?.centerMenIn !== false);
          if (!dutyOf(chart) || JSON.stringify(laidOn(chart)) !== JSON.stringify(expected)) {
            expect.fail(`${about()}: ${JSON.stringify(chart.palaces)}`);
          }
          if (hour % SAMPLE !== 0) continue;
          bureaus.push([chart.timeInfo.jieQi, chart.ju.label]);
          marks.push(marksOf(chart));
          verdicts.push(verdictsOf(chart));
        }
      }
    }
    if (STEP === 1) console.log(`${boards} boards, ${refusals} refusals`);
    expect(boards).toBeGreaterThan(refusals);
    // Each value changes with any entry of the tables behind it. Before you write a new one here,
    // print the boards of these moments before and after the change, and look up every difference
    // in a printed handbook.
    expect({
      定局: await valueOf(bureaus),
      九宫: await valueOf(marks),
      吉凶与生克: await valueOf(verdicts),
    }).toEqual({
      定局: 'f5d6859bdf4c',
      九宫: 'e797c11ec014',
      吉凶与生克: 'b11cd373778d',
    });
  },
);
