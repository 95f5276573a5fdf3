/*
 * Checks that rules are read back from a stored board, given as JSON text or as an object.
 * `current` holds the defaults and `cast` differs from them in three settings, which lets the
 * tests tell stored rules from fallback ones.
 */
import { expect, test } from 'vitest';
import { restoreQimenConfig } from './restoreConfig';
import { materializeQimenConfig } from './settings';
import { buildChartForSource } from './source';

const current = materializeQimenConfig({});
const cast = materializeQimenConfig({
  'qimen.defaultDish': 'FEIPAN',
  'qimen.juMethod': 'zhirun',
  'qimen.feipan.menForward': '1',
});

test('a case opens with the rules it was cast with', () => {
  expect(cast).not.toEqual(current);
  // The two sources disagree on purpose: the snapshot's ZHIRUN must win over the MAOSHAN in
  // `applied`.
  const chart = { configSnapshot: cast, applied: { juMethod: 'MAOSHAN' } };
  expect(restoreQimenConfig(JSON.stringify(chart), current)).toEqual(cast);
});

test('rules that an older case does not store come from the settings', () => {
  // A null counts as not stored, so `runDays` stays at 9. `gone` is dropped at both levels because
  // only keys of the current configuration are copied.
  const older = {
    juMethod: 'ZHIRUN',
    runDays: null,
    feiPan: { menForward: true, gone: 1 },
    gone: 1,
  };
  expect(restoreQimenConfig({ configSnapshot: older }, current)).toEqual({
    ...current,
    juMethod: 'ZHIRUN',
    feiPan: { ...current.feiPan, menForward: true },
  });
  // Without a snapshot, the board itself has its plate, its bureau and its 旺衰.
  const chart = buildChartForSource({ askTime: '2026-05-01 10:20', config: cast });
  const restored = restoreQimenConfig(JSON.stringify(chart), current);
  expect(restored).toMatchObject({ dish: 'FEIPAN', juMethod: cast.juMethod });
  expect(JSON.parse(restored!.wangShuaiJson)).toEqual(chart!.applied.wangShuai);
});

test.each(['', '[]', 'null', '{"ju":1}', '{', null, undefined])('%j contains no rules', (json) => {
  expect(restoreQimenConfig(json, current)).toBeNull();
});
