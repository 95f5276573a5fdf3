/** Letters that follow each other more quickly belong to one text. */
const PAUSE_MS = 700;

let typedAt = -Infinity;
/** The field with a word that the input method has not finished yet. */
let composedIn: EventTarget | null = null;
/** What waits for the end of the typing. */
let waiting: (() => void) | undefined;
let next: ReturnType<typeof setTimeout> | undefined;

/** A box that opens after a longer time was not called by the last key. */
const CALLED_MS = 100;
/** When a box has opened that had to wait. */
let openedLateAt = -Infinity;

/**
 * Calls `open` at once, unless the user is typing. Then it waits for a pause, or until the user does
 * something else.
 */
export function afterTyping(open: () => void): void {
  const askedAt = performance.now();
  waiting = () => {
    const now = performance.now();
    if (now - askedAt > CALLED_MS) openedLateAt = now;
    open();
  };
  look();
}

function look(): void {
  // A field that is removed with an unfinished word never reports its end.
  const isComposing = composedIn !== null && composedIn === document.activeElement;
  const rest = isComposing ? PAUSE_MS : restOfPause();
  if (rest > 0) return lookIn(rest);
  const open = waiting;
  waiting = undefined;
  open?.();
}

const restOfPause = () => typedAt + PAUSE_MS - performance.now();
const isUnread = () => Math.max(typedAt, openedLateAt) + PAUSE_MS > performance.now();

function lookIn(ms: number): void {
  clearTimeout(next);
  if (waiting) next = setTimeout(look, ms);
}

function type(): void {
  typedAt = performance.now();
}

/** What waits opens only after the page has done what the user wants. */
function endTyping(): void {
  typedAt = -Infinity;
  composedIn = null;
  lookIn(0);
}

/**
 * Follows what the user types. While a question is open, which `isAsked` tells, a Space or Enter right
 * after a letter, or right after a question that had to wait has opened, is no answer: the user goes on
 * with something else and has not read the question. Returns a function that ends it.
 */
export function watchTyping(isAsked: () => boolean): () => void {
  const end = new AbortController();
  const options = { capture: true, signal: end.signal };
  const hearKey = (event: KeyboardEvent) => {
    const { key, target } = event;
    const isInText = isField(target, TEXT_FIELD);
    const isPlain = !event.ctrlKey && !event.metaKey && !event.altKey;
    if ((key === ' ' || key === 'Enter') && !isInText && isAsked() && isUnread()) {
      event.preventDefault();
      event.stopImmediatePropagation();
    } else if (event.isComposing || key === 'Process') type();
    // Outside of a text, Space presses a button.
    else if (isPlain && key.length === 1 && (isInText || key !== ' ')) {
      // The page may have replaced the text with the unfinished word.
      composedIn = null;
      type();
    } else if (key === 'Escape') typedAt = -Infinity;
    else if (key === 'Tab' || (key === 'Enter' && !isField(target, LINES))) endTyping();
    // Delete on a tab, for example, asks at once.
    else if (!isInText && !isAsked()) endTyping();
    else
      setTimeout(() => {
        // The key was a command. In some text areas Enter sends the text, for example.
        if (event.defaultPrevented) endTyping();
        else if (isInText && isPlain && EDITING.test(key)) type();
      });
  };
  // On the window, because the drawing keeps its keys from the document.
  window.addEventListener('keydown', hearKey, options);
  window.addEventListener('compositionupdate', ({ target }) => (composedIn = target), options);
  window.addEventListener(
    'compositionend',
    () => {
      composedIn = null;
      type();
    },
    options,
  );
  window.addEventListener(
    'pointerdown',
    () => {
      typedAt = -Infinity;
      // Nothing that waits opens between a press and its click.
      lookIn(PAUSE_MS);
    },
    options,
  );
  window.addEventListener('click', endTyping, options);
  return () => end.abort();
}

/** New lines, corrections and steps of the cursor belong to a text like its letters. */
const EDITING = /^(Enter|Backspace|Delete|Arrow.*|Home|End)$/;
const LINES = 'textarea, [contenteditable]';
const TEXT_FIELD = `${LINES}, input:not([type=checkbox], [type=radio], [type=range])`;

const isField = (target: EventTarget | null, fields: string): boolean =>
  target instanceof Element && target.matches(fields);

/**
 * Ignores presses beside a dialog that has just opened, because they were meant for the page behind
 * it. If the dialog had to wait, that is also true for presses in it. Returns a function that ends it.
 */
export function ignoreEarlyPresses(): () => void {
  const end = new AbortController();
  const openedAt = performance.now();
  const isLate = openedAt - openedLateAt < CALLED_MS;
  const hear = (event: MouseEvent) => {
    const isMeant = !isLate && !(event.target instanceof HTMLDialogElement);
    if (isMeant || event.timeStamp - openedAt > PAUSE_MS) return;
    event.preventDefault();
    // The dialog hears a press beside it, so that it takes the next one for a new press.
    if (!(event.target instanceof HTMLDialogElement)) event.stopPropagation();
  };
  for (const name of ['mousedown', 'click'] as const)
    window.addEventListener(name, hear, { capture: true, signal: end.signal });
  return () => end.abort();
}
