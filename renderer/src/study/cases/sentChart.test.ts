import type { PersonRow, SentChart } from '@vondrel/bridge';
import { buildLiuYaoChart, buildLiuYaoFacts } from '@vondrel/liuyao';
import { buildChartForSource, buildQimenFacts, materializeQimenConfig } from '@vondrel/qimen';
import { expect, test } from 'vitest';
import { marksOf } from '../../charts/qimen/sameBoard';
import type { Settings } from '../../settings/types';
import type { CaseCtx } from './caseCtx';
import { caseOfPerson } from './makeCase';
import {
  isOn,
  namesIn,
  numbersIn,
  sentChartOf,
  shownChartsOf,
  storedCharts,
  withCharts,
} from './sentChart';

const BORN = '1990-05-17 08:30';
const person = (
  row: Partial<PersonRow> = {},
  system: 'ziwei' | 'bazi' = 'ziwei',
  settings: Settings = {},
): CaseCtx =>
  caseOfPerson(
    { uid: 'u1', name: '张三', gender: 1, bornDate: BORN, dateType: 'EN', ...row } as PersonRow,
    system,
    { settings, miaoWangMap: {} },
  );
const cast = (part: Partial<CaseCtx>): CaseCtx => ({
  name: '六爻卦例',
  gender: 'male',
  bornDate: BORN,
  ...part,
});
const hexagram = (yao: number[], showNaYin = false): CaseCtx => {
  const chart = buildLiuYaoChart({ method: 'MANUAL', askTime: BORN, yao });
  return cast({ liuyaoText: buildLiuYaoFacts(chart, { showNaYin }) });
};
const board = (askTime: string, showAnGan = true, settings: Settings = {}): CaseCtx => {
  const chart = buildChartForSource({ askTime, config: materializeQimenConfig(settings) })!;
  const qimenText = buildQimenFacts(chart, { showAnGan });
  return cast({ name: '奇门盘例', bornDate: askTime, qimenText, qimenMarks: marksOf(chart) });
};
const LATE = '1990-05-17 23:30';
const LATE_ZI = { 'mingpan.zishi': 'currentDay', 'mingpan.bazi.splitzi': 'true' };
const RECAST = '（当时的排盘规则不同）';
const STILL = [7, 7, 7, 7, 7, 7];
const MOVING = [9, 7, 7, 7, 7, 7];

test.each<[what: string, asked: CaseCtx, earlier: CaseCtx, mark: string]>([
  ['saved under another name', person(), { ...person(), uid: undefined, name: '新客户' }, ''],
  ['whose stepped hour was stored', person(), { ...person(), isStepped: true }, ''],
  [
    'whose birth was corrected',
    person(),
    person({ bornDate: '1990-05-17 20:30' }),
    '张三 1990-05-17 20:30 · 男 · 紫微斗数',
  ],
  ['whose sex was corrected', person(), person({ gender: 0 }), `张三 ${BORN} · 女 · 紫微斗数`],
  ['whose birthplace has the same hour by the sun', person(), person({ longitude: 121.47 }), ''],
  [
    'whose birthplace has another hour by the sun',
    person(),
    person({ longitude: 87.6 }),
    `张三 ${BORN} · 真太阳时 06:24 · 男 · 紫微斗数`,
  ],
  [
    'with the same name',
    person(),
    person({ uid: 'u2', bornDate: '1985-01-02 03:04' }),
    '张三 1985-01-02 03:04 · 男 · 紫微斗数',
  ],
  ['of the other type', person({}, 'bazi'), person(), `张三 ${BORN} · 男 · 紫微斗数`],
  ['of a hexagram with other display settings', hexagram(STILL), hexagram(STILL, true), ''],
  [
    'of another hexagram of that minute',
    hexagram(STILL),
    hexagram(MOVING),
    `六爻卦例 ${BORN} · 乾为天 → 天风姤 · 六爻纳甲`,
  ],
  ['of a board with other display settings', board(BORN), board(BORN, false), ''],
  [
    'of another board with that title',
    board(BORN),
    board('1990-05-17 10:30'),
    '奇门盘例 1990-05-17 10:30 · 阳遁四局 上元 · 奇门遁甲',
  ],
  [
    'with 四化 of another school',
    person({ bornDate: '1990-05-17 08:30' }),
    person({}, 'ziwei', { 'mingpan.sihuaStar.geng': 'YWFT' }),
    `张三 ${BORN} · 男 · 紫微斗数${RECAST}`,
  ],
  [
    'with 自化 of another school',
    person(),
    person({}, 'ziwei', { 'mingpan.sihuaStar.jia': 'LPQY' }),
    `张三 ${BORN} · 男 · 紫微斗数${RECAST}`,
  ],
  ['with rules that leave it as it was', person(), person({}, 'ziwei', LATE_ZI), ''],
  ['with hidden stars', person(), person({}, 'ziwei', { 'mingpan.sanhe.showzayao': '0' }), ''],
  [
    'whose day began at midnight',
    person({ bornDate: LATE }, 'bazi'),
    person({ bornDate: LATE }, 'bazi', LATE_ZI),
    `张三 ${LATE} · 男 · 八字命理${RECAST}`,
  ],
  [
    'of a board with another 寄宫',
    board(BORN),
    board(BORN, true, { 'qimen.zhuanpan.centerGong': 'gen8' }),
    `奇门盘例 ${BORN} · 阳遁四局 上元 · 奇门遁甲${RECAST}`,
  ],
])('an earlier question about a chart %s', (_what, asked, earlier, mark) => {
  const marked = mark && `（已引用案例：${mark}）\n`;
  expect(withCharts('问', [sentChartOf(earlier)], [sentChartOf(asked)])).toBe(`${marked}问`);
});

