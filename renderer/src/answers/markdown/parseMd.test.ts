import { endedText } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { mdToHtml } from '../html/blocksToHtml';
import { stripBookDisclaimer } from '../html/documents';
import { inlineNodes } from './inline';
import { type MdBlock, parseMd } from './parseMd';

const p = (...lines: string[]): MdBlock => ({ t: 'p', lines });
const h = (level: number, text: string): MdBlock => ({ t: 'h', level, text });
const ul = (...items: string[]): MdBlock => ({ t: 'ul', items });
const ol = (...items: string[]): MdBlock => ({ t: 'ol', items });

test.each<[string, MdBlock[]]>([
  ['\n  \n', []],
  ['甲 \r\n乙\r丙\n\n丁', [p('甲 ', '乙', '丙'), p('丁')]],
  ['#标题\n## # \n# \n##\n#######七', [h(1, '标题'), h(2, '#'), h(1, ''), p('##', '#######七')]],
  ['甲\n---\n***', [p('甲'), { t: 'hr' }, { t: 'hr' }]],
  ['甲 | 乙\n---', [{ t: 'table', head: ['甲', '乙'], rows: [] }]],
  [
    '| 甲 | 乙 |\n|:--|--:|\n| 1 || 3\n末',
    [{ t: 'table', head: ['甲', '乙'], rows: [['1', '', '3']] }, p('末')],
  ],
  ['- 甲\n  + 乙\n*丙*\n    - 丁', [ul('甲', '乙', '丙*'), p('    - 丁')]],
  ['**甲**乙\n\n-3 度', [p('**甲**乙'), ul('3 度')]],
  ['- 甲\n---\n- - -', [ul('甲'), { t: 'hr' }, ul('- -')]],
  ['- [x]甲\n- [ ] 乙\n\n1. [x] 丙', [ul('☑ 甲', '☐ 乙'), ol('[x] 丙')]],
  ['3.14 是数\n\n0)甲\n7、乙', [p('3.14 是数'), ol('甲', '乙')]],
  ['1984、甲子年\n1985、乙丑年', [{ t: 'ol', items: ['甲子年', '乙丑年'], start: 1984 }]],
  ['2026. 甲\n2028. 乙', [{ t: 'ol', items: ['甲', '乙'], start: 2026, years: [2026, 2028] }]],
  ['> 甲\n>\n>乙', [{ t: 'quote', lines: ['甲', '', '乙'] }]],
  ['```JS 注\n- 甲\n\n  ~~~\n乙', [{ t: 'code', lang: 'js', text: '- 甲\n' }, p('乙')]],
  ['甲\n```chart', [p('甲')]],
  ['```chart\n', [{ t: 'chart', raw: '', closed: false }]],
  ['```chart\n{}\n```', [{ t: 'chart', raw: '{}', closed: true }]],
  ['```life-trend\n甲,,1', [{ t: 'chart', raw: '', closed: false }]],
  ['```life-trend\n甲,,1\n```', [{ t: 'code', lang: 'life-trend', text: '甲,,1' }]],
])('%j', (source, blocks) => {
  expect(parseMd(source)).toEqual(blocks);
});

test('a list after an item that ends with a colon becomes its sub-list', () => {
  const sub = (...items: string[]) => ({ kind: 'ul', items });
  expect(parseMd('1. 性格：\n- 甲\n- 乙\n2. 事业：\n- 丙')).toEqual([
    { t: 'ol', items: ['性格：'], sub: sub('甲', '乙') },
    { t: 'ol', items: ['事业：'], start: 2, sub: sub('丙') },
  ]);
  expect(parseMd('- 次序：\n2. 甲')).toEqual([
    { t: 'ul', items: ['次序：'], sub: { kind: 'ol', items: ['甲'], start: 2 } },
  ]);
  for (const apart of ['1. 性格： \n- 甲', '1. 性格：\n\n- 甲', '1. 甲\n2. 乙：\n- 甲'])
    expect(parseMd(apart)).toHaveLength(2);
});

const MARK = '```';
const PIE = '{\n "type": "pie", "title": "}\\" ~~~", "items": [{"value": 1}]\n}';
const TREND = '大限,年岁,评分\n甲子,5-14,60\n乙丑,15-24,75分';
const chart = (raw: string): MdBlock => ({ t: 'chart', raw, closed: true });
const pie = chart(PIE);
const trend = chart(expect.stringContaining('"values":[60,75]') as string);

