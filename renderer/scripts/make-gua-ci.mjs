// Turns the text of the classic into the records that the hexagram-text panel shows:
//   node renderer/scripts/make-gua-ci.mjs
import { readFile, writeFile } from 'node:fs/promises';

/**
 * The text is read from this folder, and guaCi.json is written back into it.
 */
const folder = new URL('../src/texts/', import.meta.url);
const classic = JSON.parse(await readFile(new URL('zhouyi.json', folder), 'utf8'));

/**
 * Image to trigram: in 水雷屯, 水 above 雷 gives 坎 as the upper trigram and 震 as the lower.
 */
const TRIGRAM_OF = {
  天: '乾',
  泽: '兑',
  火: '离',
  雷: '震',
  风: '巽',
  水: '坎',
  山: '艮',
  地: '坤',
};
const ORDER =
  '乾为天 坤为地 水雷屯 山水蒙 水天需 天水讼 地水师 水地比 风天小畜 天泽履 地天泰 天地否 天火同人 火天大有 地山谦 雷地豫 ' +
  '泽雷随 山风蛊 地泽临 风地观 火雷噬嗑 山火贲 山地剥 地雷复 天雷无妄 山天大畜 山雷颐 泽风大过 坎为水 离为火 泽山咸 雷风恒 ' +
  '天山遁 雷天大壮 火地晋 地火明夷 风火家人 火泽睽 水山蹇 雷水解 山泽损 风雷益 泽天夬 天风姤 泽地萃 地风升 泽水困 水风井 ' +
  '泽火革 火风鼎 震为雷 艮为山 风山渐 雷泽归妹 雷火丰 火山旅 巽为风 兑为泽 风水涣 水泽节 风泽中孚 雷山小过 水火既济 火水未济';

/**
 * Works for 1 to 99: 10 gives 十, 15 gives 十五 and 21 gives 二十一, as a single ten has no digit before
 * it and a zero unit is dropped.
 */
function chineseNumber(n) {
  const digits = '零一二三四五六七八九';
  const tens = Math.floor(n / 10);
  return `${tens > 1 ? digits[tens] : ''}${tens > 0 ? '十' : ''}${n % 10 > 0 ? digits[n % 10] : ''}`;
}

const records = ORDER.split(' ').map((name, i) => {
  const source = classic[i];
  // A name such as 乾为天 has the same trigram above and below, and its first character already names
  // it, so the table is not asked.
  const pure = name[1] === '为';
  const upper = pure ? name[0] : TRIGRAM_OF[name[0]];
  const lower = pure ? name[0] : TRIGRAM_OF[name[1]];
  // The names are joined to the text by position, so a shifted entry must stop the script. A
  // doubled trigram is compared by its first character, because 乾为天 does not end with 乾.
  if (source.index !== i + 1 || !(pure ? name[0] === source.short : name.endsWith(source.short))) {
    throw new Error(`${name} does not stand at place ${i + 1} of the text`);
  }
  const long = source.yong
    ? [source.yong.text, source.yong.xiang, source.tuan, source.xiang, ...source.wenyan]
    : [];
  return {
    index: i + 1,
    name,
    title: `第${chineseNumber(i + 1)}卦 ${source.short} ${name} ${upper}上${lower}下`,
    lines: [source.judgement, ...source.lines.flatMap((line) => [line.text, line.xiang]), ...long],
  };
});

await writeFile(new URL('guaCi.json', folder), `${JSON.stringify(records, null, 1)}\n`);
console.log(`${records.length} records`);
