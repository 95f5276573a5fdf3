/*
 * Runs events through the two pure reducers, without React or a real updater: `reduceUpdate` for
 * the update dialog and `reduceUpdateEvent` for the check in the about dialog.
 */
import type { UpdateEvent } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { reduceUpdateEvent } from './checkState';
import { installButtonText, installCountdownSeconds, NO_UPDATE, reduceUpdate } from './updateState';

/**
 * `manual: false` marks these events as not coming from the user's own check.
 */
const step = { manual: false, currentVersion: '1.9.0' };
const failed: UpdateEvent = { type: 'error', result: 'error', message: '连接中断', ...step };
const found: UpdateEvent = { type: 'available', result: 'available', version: '1.10.0', ...step };
const latest: UpdateEvent = { type: 'not-available', result: 'latest', ...step };

test('the update dialog opens by itself only if a download fails', () => {
  expect(reduceUpdate(NO_UPDATE, failed).isShown).toBe(false);
  const known = reduceUpdate(NO_UPDATE, found);
  expect(known.isShown).toBe(false);
  // Even with a known version, a failed check by the user stays out of this dialog, since the
  // about dialog reports it.
  expect(reduceUpdate(known, { ...failed, manual: true }).isShown).toBe(false);
  expect(reduceUpdate(known, failed)).toMatchObject({ isShown: true, phase: 'error' });
});

test('a late answer still ends the check; without a check, only a new version is shown', () => {
  expect(reduceUpdateEvent({ kind: 'checking' }, latest)).toMatchObject({ kind: 'latest' });
  // Undefined means that the caller keeps its present state.
  expect(reduceUpdateEvent({ kind: 'idle' }, latest)).toBeUndefined();
  expect(reduceUpdateEvent({ kind: 'idle' }, found)).toMatchObject({ kind: 'available' });
});

test('the install button counts down two seconds before it can be pressed', () => {
  let state = reduceUpdate(NO_UPDATE, { type: 'downloaded', version: '1.10.0' });
  const texts = new Set<string>();
  // Ticks 0 to 3 see 2000 down to 1250 ms and show 2, ticks 4 to 7 see 1000 down to 250 and show
  // 1, and tick 8 sees 0. The set drops repeats but keeps their order.
  for (let tick = 0; tick <= 8; tick++) {
    texts.add(installButtonText(installCountdownSeconds(state.readyInMs)));
    state = reduceUpdate(state, { type: 'tick' });
  }
  expect([...texts]).toEqual(['正在准备安装…（2）', '正在准备安装…（1）', '重启安装']);
});
