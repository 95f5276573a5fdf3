import { expect, test } from 'vitest';
import { inSimplified, textFinder, writingsOf } from './search';
import { shownInTraditional, withNames } from './shown';

test.each([
  // Terms of the charts
  ['紫微斗数，北斗七星，子斗', '紫微斗數，北斗七星，子斗'],
  ['己丑年，辰戌丑未，丑时', '己丑年，辰戌丑未，丑時'],
  ['天干地支，日干得令，藏干透出', '天干地支，日干得令，藏干透出'],
  ['先天后天八卦，文王后天', '先天後天八卦，文王後天'],
  ['冲开后土气散，天冲星', '沖開後土氣散，天沖星'],
  ['农历九月的来历', '農曆九月的來歷'],
  ['木克土为相克，贪生忘克，十干克应', '木剋土為相剋，貪生忘剋，十干剋應'],
  // The classics
  ['九三：君子终日乾乾，厉无咎。', '九三：君子終日乾乾，厲无咎。'],
  ['需于郊。象曰：云上于天', '需于郊。象曰：雲上於天'],
  ['上六，龙战于野；震惊百里', '上六，龍戰于野；震驚百里'],
  ['君子征凶。后以财成天地之道', '君子征凶。后以財成天地之道'],
  ['干父之蛊；噬干胏；鸿渐于干', '幹父之蠱；噬乾胏；鴻漸于干'],
  ['天山遁，系遁，肥遁；阴遁九局，奇门遁甲', '天山遯，係遯，肥遯；陰遁九局，奇門遁甲'],
  ['井：无丧无得；出入无疾；闲有家；噬腊肉', '井：无喪无得；出入无疾；閑有家；噬腊肉'],
  ['寘于丛棘；赍咨涕洟；以俭德辟难；子克家', '寘于叢棘；齎咨涕洟；以儉德辟難；子克家'],
  // Everyday words
  ['关系与联系，系统的体系', '關係與聯繫，系統的體系'],
  ['复制批注，回复，恢复', '複製批註，回覆，恢復'],
  ['其余的余地，发布', '其餘的餘地，發佈'],
  ['能干又干净，别人吃亏', '能幹又乾淨，別人吃虧'],
  ['标签与签字，两只手表示', '標籤與簽字，兩隻手表示'],
  ['理发店剪头发，处理发现的念头', '理髮店剪頭髮，處理發現的念頭'],
  ['方面包括面包，里程碑在这里', '方面包括麵包，里程碑在這裏'],
])('%s is shown as %s', (written, shown) => {
  expect(shownInTraditional(written)).toBe(shown);
});

test('a single character gets the form that it has on a board', () => {
  expect([...'丑干斗里征后'].map((char) => shownInTraditional(char)).join('')).toBe('丑干斗裏征後');
});

test('the names of persons stay as they were typed', () => {
  expect(shownInTraditional('于谦 × 范伟 · 合盘对于谦', ['于谦', '范伟'])).toBe(
    '于谦 × 范伟 · 合盤對于谦',
  );
  expect(shownInTraditional('于谦', ['于谦'])).toBe('于谦');
  // In a label, 后天 is a name only where it stands between marks.
  const label = '「后天」的后天八卦，后天';
  expect(withNames(shownInTraditional(label), label, ['后天'], true)).toBe(
    '「后天」的後天八卦，后天',
  );
  expect(withNames('後天', '后天', ['后天'], true)).toBe('後天');
});

test('a keyword in traditional characters finds the simplified text', () => {
  for (const text of [
    '紫微斗数要义',
    '其余的关系',
    '历史与农历',
    '复制',
    '于谦',
    '覆盖',
    '天山遁',
    '相克为用',
  ]) {
    expect(textFinder(shownInTraditional(text))(text)).toBe(true);
    expect(inSimplified(shownInTraditional(text))).toBe(text);
    expect(writingsOf(shownInTraditional(text))).toContain(text);
  }
  // 乾 and 干 are different characters here, not two forms of one.
  expect(textFinder('乾')('天干')).toBe(false);
});
