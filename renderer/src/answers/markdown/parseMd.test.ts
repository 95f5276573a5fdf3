import { endedText } from '@vondrel/bridge';
import { expect, test } from 'vitest';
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

test.each([
  ['甲\n```chart\n{"type":', '甲\n\n（图表没有生成完）'],
  ['```js\n甲', '```js\n甲\n```'],
  ['```chart\n{}\n```\n乙 ', '```chart\n{}\n```\n乙 '],
])('%j is closed after the answer has ended', (text, ended) => {
  expect(endedText(text)).toBe(ended);
});

test('the blocks before the last one stay the same while the text grows', () => {
  const source = '# 甲\n1. 乙：\n- 丙\n\n| 丁 |\n|---|\n| 戊 |\n\n```chart\n{}\n```\n末';
  const whole = parseMd(source);
  for (let end = 0; end <= source.length; end++) {
    const blocks = parseMd(source.slice(0, end));
    // The last block may still change.
    expect(blocks.slice(0, -1)).toEqual(whole.slice(0, Math.max(0, blocks.length - 1)));
  }
});

test.each([
  ['甲`**乙**`丙', ['text 甲', 'code **乙**', 'text 丙']],
  ['**甲*', ['text *', 'em 甲']],
  ['~~甲~~**乙**', ['del 甲', 'strong 乙']],
  ['![图](HTTP://a.b)', ['text !', 'link 图']],
  ['[甲](a b)', ['text [甲](a b)']],
])('%s is split at its marks', (line, pieces) => {
  expect(inlineNodes(line).map(({ kind, text }) => `${kind} ${text}`)).toEqual(pieces);
});
