/*
 * Checks the headings that are read out of facts texts. Each row gives the text as lines, which
 * are joined with newlines before the call, and rows without the lines that a heading depends on
 * expect undefined.
 */
import { expect, test } from 'vitest';
import { liuyaoHeadingFromFacts, qimenHeadingFromFacts } from './headings';

/**
 * The question here is the placeholder, which the subtitle shows without its brackets.
 */
const GUA = [
  '占问：（未填写）',
  '占类：求财',
  '【本卦】天风姤（乾宫·一世，宫五行金）',
  '【变卦】乾为天（乾宫·本宫·六冲）',
];

test.each([
  [GUA, { title: '求财 · 天风姤 → 乾为天', subtitle: '乾·一世 · 占问：未填写' }],
  [
    ['占问：能否成交', '【本卦】乾为天(乾宫·本宫·六冲,宫五行金)'],
    { title: '乾为天', subtitle: '乾·本宫 · 占问：能否成交' },
  ],
  [
    // Pasted from a chat.
    ['占问：客户王女士问：', '', '【周三】房子能否卖出？', ' 何时？', ...GUA.slice(1)],
    {
      title: '求财 · 天风姤 → 乾为天',
      subtitle: '乾·一世 · 占问：客户王女士问： 【周三】房子能否卖出？ 何时？',
    },
  ],
  [['占问：能否成交'], undefined],
])('the heading of a hexagram: %j', (lines, heading) => {
  expect(liuyaoHeadingFromFacts(lines.join('\n'))).toEqual(heading);
});

const BOARD = ['起局时刻：2026-02-10 10:30:00', '局：阳遁五局 中元', '四柱：丙午 庚寅 乙卯 辛巳'];

// In the second row the pillars stop before the hour, so the subtitle falls back to the clock
// time.
test.each([
  [
    BOARD,
    {
      title: '奇门遁甲 · 财运 · 阳遁五局 · 2026-02-10 10:30',
      subtitle: '合同 · 财运 · 阳遁五局 · 乙卯日 辛巳时',
    },
  ],
  [
    [BOARD[0]!, '四柱：丙午 庚寅 乙卯'],
    {
      title: '奇门遁甲 · 财运 · 未知局 · 2026-02-10 10:30',
      subtitle: '合同 · 财运 · 未知局 · 2026-02-10 10:30',
    },
  ],
  [['四柱：丙午 庚寅 乙卯 辛巳'], undefined],
])('the heading of a qimen board: %j', (lines, heading) => {
  const about = { name: '合同', category: '财运' };
  expect(qimenHeadingFromFacts(lines.join('\n'), about)).toEqual(heading);
});
