/*
 * Pins down the pure rules behind the appearance settings: how raw values are normalized, how the
 * font list and stack are built, how text scales with the window, and which changes windows accept
 * from each other. The tests need no page, since these functions return values and leave the
 * document alone.
 */
import { expect, test } from 'vitest';
import { windowFontScaleOf } from './fontScale';
import { asFloatSettingChange } from './index';
import { normalizeSkin } from './skin';
import { dedupeFontFamilies } from './systemFonts';
import { buildFontStack, normalizeFontFamily } from './uiFont';

const STACK = '"PingFang SC", "Noto Sans SC", "Microsoft YaHei", sans-serif';

test('an unknown skin counts as the default one', () => {
  expect([normalizeSkin('eyenight'), normalizeSkin('foo'), normalizeSkin(null)]).toEqual([
    'eyenight',
    'default',
    'default',
  ]);
});

test.each([
  ["'Kaiti'", 'Kaiti'],
  [`"'Kaiti' "`, 'Kaiti'],
  ['"', '"'],
  [null, ''],
])('the family %s is %s', (raw, family) => {
  expect(normalizeFontFamily(raw)).toBe(family);
});

// A family already in the stack moves to the front in the stack's own spelling instead of
// appearing twice. Quotes and backslashes are escaped, so a name can't end its CSS string early.
test.each([
  ['', STACK],
  ['microsoft yahei', '"Microsoft YaHei", "PingFang SC", "Noto Sans SC", sans-serif'],
  ['Kaiti', `"Kaiti", ${STACK}`],
  ['A", serif; color: red; \\', `"A\\", serif; color: red; \\\\", ${STACK}`],
])('the family %s leads the stack', (family, stack) => {
  expect(buildFontStack(family)).toBe(stack);
});

// `arial` is dropped as a repeat of `Arial`, and 9 sorts before 10 by number.
test('system fonts: Chinese names first, each once', () => {
  const faces = ['宋体', 'Font 10', 'Arial', 'arial', 'Font 9', '楷体', ''];
  expect(dedupeFontFamilies(faces.map((family) => ({ family })))).toEqual([
    '楷体',
    '宋体',
    'Arial',
    'Font 9',
    'Font 10',
  ]);
});

// At 1000 the board gets 1000 - 152 = 848, and 848 / 753 rounds to 1.126. At 1200 the ratio of
// about 1.39 is capped at 1.25, while 600 is raised to 1.
test.each([
  [600, 1],
  [905, 1],
  [1000, 1.126],
  [1200, 1.25],
  [Number.NaN, 1],
])('a window %i high scales its text by %f', (height, scale) => {
  expect(windowFontScaleOf(height)).toBe(scale);
});

test('a window follows the appearance and board rules of others, but keeps its own choices', () => {
  const shared = [
    'app.skin',
    'app.complex',
    'mingpan.zishi',
    'qimen.showGua',
    'study.hover.enabled',
  ];
  // Withdrawing a consent must reach all windows.
  for (const key of [...shared, 'ai.channel', 'ai.noteRef.consent']) {
    expect(asFloatSettingChange({ key, value: '1', more: 1 })).toEqual({ key, value: '1' });
  }
  // Both keys match the shared `mingpan.` and `qimen.` prefixes, so only the list of own choices
  // keeps them out.
  for (const key of ['mingpan.rightDock', 'qimen.dock']) {
    expect(asFloatSettingChange({ key, value: '1' })).toBeNull();
  }
  expect([null, { key: 'app.skin', value: 1 }].map(asFloatSettingChange)).toEqual([null, null]);
});
