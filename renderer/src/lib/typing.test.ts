import { afterEach, beforeEach, expect, test, vi } from 'vitest';

class Fake {
  constructor(private tag: string) {}
  matches = (selector: string) => selector.includes(this.tag);
}
class FakeDialog extends Fake {}
const FIELD = new Fake('input');
const LINES = new Fake('textarea');
const BUTTON = new Fake('button');
const BESIDE = new FakeDialog('dialog');

/** Something the user does, or the moment in which the page wants to open its box. */
type Act = 'box' | 'nothing' | [name: string, target: Fake, key?: string, isCommand?: boolean];
const key = (name: string, target = FIELD): Act => ['keydown', target, name];
const LETTER = key('a');
const PRESS: Act = ['pointerdown', BUTTON];

beforeEach(() => {
  vi.resetModules();
  vi.useFakeTimers();
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal('document', { activeElement: FIELD });
  vi.stubGlobal('Element', Fake);
  vi.stubGlobal('HTMLDialogElement', FakeDialog);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Lets 300 ms pass after each act. */
async function play(acts: readonly Act[]) {
  const { afterTyping, ignoreEarlyPresses, watchTyping } = await import('./typing');
  let waited: number | undefined;
  let isTaken = false;
  watchTyping(() => waited !== undefined);
  for (const act of acts) {
    if (act === 'box') {
      const askedAt = performance.now();
      afterTyping(() => {
        waited = performance.now() - askedAt;
        ignoreEarlyPresses();
      });
    } else if (act !== 'nothing') {
      const [name, target, pressed, isCommand] = act;
      const event = new Event(name, { cancelable: true });
      const fields = { target, key: pressed, timeStamp: performance.now() };
      for (const [field, value] of Object.entries(fields))
        Object.defineProperty(event, field, { value });
      isTaken = window.dispatchEvent(event);
      if (isCommand) event.preventDefault();
    }
    vi.advanceTimersByTime(300);
  }
  vi.advanceTimersByTime(5000);
  return { waited, isTaken };
}

test.each<[when: string, acts: Act[], waited: number]>([
  ['at once', ['box'], 0],
  ['after a pause in a text', [LETTER, 'box'], 400],
  ['after the last letter', [LETTER, 'box', LETTER], 1000],
  ['after a correction', [LETTER, 'box', key('Backspace')], 1000],
  ['after a new line', [LETTER, 'box', key('Enter', LINES)], 1000],
  ['when Enter has sent the text', [LETTER, 'box', ['keydown', LINES, 'Enter', true]], 300],
  ['when Tab leaves the text', [LETTER, 'box', key('Tab')], 300],
  ['at once after Escape', [LETTER, key('Escape'), 'box'], 0],
  ['at once after Delete on a tab', [LETTER, key('Delete', BUTTON), 'box'], 0],
  ['only after the click that a press begins', [LETTER, 'box', PRESS, ['click', BUTTON]], 600],
  [
    'after an unfinished word',
    [['compositionupdate', FIELD], 'box', ['compositionend', FIELD]],
    1000,
  ],
])('a box opens %s', async (_, acts, waited) => {
  expect((await play(acts)).waited).toBeCloseTo(waited, -1);
});

const ENTER = key('Enter', BUTTON);
const CLICK: Act = ['click', BUTTON];
const CLICK_BESIDE: Act = ['click', BESIDE];

test.each<[what: string, acts: Act[], isTaken: boolean]>([
  ['Enter', ['box', ENTER], true],
  ['Enter right after a letter', ['box', key('a', BUTTON), ENTER], false],
  ['Enter right after it had to wait', [LETTER, 'box', 'nothing', ENTER], false],
  ['Enter later', [LETTER, 'box', 'nothing', 'nothing', 'nothing', ENTER], true],
  ['a click', ['box', CLICK], true],
  ['a click right after it had to wait', [LETTER, 'box', 'nothing', CLICK], false],
  ['a click beside it right after it has opened', ['box', CLICK_BESIDE], false],
  ['a click beside it later', ['box', 'nothing', 'nothing', CLICK_BESIDE], true],
])('whether a box takes %s for an answer', async (_, acts, isTaken) => {
  expect((await play(acts)).isTaken).toBe(isTaken);
});
