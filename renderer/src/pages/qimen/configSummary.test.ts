/*
 * Checks how `configSummary` fills in missing rules and shows unknown ones.
 */
import { DEFAULT_QIMEN_CONFIG, type StoredConfig } from '@vondrel/qimen';
import { expect, test } from 'vitest';
import { configSummary } from './configSummary';

test('rules that an older tab lacks are the default ones, and unknown ones keep their text', () => {
  // These two must be given: `configSummary` reads a missing list as empty and shows —, and
  // doesn't take it from the defaults.
  const { maStars, kongWang } = DEFAULT_QIMEN_CONFIG;
  expect(configSummary({ maStars, kongWang })).toBe(configSummary(DEFAULT_QIMEN_CONFIG));
  const unknown = { godStyle: 'other' } as unknown as StoredConfig;
  expect(configSummary(unknown)).toContain('八神用字 other');
});