/** Models write the end mark of a chart in all these ways. */
const CHARTS: [string, MdBlock[]][] = [
  [`${MARK}chart\n${PIE}${MARK}\n末`, [pie, p('末')]],
  [`${MARK}chart\n${PIE}${MARK}OK。\n末`, [pie, p('OK。', '末')]],
  [`${MARK}chart\n${PIE}\n${MARK}。\n末`, [pie, p('末')]],
  [`${MARK}chart ${PIE}${MARK}\n末`, [chart(` ${PIE}`), p('末')]],
  [`${MARK}chart${PIE}${MARK}\n末`, [pie, p('末')]],
  [`${MARK}chart {.wide}\n${PIE}\n${MARK}\n末`, [pie, p('末')]],
  [`${MARK}chart\n${PIE}\n末\n\n${MARK}chart\n${PIE}\n${MARK}`, [pie, p('末'), pie]],
  [
    `${MARK}chart\n${PIE}\n末\n\n${MARK}\n码\n${MARK}`,
    [pie, p('末'), { t: 'code', lang: '', text: '码' }],
  ],
  [
    `${MARK}chart\n${PIE}\n末\n${MARK}\`js\n码\n${MARK}\``,
    [pie, p('末'), { t: 'code', lang: 'js', text: '码' }],
  ],
  [
    `${MARK}chart\n${PIE}\n末\n\n---\n\n问\n${MARK}\n码\n${MARK}`,
    [pie, p('末'), { t: 'hr' }, p('问'), { t: 'code', lang: '', text: '码' }],
  ],
  [`${MARK}chart\n${PIE}}\n${MARK}\n末`, [pie, p('末')]],
  [`${MARK}chart\n${PIE}\n// 注\n${MARK}\n末`, [pie, p('// 注'), p('末')]],
  [`${MARK}chart\n{"type":[1]\n${MARK}\n末`, [chart('{"type":[1]'), p('末')]],
  [`${MARK}chart\n{"type":[1]\n\n**末**`, [chart('{"type":[1]'), p('**末**')]],
  [
    `${MARK}life-trend\n${TREND}\n\n总之，平稳，40岁后转好。\n末`,
    [trend, p('总之，平稳，40岁后转好。', '末')],
  ],
  [`${MARK}life-trend\n${TREND}${MARK}\n末`, [trend, p('末')]],
  [`${MARK}life-trend\n甲子,,60\n小限,,—\n乙丑,,75\n${MARK}\n末`, [trend, p('末')]],
  [
    `${MARK}life-trend\n${TREND}\n| 宫 | 星 |\n|-|-|\n末`,
    [trend, { t: 'table', head: ['宫', '星'], rows: [] }, p('末')],
  ],
  [`${MARK}life-trend\n走势\n${TREND}\n注\n${MARK}\n末`, [trend, p('注'), p('末')]],
];

test.each(CHARTS)('nothing of %j gets lost', (source, blocks) => {
  expect(parseMd(source)).toEqual(blocks);
  expect(endedText(source)).toBe(source);
});

const LONG = '# 甲\n1. 乙：\n- 丙\n\n| 丁 |\n|---|\n| 戊 |\n\n```js\n甲\n```\n末';

test.each([LONG, ...CHARTS.map(([source]) => source)])(
  'while %j arrives, only the last block changes, and a remark never becomes part of it',
  (source) => {
    const whole = parseMd(source);
    for (let end = 0; end <= source.length; end++) {
      const text = source.slice(0, end);
      const blocks = parseMd(text);
      expect(blocks.slice(0, -1)).toEqual(whole.slice(0, Math.max(0, blocks.length - 1)));
      const ended = endedText(text);
      expect(ended.startsWith(text)).toBe(true);
      expect(parseMd(`${ended}\n\n> 未完成`).at(-1)).toEqual({ t: 'quote', lines: ['未完成'] });
    }
  },
);

test.each([
  ['甲`**乙**`丙', ['text 甲', 'code **乙**', 'text 丙']],
  ['**甲*', ['text *', 'em 甲']],
  ['~~甲~~**乙**', ['del 甲', 'strong 乙']],
  ['![图](HTTP://a.b)', ['text !', 'link 图']],
  ['[甲](a b)', ['text [甲](a b)']],
])('%s is split at its marks', (line, pieces) => {
  expect(inlineNodes(line).map(({ kind, text }) => `${kind} ${text}`)).toEqual(pieces);
});

test('a table has at most 100 columns, and the last one gets what is left', () => {
  const [table] = parseMd(`|${'甲|'.repeat(102)}\n|-|`);
  expect(table).toEqual({ t: 'table', head: [...Array(99).fill('甲'), '甲|甲|甲'], rows: [] });
});

const MANY = 300_000;

test.each([
  ['brackets', () => inlineNodes('['.repeat(MANY))],
  ['blanks', () => stripBookDisclaimer(`甲${' '.repeat(MANY)}末`)],
  ['digits', () => parseMd(`${MARK}life-trend\n甲,1,${'1'.repeat(MANY)}+\n${MARK}`)],
  ['years', () => mdToHtml('2026. 甲\n2028. 乙\n'.repeat(MANY / 4))],
])('an answer of many %s does not block the page', (_what, read) => {
  const start = performance.now();
  read();
  expect(performance.now() - start).toBeLessThan(15_000);
});