const named = (chart: string) => `张三 ${chart} · 紫微斗数（当时的盘不同）`;
const at = (time: string, more: Partial<PersonRow> = {}) =>
  person({ bornDate: `1990-05-17 ${time}`, ...more });
const bazi = (time: string) => person({ bornDate: `1990-05-17 ${time}` }, 'bazi');
const stepped = (time: string) => ({ ...at(time), isStepped: true });
const unsaved = (time: string) => ({ ...at(time), uid: undefined });
const NEXT_DAY = person({ bornDate: '1990-05-18 00:30' });
const URUMQI = { longitude: 87.6 };
const OTHER = { uid: 'u2', name: '李四' };

test.each<[what: string, board: CaseCtx, told: CaseCtx, name: string, nameWithoutBoard?: string]>([
  ['that it shows', at('08:30'), at('08:30'), '张三'],
  ['with a corrected hour', at('12:30'), at('08:30'), named('1990-05-17 08:30 · 男')],
  ['with a corrected sex', at('08:30', { gender: 0 }), at('08:30'), named('1990-05-17 08:30 · 男')],
  // All stars are in the same places on both days.
  [
    'with a corrected day',
    person({ bornDate: '1990-02-08 08:30' }),
    person({ bornDate: '1990-01-27 08:30' }),
    named('1990-01-27 08:30 · 男'),
  ],
  ['with a corrected minute', at('08:50'), at('08:30'), '张三'],
  ['with a stepped minute', stepped('07:30'), at('08:30'), '张三'],
  ['that was not saved then', at('08:50'), unsaved('08:30'), '张三 1990-05-17 08:30'],
  [
    'with a corrected hour that was stepped',
    at('08:30'),
    stepped('10:30'),
    named('1990-05-17 10:30 · 男'),
  ],
  [
    'of the other calendar',
    person({ dateType: 'CN', bornDate: '1990-04-23 08:30' }),
    at('08:30'),
    '张三',
  ],
  ['of 早子, not 晚子', at('00:30'), at('23:30'), named('1990-05-17 23:30 · 男')],
  [
    'of 晚子, as that counts as the next day',
    NEXT_DAY,
    at('23:30'),
    '张三',
    named('1990-05-17 23:30 · 男'),
  ],
  [
    'with another hour by the sun',
    at('08:30', URUMQI),
    at('08:30'),
    named('1990-05-17 08:30 · 男'),
  ],
  ['with the same hour by the sun', at('08:50', URUMQI), at('08:30', URUMQI), '张三'],
  ['of 八字 beside 紫微', at('08:30'), bazi('08:30'), '张三'],
  ['of 紫微 beside 八字', bazi('08:50'), at('08:30'), '张三'],
  [
    'of 八字 with a corrected minute',
    bazi('08:50'),
    bazi('08:30'),
    '张三 1990-05-17 08:30 · 男 · 八字命理（当时的盘不同）',
  ],
  ['of another client', at('08:30', OTHER), at('12:30'), '张三'],
  [
    'of another client with that name',
    at('08:30', { uid: 'u2' }),
    at('12:30'),
    '张三 1990-05-17 12:30 · 男 · 紫微斗数',
  ],
  [
    'with a corrected name and hour',
    at('12:30', { name: '章三' }),
    at('08:30'),
    named('1990-05-17 08:30 · 男'),
  ],
  [
    'of the last 局',
    board('1990-05-17 10:30'),
    board(BORN),
    `奇门盘例 ${BORN} · 阳遁四局 上元 · 奇门遁甲（当时的盘不同）`,
  ],
])('beside a board, how a text names a chart %s', (_what, shown, told, name, older = name) => {
  const nameOf = (chart: SentChart) => namesIn([{ charts: [chart] }], [sentChartOf(shown)])(chart);
  const chart = sentChartOf(told);
  expect(nameOf(chart)).toBe(name);
  const { board: _, ...former } = chart;
  expect(nameOf(former)).toBe(older);
});

