// Joins the prose of texts/ with the short fields and writes the tables that the readings use:
//   node packages/engine/scripts/make-texts.mjs
// In a text file each text stands on one line, below the line with its name.
import { readFileSync, writeFileSync } from 'node:fs';

/**
 * Folders are resolved from the script's own location, so the working directory doesn't matter.
 * The closing slash is needed: without it `new URL(file, folder)` would replace the last folder
 * name instead of adding to it.
 */
const texts = new URL('../texts/', import.meta.url);
const reading = new URL('../src/reading/', import.meta.url);
const baziCharts = new URL('../../../renderer/src/charts/bazi/', import.meta.url);

const short = JSON.parse(readFileSync(new URL('shortFields.json', texts), 'utf8'));
/**
 * These names decide which influence texts a transformation file must hold, so a star added to
 * shortFields.json calls for its own text file and for one more text in the file of each
 * transformation.
 */
const STARS = Object.keys(short.stars);
const PALACES = Object.keys(short.palaces);

const inPalace = (palace) => (palace.endsWith('宫') ? palace : `${palace}宫`);
const each = (names, group, rule) =>
  Object.fromEntries(names.map((name) => [`${group}.${name}`, rule(name)]));

/**
 * The texts of an entry in their order: minimum and maximum length, the opening words, and the
 * position at which a sentence must end because the study pop-up cuts the text there.
 */
const starTexts = (star) => ({
  general: [200, 220, `${star}属${short.stars[star].elementDetail.slice(0, 2)}，`, 90],
  bright: [137, 180, `${star}庙旺坐命宫，`],
  neutral: [56, 145, `${star}平势坐命，`],
  dim: [119, 192, `${star}落陷坐命，`],
  'personality.bright': [46, 78],
  'personality.dim': [46, 78],
  'career.bright': [38, 74],
  'career.dim': [38, 74],
  'wealth.bright': [40, 68],
  'wealth.dim': [40, 68],
  'relationship.bright': [44, 76],
  'relationship.dim': [44, 76],
  'health.general': [45, 76],
  tips: [109, 158, `${star}坐命者一生的功课，`, 80],
});

const palaceTexts = () => ({
  summary: [36, 49],
  detail: [164, 230],
  ruling: [40, 73],
  trineRelation: [52, 114],
  interaction: [86, 120],
  readingTips: [67, 119],
});

const transformationTexts = (type) => ({
  general: [225, 268],
  // Follows a star's name directly.
  starSuffix: [82, 93, ':'],
  philosophy: [129, 170],
  ...each(PALACES, 'palaceInfluence', (palace) => [45, 120, `化${type}在${inPalace(palace)}`]),
  ...each(STARS, 'starInfluence', (star) => [46, 59, `${star}化${type}，`]),
});

const GLOSSARY = {
  gan: '甲 乙 丙 丁 戊 己 庚 辛 壬 癸',
  zhi: '子 丑 寅 卯 辰 巳 午 未 申 酉 戌 亥',
  tenGod: '比肩 劫财 食神 伤官 偏财 正财 七杀 正官 偏印 正印',
  zhangSheng: '长生 沐浴 冠带 临官 帝旺 衰 病 死 墓 绝 胎 养',
  naYin:
    '海中金 炉中火 大林木 路旁土 剑锋金 山头火 涧下水 城头土 白蜡金 杨柳木 泉中水 屋上土 霹雳火 松柏木 长流水 ' +
    '沙中金 山下火 平地木 壁上土 金箔金 覆灯火 天河水 大驿土 钗钏金 桑柘木 大溪水 沙中土 天上火 石榴木 大海水',
  relation: '生 克 天干五合 六合 三合 六冲 相刑 六害 相破 盖头 截脚 干生支 支生干',
};

const glossaryTexts = (group) =>
  Object.fromEntries(
    GLOSSARY[group].split(' ').map((key, i) => {
      // Stems go in pairs through the elements: 甲 (0) gives 阳木, 乙 (1) 阴木, 丙 (2) 阳火. Longer groups
      // run past the fifth element, but there the result is dropped for an empty opening, which
      // any text satisfies.
      const stem = `${'阳阴'[i % 2]}${'木火土金水'[Math.floor(i / 2)]}。`;
      return [key, [15, 60, group === 'gan' ? stem : '']];
    }),
  );

const ALLOWED = new Set('，。、；：？！「」《》（）·');
// GB 2312, which holds only simplified characters.
const decoder = new TextDecoder('gbk');
// These lead and trail bytes span the rows of Chinese characters in GB 2312. Latin letters, digits
// and ASCII punctuation stay outside the set and are reported.
for (let high = 0xb0; high <= 0xf7; high++) {
  for (let low = 0xa1; low <= 0xfe; low++) ALLOWED.add(decoder.decode(Uint8Array.of(high, low)));
}

