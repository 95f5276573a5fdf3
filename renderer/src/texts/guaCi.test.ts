/*
 * Checks that the stored texts agree with their own titles and with the names the chart library
 * knows. The expected line names are computed from the two trigrams in a title, then compared with
 * the part of each stored line before its first colon. The first two records order their parts
 * differently, so a separate test covers what follows their six lines.
 */
import { GUA_BY_NAME } from '@vondrel/liuyao';
import { expect, it } from 'vitest';
import { GUA_CI, guaCiByName, ZHOUYI_ORDER } from './guaCi';

const TRIGRAM_BITS: Record<string, string> = {
  乾: '111',
  兑: '110',
  离: '101',
  震: '100',
  巽: '011',
  坎: '010',
  艮: '001',
  坤: '000',
};

/** 初九, 六二 … 上六, read off the two trigrams in the title. */
function lineNames(upper: string, lower: string): string[] {
  // Bits run from the bottom line up, so the lower trigram goes first: 离上坎下 gives 010101, hence
  // 初六, 九二, 六三, 九四, 六五, 上九.
  const bits = `${TRIGRAM_BITS[lower]}${TRIGRAM_BITS[upper]}`;
  return [...bits].map((bit, i) => {
    const digit = bit === '1' ? '九' : '六';
    if (i === 0) return `初${digit}`;
    return i === 5 ? `上${digit}` : `${digit}${'一二三四五'[i]}`;
  });
}

it('every record holds its judgement with 彖曰 and 象曰, its own six lines and their 象曰', () => {
  expect(GUA_CI).toHaveLength(64);
  for (const { index, name, title, lines } of GUA_CI) {
    const [, short = '', full, trigrams = ''] = title.split(' ');
    expect([full, GUA_BY_NAME.has(name)]).toEqual([name, true]);
    expect(lines[0], title).toContain(short);
    const names = lineNames(trigrams[0] ?? '', trigrams[2] ?? '');
    const heads = lines.slice(1).map((line) => line.split('：')[0]);
    const statements = names.flatMap((line) => [line, '象曰']);
    // The first two have theirs after the lines.
    if (index > 2) expect(heads, title).toEqual(['彖曰', '象曰', ...statements]);
    else expect(heads.slice(0, 12), title).toEqual(statements);
  }
});

it('the first two add the extra statement and the long commentaries', () => {
  // Entry 0 is the judgement and entries 1 to 12 are the six lines with their 象曰, so the extras
  // start at 13.
  const heads = [1, 2].map((index) =>
    GUA_CI[index - 1]?.lines.slice(13, 18).map((line) => line.split('：')[0]),
  );
  expect(heads).toEqual([
    ['用九', '象曰', '彖曰', '象曰', '文言曰'],
    ['用六', '象曰', '彖曰', '象曰', '文言曰'],
  ]);
});

it('is found by the name of the chart', () => {
  expect([ZHOUYI_ORDER[0], ZHOUYI_ORDER[63]]).toEqual(['乾为天', '火水未济']);
  expect(guaCiByName('火水未济')?.title).toBe('第六十四卦 未济 火水未济 离上坎下');
  expect(guaCiByName('天天天')).toBeUndefined();
});