test.each<[what: string, shown: CaseCtx, told: CaseCtx, isShown: boolean]>([
  [
    'a client whose name and minute were corrected',
    at('08:50', { name: '章三' }),
    at('08:30'),
    true,
  ],
  ['a client who was saved later, by another name', at('08:50', OTHER), unsaved('08:30'), true],
  ['a twin', at('08:50', OTHER), at('08:30'), false],
  ['a twin with the same birth', at('08:30', OTHER), at('08:30'), false],
  ['紫微 by the sun, beside 八字', bazi('08:50'), at('08:30', URUMQI), true],
  ['the same 局, cast again', board('1990-05-17 08:50'), board(BORN), true],
])('whether a board shows the chart of %s', (_what, shown, told, isShown) => {
  expect(isOn(sentChartOf(shown), sentChartOf(told))).toBe(isShown);
});

test('charts without a key are not marked, and hidden persons have numbers', () => {
  const [asked, corrected] = [sentChartOf(at('08:30')), sentChartOf(at('12:30'))];
  const messages = [{ charts: [asked] }, { charts: [sentChartOf(at('08:50'))] }];
  expect(namesIn([], [corrected])({ cited: '张三' })).toBe('张三');
  expect(messages.map(({ charts: [chart] }) => numbersIn(messages, [corrected])(chart!))).toEqual([
    '案例 1（当时的盘不同）',
    '案例 1（当时的盘不同）',
  ]);
});

test('a question that only tells the name does not stand for all births of that name', () => {
  const births = [sentChartOf(at('08:30')), sentChartOf(at('12:30'))];
  expect(shownChartsOf([{ charts: [{ cited: '张三' }] }, { charts: births }])).toEqual(births);
});

test('questions from before 1.0.0 are told apart by the names that they have', () => {
  const isMarked = (name: string, asked: CaseCtx) => {
    const charts = storedCharts({ charts: null, caseNames: JSON.stringify([name]) }) ?? [];
    return withCharts('问', charts, [sentChartOf(asked)]) !== '问';
  };
  const stepped = { ...person(), isStepped: true };
  expect(isMarked('张三', person())).toBe(false);
  expect(isMarked('李四', person())).toBe(true);
  expect(isMarked('张三', stepped)).toBe(true);
  // This name was stored while the chart was not saved yet.
  expect(isMarked(`张三 ${BORN}`, person())).toBe(false);
  for (const broken of ['{', '{}', '[null]', '[{"key":"甲"}]', '[{"cited":"甲","label":5}]'])
    expect(storedCharts({ charts: broken, caseNames: null })).toBeUndefined();
});
