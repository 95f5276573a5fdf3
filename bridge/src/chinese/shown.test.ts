/*
 * Checks the conversion to traditional characters that goes by words. The word list and the table
 * give a first result; then surnames, parts typed in traditional characters, file paths and given
 * names are written over it in that order. This works by index, because every step keeps the
 * length of the text.
 */
import { expect, test } from 'vitest';
import { shownInTraditional, withNames } from './shown';

// The longest word around a character decides: 干 stays in 天干 but becomes 幹 in 能干. Without a
// matching word, the table's form is used.
test.each([
  // Terms of the charts
  ['紫微斗数，北斗七星，子斗', '紫微斗數，北斗七星，子斗'],
  ['己丑年，辰戌丑未，丑时', '己丑年，辰戌丑未，丑時'],
  ['天干地支，日干得令，藏干透出', '天干地支，日干得令，藏干透出'],
  ['先天后天八卦，文王后天', '先天後天八卦，文王後天'],
  ['冲开后土气散，天冲星', '沖開後土氣散，天沖星'],
  ['农历九月的来历', '農曆九月的來歷'],
  ['木克土为相克，贪生忘克，十干克应', '木剋土為相剋，貪生忘剋，十干剋應'],
  ['门克宫为迫：开门（金）克巽4宫', '門剋宮為迫：開門（金）剋巽4宮'],
  ['冲 > 克 > 刑 > 害', '沖 > 剋 > 刑 > 害'],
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
  ['奇门 · 今天能签… · 阳遁五局', '奇門 · 今天能簽… · 陽遁五局'],
  ['佣金', '佣金'],
  ['王后与结发夫妻，文王后天八卦', '王后與結髮夫妻，文王後天八卦'],
  ['鬼谷子论五谷，老板不准你轮回', '鬼谷子論五穀，老闆不准你輪迴'],
  ['前任复合，复合型；在干什么，藏干什么', '前任復合，複合型；在幹什麼，藏干什麼'],
  ['理发店剪头发，处理发现的念头', '理髮店剪頭髮，處理發現的念頭'],
  ['方面包括面包，里程碑在这里', '方面包括麵包，里程碑在這裏'],
])('%s is shown as %s', (written, shown) => {
  expect(shownInTraditional(written)).toBe(shown);
});

// A surname counts before a title or after 姓, unless the character in front makes it part of a
// word: 钟 in 十分钟老师 becomes 鐘, not 鍾. The 姓 of 百姓 doesn't count either, so 于是 after it becomes 於是.
test.each([
  ['能干的于先生，范总和钟小姐', '能幹的于先生，范總和鍾小姐'],
  ['对于先生的命，由于老师', '對於先生的命，由於老師'],
  ['导游小姐，糊涂先生，十分钟老师', '導遊小姐，糊塗先生，十分鐘老師'],
  ['共产党总书记，规范总则，业余老师', '共產黨總書記，規範總則，業餘老師'],
  ['只有余先生，万俟先生', '只有余先生，万俟先生'],
  ['奇门 · 请问范先… · 阳遁五局', '奇門 · 請問范先… · 陽遁五局'],
  ['占问：范…，范家的规范，姓于的百姓于是', '占問：范…，范家的規範，姓于的百姓於是'],
])('surnames in front of a title: %s', (written, shown) => {
  expect(shownInTraditional(written)).toBe(shown);
});

// The text is split into ever smaller parts until one has traditional characters and no simplified
// ones. In 关闭里長范先生 only the last split, at simplified characters, separates 里長范先生, which is then
// put back at index 2.
test.each([
  // Without any simplified character the whole text stays.
  ['能幹的于先生', '能幹的于先生'],
  ['里長范先生，姓范。', '里長范先生，姓范。'],
  // Otherwise each quotation, sentence and word is judged by itself.
  ['删除分组「后土財運」？', '刪除分組「后土財運」？'],
  ['后来他说“后以財成天地之道”。', '後來他說“后以財成天地之道”。'],
  ['姓于，不姓於。后来发财。', '姓于，不姓於。後來發財。'],
  ['命盘 · 里長范先生 · 后天', '命盤 · 里長范先生 · 後天'],
  ['批注 · 里長范先生', '批註 · 里長范先生'],
  ['关闭里長范先生', '關閉里長范先生'],
])('what was typed in traditional characters stays: %s', (written, shown) => {
  expect(shownInTraditional(written)).toBe(shown);
});

// Each character is a text of its own here. The table alone would turn 丑 into 醜, so the word list
// has to decide first.
test('a single character gets the form that it has on a board', () => {
  expect([...'丑干斗里征后'].map((char) => shownInTraditional(char)).join('')).toBe('丑干斗裏征後');
});

// A path is kept up to the end of its line, so 导出 is converted only in the second line. A slash
// followed by a space, or one right behind a digit as in 24/7/时, begins no path.
test.each([
  ['已保存到 /home/张三/导出 1.csv\n导出成功', '已保存到 /home/张三/导出 1.csv\n導出成功'],
  ['打开：C:\\命盘.db', '打開：C:\\命盘.db'],
  ['六爻 / 奇门 / 测卦，24/7/时', '六爻 / 奇門 / 測卦，24/7/時'],
  ['去掉 /chat/completions 后缀', '去掉 /chat/completions 後綴'],
])('%s names a file by its own characters', (text, shown) => {
  expect(shownInTraditional(text)).toBe(shown);
});

test('the names of persons stay as they were typed', () => {
  // Outside labels a name is restored everywhere, even in 对于谦, where it directly follows another
  // Chinese character.
  expect(shownInTraditional('于谦 × 范伟 · 合盘对于谦', ['于谦', '范伟'])).toBe(
    '于谦 × 范伟 · 合盤對于谦',
  );
  expect(shownInTraditional('于谦', ['于谦'])).toBe('于谦');
  // In a label, 后天 is a name only where it stands between marks.
  const label = '「后天」的后天八卦，后天';
  expect(withNames(shownInTraditional(label), label, ['后天'], true)).toBe(
    '「后天」的後天八卦，后天',
  );
  // A label that consists of nothing but the name counts as a word, so the converted form stays.
  expect(withNames('後天', '后天', ['后天'], true)).toBe('後天');
});
