/*
 * Checks the 旺衰 words from both ends: looking up a word for a star, door or palace under a month's
 * element, and turning stored settings into a complete configuration. Stored text runs through
 * parsing, filling of gaps and renewal of unversioned rows before it is compared. Console warnings
 * are muted but recorded, and the record is emptied before each test, whereas the module's memory
 * of warnings already given lasts for the whole run.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ZHI_WUXING } from './ganZhi';
import {
  defaultWangShuaiConfig,
  isCustomWangShuai,
  normalizeWangShuaiConfig,
  parseWangShuaiSetting,
  REL_KEYS,
  wangShuaiWord,
} from './wangShuai';

const warnings = vi.spyOn(console, 'warn').mockImplementation(() => {});
beforeEach(() => warnings.mockClear());

// 我生之月诚为旺，与我同行即为相，废于父母休于财，囚于鬼: 我 is the star.
test.each([
  // 子 丑 寅 卯 辰 巳 午 未 申 酉 戌 亥
  ['水', '相囚旺旺囚休休囚废废囚相'],
  ['木', '废休相相休旺旺休囚囚休废'],
  ['火', '囚旺废废旺相相旺休休旺囚'],
  ['土', '休相囚囚相废废相旺旺相休'],
  ['金', '旺废休休废囚囚废相相废旺'],
])('a star of %s in the twelve months', (star, expected) => {
  const config = defaultWangShuaiConfig();
  // 水 in 寅, a 木 month: the star generates the month, which is `shengWo`, hence 旺 as the third
  // character.
  const words = [...'子丑寅卯辰巳午未申酉戌亥'].map((month) =>
    wangShuaiWord('star', star, ZHI_WUXING.get(month), config),
  );
  expect(words.join('')).toBe(expected);
});

// A 寅 month: 木.
test.each([
  ['door', '旺 相 休 死 囚'],
  ['gong', ''],
] as const)('%s under 木, by 木 火 水 土 金', (subject, expected) => {
  const config = defaultWangShuaiConfig();
  const words = ['木', '火', '水', '土', '金'].map((element) =>
    wangShuaiWord(subject, element, '木', config),
  );
  // Undefined words join as empty strings, so the palace row leaves bare spaces, which `trim`
  // removes.
  expect(words.join(' ').trim()).toBe(expected);
  expect(wangShuaiWord(subject, '木', undefined, config)).toBeUndefined();
});

test('missing and invalid parts of a stored configuration get their defaults', () => {
  const config = parseWangShuaiSetting(
    JSON.stringify({
      preset: 'custom',
      bySubject: { star: { woSheng: ' 极旺无比了 ', tongWo: ' ', keWo: 3 }, diGan: {} },
      stateOrder: ['死', '死', ' 旺 ', null],
      applyToGong: 'true',
    }),
  );
  // Comparing text also fixes the order of the fields. ' 极旺无比了 ' is trimmed and cut to four
  // characters; the blank and the number fall back. `stateOrder` drops the duplicate and the null,
  // then gains the words in use that it lacks.
  expect(JSON.stringify(config)).toBe(
    JSON.stringify({
      preset: 'custom',
      bySubject: {
        star: { woSheng: '极旺无比', tongWo: '相', shengWo: '旺', woKe: '囚', keWo: '休' },
        door: { woSheng: '相', tongWo: '旺', shengWo: '休', woKe: '死', keWo: '囚' },
        gan: { woSheng: '相', tongWo: '旺', shengWo: '休', woKe: '死', keWo: '囚' },
        diGan: { woSheng: '相', tongWo: '旺', shengWo: '休', woKe: '死', keWo: '囚' },
      },
      stateOrder: ['死', '旺', '极旺无比', '相', '囚', '休'],
      applyToGong: false,
      version: 2,
    }),
  );
});

/**
 * Words are given in the order of `REL_KEYS`: in '旺 相 废 休 囚', 旺 is `woSheng` and 囚 is `keWo`.
 */
const rowOf = (words: string) =>
  Object.fromEntries(REL_KEYS.map((key, i) => [key, words.split(' ')[i]]));

// The preset of the stars was 旺 相 废 休 囚 when configurations had no version.
test.each([
  ['the preset', 'star_9', '旺 相 废 休 囚', '废 相 旺 囚 休'],
  ['one own word', 'custom', '旺 当令 废 休 囚', '废 当令 旺 囚 休'],
  ['own words that are those of today', 'custom', '废 相 旺 休 囚', '废 相 旺 囚 休'],
  ['the other preset', 'month_wuxing', '相 旺 休 死 囚', '相 旺 休 死 囚'],
  ['the other preset with an own word', 'custom', '相 旺 废 死 囚', '相 旺 废 死 囚'],
])('an unversioned row with %s', (_, preset, stored, expected) => {
  const bySubject = { star: rowOf(stored), door: rowOf(stored) };
  const read = parseWangShuaiSetting(JSON.stringify({ preset, bySubject }));
  // A door has the words of the stars if the user has linked the two.
  expect(read.bySubject).toMatchObject({ star: rowOf(expected), door: rowOf(expected) });
  // What the user sets from now on is kept as it is.
  const edited = { ...read, bySubject: { ...read.bySubject, star: rowOf(stored) } };
  // `read` carries version 2, which exempts the old words from renewal.
  expect(parseWangShuaiSetting(JSON.stringify(edited))).toMatchObject(edited);
});

test.each([
  ['{', '旺衰配置 JSON 解析失败，已回退默认'],
  ['5', '旺衰配置不是对象，已回退默认（star_9 九星 + month_wuxing 门/干）'],
  ['{"preset":{"toString":1}}', '未知 preset={"toString":1}，已按默认 star_9 处理'],
])('%s gives the default and one warning', (raw, message) => {
  for (let i = 0; i < 2; i++) expect(parseWangShuaiSetting(raw)).toEqual(defaultWangShuaiConfig());
  // Two reads, one warning: the module remembers the key of each warning. Rows therefore need
  // different keys; a second row of broken JSON would record none.
  expect(warnings.mock.calls).toEqual([[`[qimen/wangShuai] ${message}`]]);
});

test('without a configuration the default applies, without a warning', () => {
  expect(normalizeWangShuaiConfig(undefined)).toEqual(defaultWangShuaiConfig());
  expect(warnings).not.toHaveBeenCalled();
});

// An empty `diGan` is filled from the preset and then compared with `gan`, so it counts as custom
// under star_9 but not under month_wuxing.
test.each([
  [{ preset: 'star_9' }, false],
  [{ preset: 'month_wuxing' }, false],
  [{ preset: 'custom' }, true],
  [{ preset: 'star_9', applyToGong: true }, true],
  [{ preset: 'star_9', bySubject: { door: { keWo: '弱' } } }, true],
  [{ preset: 'month_wuxing', bySubject: { diGan: {} } }, false],
  [{ preset: 'star_9', bySubject: { diGan: {} } }, true], // the earth stem takes the words of the stars
])('%o is custom: %s', (stored, expected) => {
  expect(isCustomWangShuai(normalizeWangShuaiConfig(stored))).toBe(expected);
});
