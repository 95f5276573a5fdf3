/*
 * Drives `Hover` without React, on fake timers: each test sends moves or a leave, advances the
 * clock and looks at what reached `onCommit`. No `delay` is given, so a commit takes the default
 * 500 ms of rest.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Hover } from './useStudyHover';

const onCommit = vi.fn();
const onProbe = vi.fn();
/**
 * The context doubles as the target, and an empty name resolves to null, which stands for the gap
 * between targets.
 */
const opts = { resolve: (_: unknown, name: string) => name || null, keyOf: (name: string) => name };
let hover: Hover<string, string>;
const move = (clientX: number, name: string) =>
  hover.handleMove({ clientX, clientY: 5, target: null }, name);

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  hover = new Hover();
  hover.follow({ on: true, onCommit, onProbe, opts });
});
afterEach(() => vi.useRealTimers());

it('commits a target once, after a rest, with the last position on it', () => {
  move(1, '太阳');
  vi.advanceTimersByTime(400);
  // Moving within 太阳 updates the position but leaves the timer running, so the commit falls at 400
  // + 99 + 1 = 500 ms.
  move(2, '太阳');
  vi.advanceTimersByTime(99);
  expect(onCommit).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(onCommit.mock.calls).toEqual([[{ x: 2, y: 5, target: '太阳' }]]);
  move(3, '太阳');
  vi.advanceTimersByTime(2000);
  expect(onCommit).toHaveBeenCalledTimes(1);
});

it('starts the wait again on another target, but not between targets', () => {
  move(1, '太阳');
  vi.advanceTimersByTime(400);
  move(2, '天梁');
  vi.advanceTimersByTime(300);
  move(3, '');
  vi.advanceTimersByTime(200);
  expect(onCommit.mock.calls).toEqual([[{ x: 2, y: 5, target: '天梁' }]]);
});

it('commits null on leaving, and then the same target again', () => {
  move(1, '太阳');
  // Leaving must also drop the pending record, or the next move on 太阳 would match its key and
  // start no timer.
  hover.handleLeave();
  vi.advanceTimersByTime(1000);
  expect(onCommit.mock.calls).toEqual([[null]]);
  move(1, '太阳');
  vi.advanceTimersByTime(500);
  expect(onCommit).toHaveBeenCalledTimes(2);
});

it('is silent while study is off', () => {
  hover.follow({ on: false, onCommit, onProbe, opts });
  move(1, '太阳');
  hover.handleLeave();
  vi.advanceTimersByTime(1000);
  expect([onCommit, onProbe].map((fn) => fn.mock.calls.length)).toEqual([0, 0]);
});
