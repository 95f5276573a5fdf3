/*
 * Checks the row edits against the default configuration: how far a word spreads along the links,
 * when an edit turns the preset into 'custom', and how rows return to a preset.
 */
import { defaultWangShuaiConfig } from '@vondrel/qimen';
import { expect, test } from 'vitest';
import { NO_LINKS, withLinkedRow, withPreset, withPresetRow, withWord } from './wangShuaiEdits';

/**
 * Shared by the tests, which works because the edits return new objects and leave this one
 * unchanged.
 */
const usual = defaultWangShuaiConfig();
const both = { door: true, gan: true };

// In the second case only the stems are linked. The doors are not reached from the stars, so
// nothing is passed on and both keep 相.
test.each([
  ['star', both, ['死', '死', '死']],
  ['star', { door: false, gan: true }, ['死', '相', '相']],
  ['door', both, ['废', '死', '死']],
  ['gan', both, ['废', '相', '死']],
] as const)('a word for %s goes where %j leads', (subject, links, words) => {
  const { preset, bySubject } = withWord(usual, subject, 'woSheng', '死', links);
  const { star, door, gan } = bySubject;
  expect([star.woSheng, door.woSheng, gan.woSheng]).toEqual(words);
  expect(preset).toBe('custom');
});

test('linking copies the other row, and a preset resets all rows', () => {
  const linked = withLinkedRow(usual, 'door');
  expect(Object.values(linked.bySubject.door).join('')).toBe('废相旺囚休');
  expect(linked.preset).toBe('custom');
  expect(withPreset(linked, 'star_9')).toEqual(usual);
  // Doors and stems are the same in the usual rules: a link between them changes nothing.
  expect(withLinkedRow(usual, 'gan').preset).toBe('star_9');
});

test('resets one row to the preset', () => {
  // `withWord` sets the preset to 'custom'. The named preset is put back so that `withPresetRow`
  // knows which row to restore and the result can equal `usual`.
  const edited = { ...withWord(usual, 'door', 'keWo', '死', NO_LINKS), preset: usual.preset };
  expect(withPresetRow(edited, 'door')).toEqual(usual);
});
