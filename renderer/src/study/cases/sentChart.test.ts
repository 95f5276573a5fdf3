import type { PersonRow } from '@vondrel/bridge';
import { buildLiuYaoChart, buildLiuYaoFacts } from '@vondrel/liuyao';
import { buildChartForSource, buildQimenFacts, materializeQimenConfig } from '@vondrel/qimen';
import { expect, test } from 'vitest';
import { marksOf } from '../../charts/qimen/sameBoard';
import type { Settings } from '../../settings/types';
import type { CaseCtx } from './caseCtx';
import { caseOfPerson } from './makeCase';
import { sentChartOf, storedCharts, withCharts } from './sentChart';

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
