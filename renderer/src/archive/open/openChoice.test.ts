/*
 * Checks how stored settings and the wish of a caller turn into the charts that open for a person.
 * Settings are plain objects passed straight to the functions, so no row depends on another. The
 * navigation list limits the offer first, and a stored or forced choice counts only within it.
 */
import { expect, test } from 'vitest';
import type { Settings } from '../../settings/types';
import { initialPanKind } from '../person/panKind';
import { choiceOptions, defaultOpenChoice, effectiveOpenChoice } from './openChoice';

test.each<[Settings, string, string]>([
  [{}, 'ziwei', 'ziwei,char8,both'],
  [{ 'nav.paipanList': 'liuyao,qimen' }, 'ziwei', 'ziwei,char8,both'],
  [{ 'nav.paipanList': 'char8,qimen', 'mingpan.openArchive.default': 'both' }, 'char8', 'char8'],
  [
    { 'mingpan.openArchive.default': '', 'mingpan.openArchive.ziwei': 'both' },
    'both',
    'ziwei,char8,both',
  ],
  [
    { 'mingpan.openArchive.ziwei': '1', 'mingpan.openArchive.char8': 'char8' },
    'char8',
    'ziwei,char8,both',
  ],
])('with %j a person opens as %s', (settings, choice, options) => {
  expect(defaultOpenChoice(settings)).toBe(choice);
  expect(choiceOptions(settings).join()).toBe(options);
});

test('the choice of the caller is used if the navigation setting allows it', () => {
  const settings = { 'nav.paipanList': 'char8' };
  expect(effectiveOpenChoice({}, 'char8')).toBe('char8');
  expect(effectiveOpenChoice(settings, 'ziwei')).toBe('char8');
});

// In the last row 'mingpan.charList' names 'ziwei' and the wish is 'both', yet the navigation list
// leaves only 'char8', so that opens.
test.each<[Settings, 'ziwei' | 'char8' | 'both', string]>([
  [{}, 'both', 'both'],
  [{}, 'char8', 'char8'],
  [{ 'mingpan.charList': 'eightChar' }, 'ziwei', 'char8'],
  [{ 'mingpan.charList': 'ziwei', 'nav.paipanList': 'char8' }, 'both', 'char8'],
])('with %j and the wish %s, the charts of a new person open as %s', (settings, wish, kind) => {
  expect(initialPanKind(settings, wish)).toBe(kind);
});