/**
 * Collected instead of thrown, so that one run shows the faults of all tables together.
 */
const faults = [];
/**
 * Shared by all files, so a sentence repeated in another table is found too.
 */
const placeOfSentence = new Map();

function check(place, text, [shortest, longest, opening = '', cut]) {
  const fault = (message) => faults.push(`${place} (${text.length}): ${message}`);
  if (text.length < shortest || text.length > longest) {
    fault(`should have ${shortest} to ${longest} characters`);
  }
  if (!text.startsWith(opening)) fault(`should open with ${opening}`);
  if (!text.endsWith('。')) fault('ends without a full stop');
  // `cut` counts from 1: for 90 the character at index 89 must be the full stop.
  if (cut && text[cut - 1] !== '。') {
    // Adding 1 turns an index into a position, so full stops at indexes 84 and 95 are shown as 85
    // and 96, and 0 means that there is none on that side.
    const end = text.lastIndexOf('。', cut - 1) + 1;
    const next = text.indexOf('。', cut - 1) + 1;
    fault(`character ${cut} should end a sentence; one ends at ${end}, the next at ${next}`);
  }
  // The colon that opens a `starSuffix` is not in the allowed set. It counts towards the length
  // but is left out of the character and sentence checks.
  const prose = text.replace(/^:/, '');
  const foreign = [...prose].filter((character) => !ALLOWED.has(character));
  if (foreign.length > 0) fault(`holds ${foreign.join(' ')}`);
  for (const sentence of prose.split('。').filter(Boolean)) {
    const other = placeOfSentence.get(sentence);
    if (other) fault(`says the same as ${other}: ${sentence}`);
    placeOfSentence.set(sentence, place);
  }
}

/** The texts of one file as a record; a name with a dot stands in a record of its own. */
function read(file, rules) {
  const blocks = readFileSync(new URL(file, texts), 'utf8')
    .trim()
    .split(/\r?\n\s*\n/);
  // The first line of a block is its name; the whole block is kept, so that surplus lines can be
  // noticed below.
  const found = new Map(blocks.map((block) => [block.split(/\r?\n/)[0], block.split(/\r?\n/)]));
  const entry = {};
  for (const [name, rule] of Object.entries(rules)) {
    const place = `${file} ${name}`;
    const [, text = '', ...rest] = found.get(name) ?? [];
    if (!text) faults.push(`${place}: missing`);
    else check(place, text, rule);
    if (rest.length > 0) faults.push(`${place}: holds a line break`);
    // What remains in the map after the loop are names that no rule knows.
    found.delete(name);
    const [group, member] = name.split('.');
    // `career.bright` becomes `entry.career.bright`, while `tips` stays at the top level.
    if (member) (entry[group] ??= {})[member] = text;
    else entry[group] = text;
  }
  for (const name of found.keys()) faults.push(`${file} ${name}: is no text of this table`);
  return entry;
}

/**
 * The short fields come first in each entry, and a text of the same name would replace one.
 */
const table = (folder, rulesOf) =>
  Object.fromEntries(
    Object.entries(short[folder]).map(([name, fields]) => [
      name,
      { ...fields, ...read(`${folder}/${name}.txt`, rulesOf(name)) },
    ]),
  );

const stars = table('stars', starTexts);
const palaces = Object.fromEntries(
  Object.entries(table('palaces', palaceTexts)).map(([name, { keywords, ...prose }]) => {
    // Taken apart only to set the key order of the JSON: `keywords` goes between `detail` and the
    // other texts.
    const { summary, detail, ...rest } = prose;
    return [name, { summary, detail, keywords, ...rest }];
  }),
);
const transformations = table('transformations', transformationTexts);
const glossary = Object.fromEntries(
  Object.keys(GLOSSARY).map((group) => [group, read(`bazi/${group}.txt`, glossaryTexts(group))]),
);

// Must stay ahead of the writes, so that a faulty text leaves the existing tables untouched.
if (faults.length > 0) {
  console.error(faults.join('\n'));
  process.exit(1);
}

const write = (folder, file, content) =>
  writeFileSync(new URL(file, folder), `${JSON.stringify(content, null, 1)}\n`);
write(reading, 'mainStarInMingGong.json', stars);
write(reading, 'palaceBase.json', palaces);
write(reading, 'siHuaBase.json', transformations);
write(baziCharts, 'glossary.json', glossary);
console.log(`${placeOfSentence.size} sentences`);
