import { beforeEach, expect, test, vi } from 'vitest';
import {
  defaultWangShuaiConfig,
  isCustomWangShuai,
  normalizeWangShuaiConfig,
  parseWangShuaiSetting,
  wangShuaiWord,
} from './wangShuai';

const warnings = vi.spyOn(console, 'warn').mockImplementation(() => {});
beforeEach(() => warnings.mockClear());

// A 寅 month: 木.
test.each([
  ['star', '相 旺 废 休 囚'],
  ['door', '旺 相 休 死 囚'],
  ['gong', ''],
] as const)('%s under 木, by 木 火 水 土 金', (subject, expected) => {
  const config = defaultWangShuaiConfig();
  const words = ['木', '火', '水', '土', '金'].map((element) =>
    wangShuaiWord(subject, element, '木', config),
  );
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
  expect(JSON.stringify(config)).toBe(
    JSON.stringify({
      preset: 'custom',
      bySubject: {
        star: { woSheng: '极旺无比', tongWo: '相', shengWo: '废', woKe: '休', keWo: '囚' },
        door: { woSheng: '相', tongWo: '旺', shengWo: '休', woKe: '死', keWo: '囚' },
        gan: { woSheng: '相', tongWo: '旺', shengWo: '休', woKe: '死', keWo: '囚' },
        diGan: { woSheng: '相', tongWo: '旺', shengWo: '休', woKe: '死', keWo: '囚' },
      },
      stateOrder: ['死', '旺', '极旺无比', '相', '废', '休', '囚'],
      applyToGong: false,
    }),
  );
});

test.each([
  ['{', '旺衰配置 JSON 解析失败，已回退默认'],
  ['5', '旺衰配置不是对象，已回退默认（star_9 九星 + month_wuxing 门/干）'],
  ['{"preset":{"toString":1}}', '未知 preset={"toString":1}，已按默认 star_9 处理'],
])('%s gives the default and one warning', (raw, message) => {
  for (let i = 0; i < 2; i++) expect(parseWangShuaiSetting(raw)).toEqual(defaultWangShuaiConfig());
  expect(warnings.mock.calls).toEqual([[`[qimen/wangShuai] ${message}`]]);
});

test('without a configuration the default applies, without a warning', () => {
  expect(normalizeWangShuaiConfig(undefined)).toEqual(defaultWangShuaiConfig());
  expect(warnings).not.toHaveBeenCalled();
});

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
