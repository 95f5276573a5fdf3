// Takes the single characters of OpenCC's dictionaries as the table of simplified and traditional
// display:
//   node bridge/scripts/make-chinese-table.mjs
import { writeFile } from 'node:fs/promises';
import traditionalToSimplified from 'opencc-js/dict/TSCharacters';
import simplifiedToTraditional from 'opencc-js/dict/STCharacters';

const pairsOf = (dictionary) => dictionary.split('|').map((entry) => entry.split(' ').slice(0, 2));
const simplifiedOf = new Map(pairsOf(traditionalToSimplified));

// Everyday simplified characters that are also the traditional form of another one: converting back
// would change plain simplified text. 余 is a name and a pronoun more often than a rest, and charts
// write 占, 凶, 咸 and 台.
const KEPT = '伙咤征余占凶咸台';
// Where this display differs from the dictionary's first choice, or shares a traditional form.
const OWN = ['冲沖', '历曆', '钟鐘', '垅壟', '埝墊', '磙滾', '漤濫', '绦絳', '嚯謔'].map((pair) =>
  pair.split(''),
);

const table = new Map(
  pairsOf(simplifiedToTraditional).filter(
    ([simplified, traditional]) =>
      /^[\u4e00-\u9fff]{2}$/.test(simplified + traditional) &&
      simplifiedOf.get(traditional) === simplified &&
      !KEPT.includes(simplified),
  ),
);
for (const [simplified, traditional] of OWN) table.set(simplified, traditional);

// In the order of their codes, which also decides between two that share a traditional form.
const rows = [...table].sort(([a], [b]) => a.codePointAt(0) - b.codePointAt(0));
const text = (column) => rows.map((row) => row[column]).join('');
await writeFile(
  new URL('../src/chinese/table.ts', import.meta.url),
  `/**
 * Single characters from OpenCC (Apache-2.0): the character at an index of S is written like the
 * one at the same index of T. Where a character has several forms, T has the one that charts use:
 * 占, 凶, 咸 and 台 stay, 六沖, 農曆.
 */
export const chinese = {
  S: '${text(0)}',
  T: '${text(1)}',
};
`,
);
console.log(`${rows.length} characters`);
