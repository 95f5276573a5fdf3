import { test } from 'vitest';
import { figure, medianMs } from '../../../scripts/bench/figure';
import { selectRelevantEntries } from './relevantEntries';

/** In random text of these characters most pairs are rare, as in a real book. */
const CHARACTERS =
  '紫微天机太阳武曲同廉贞府阴贪狼巨门相梁七杀破军文昌曲左辅右弼魁钺禄存马擎羊陀罗火铃地空劫命宫兄弟夫妻子女财帛疾厄迁移官田宅福德父母主智善动权科忌庙旺落陷';

test('finding the entries for a question among 2,000 (1 MB)', () => {
  let seed = 1;
  const text = (length: number) =>
    Array.from({ length }, () => {
      seed = (seed * 48271) % 2147483647;
      return CHARACTERS[seed % CHARACTERS.length];
    }).join('');
  const entries = Array.from({ length: 2000 }, () => ({
    title: text(6),
    originalText: text(80),
    vernacularText: text(90),
    starNames: [text(2)],
  }));
  const question = `命宫紫微天府同宫，官禄化忌，${text(150)}`;
  const choose = () => selectRelevantEntries(entries, question, 12_000);
  // People ask only now and then, so the first, slower run counts as well.
  figure('choose entries from 2,000, the first time', medianMs(1, choose, 0), 'ms', 50);
  figure('choose entries from 2,000', medianMs(9, choose, 1), 'ms', 50);
});
