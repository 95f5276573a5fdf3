/*
 * Paints lines onto a track of twelve places and compares it as a string, so that an overlap shows
 * as two letters in one place and a hole as a missing letter.
 */
import { expect, test } from 'vitest';
import type { ZihuaLine } from '../../types';
import { inTurns, turnsOf } from './turns';

const TRACK = { start: { x: 0, y: 0 }, end: { x: 120, y: 0 } };

/** The track as it is painted, a letter for each ten pixels: the first line is a, the next b … */
function painted(directions: string): string {
  const lines = Array.from(directions, (direction): ZihuaLine => {
    const [from, to] = direction === '>' ? ['午', '子'] : ['子', '午'];
    return { from: from!, to: to!, hua: 'lu', type: 'inner' };
  });
  const track = Array.from({ length: 12 }, () => '');
  turnsOf(lines).forEach((turn, i) => {
    const forwards = directions[i] === '>';
    const line = forwards ? TRACK : { start: TRACK.end, end: TRACK.start };
    const { start, end, piece, gap } = inTurns(line, turn, 10);
    // The 120 pixels make 12 pieces for two lines (2 × 6) as well as for three (3 × 4).
    expect(piece).toBeCloseTo(10);
    for (
      let x = start.x;
      forwards ? x < end.x : x > end.x;
      x += (forwards ? 1 : -1) * (piece + gap)
    )
      track[Math.round(forwards ? x / 10 : x / 10 - 1)]! += 'abcd'[i]!;
  });
  return track.join('');
}

// In the last case c runs the same way as b and gets turn 1 instead of 2: it starts at 110 and
// stops at 10, one piece before the tip.
test.each([
  ['><', 'babababababa'],
  ['<>', 'abababababab'],
  ['>>', 'babababababa'],
  ['<<', 'abababababab'],
  ['><<', 'bcabcabcabca'],
])('lines that run %s share their track, and each reaches its end', (directions, pieces) => {
  expect(painted(directions)).toBe(pieces);
});
