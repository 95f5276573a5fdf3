const ON_MAC = navigator.platform.startsWith('Mac');

const keys = (names: string) => names.split(' ');

/**
 * Shortcuts of the browser that reload, leave, close, print or zoom the page, or open one of the
 * browser's own pages. Control+0 stays allowed, because it resets a zoom that is left over from a
 * build before 1.0.0.
 */
const ALONE = keys('f1 f5 f7 f12 browserback browserforward browserrefresh browserhome');
const WITH_SHIFT = [...ALONE, 'escape'];
const WITH_CONTROL = keys(`r n t o u j d p s f5 [ ] + = - _ ${ON_MAC ? 'y ,' : 'h w f4'}`);
const WITH_CONTROL_SHIFT = keys('r n t o d b i j c p w q delete f5 + = - _');
const WITH_ALT = ON_MAC ? [] : ['arrowleft', 'arrowright', 'home'];

function isBrowserKey(event: KeyboardEvent): boolean {
  const key = event.key.toLowerCase();
  // On a Mac, Control edits text, and Command does what Control does elsewhere.
  if (ON_MAC ? event.metaKey : event.ctrlKey)
    return (event.shiftKey ? WITH_CONTROL_SHIFT : WITH_CONTROL).includes(key);
  if (event.altKey) return WITH_ALT.includes(key);
  return (event.shiftKey ? WITH_SHIFT : ALONE).includes(key);
}

/** Opens the browser's tools, or loads the page again. */
function isDebugKey({ key, ctrlKey, metaKey, shiftKey }: KeyboardEvent): boolean {
  if (key === 'F12') return true;
  return (ON_MAC ? metaKey : ctrlKey) && key.toLowerCase() === (shiftKey ? 'i' : 'r');
}

function isEditable(target: EventTarget | null): boolean {
  return target instanceof Element && target.closest('input, textarea, [contenteditable]') !== null;
}

/**
 * Fields into which the browser inserts dropped text. In other fields, such as dates, it would open
 * a dropped link.
 */
const TAKES_TEXT = ':read-write:not([type^=date], [type=time], [type=month], [type=week])';

function takesText(target: EventTarget | null): boolean {
  return target instanceof Element && target.matches(TAKES_TEXT);
}

/**
 * Keeps Control and the wheel from zooming the page, because pictures of boards are cut off on a
 * zoomed page. A wheel listener that can refuse the event slows down scrolling, so it exists only
 * while Control is held.
 */
function keepWheelFromEnlarging(): void {
  const refuse = (event: Event) => event.preventDefault();
  const release = () => removeEventListener('wheel', refuse, true);
  addEventListener(
    'keydown',
    ({ key }) => {
      if (key === 'Control') addEventListener('wheel', refuse, { capture: true, passive: false });
    },
    true,
  );
  addEventListener('keyup', ({ key }) => key === 'Control' && release(), true);
  addEventListener('blur', release);
}

/** Turns off what a browser does by itself but an application's window must not do. */
export function guardInput(mayDebug: boolean): void {
  const isRefused = (event: KeyboardEvent) =>
    isBrowserKey(event) && !(mayDebug && isDebugKey(event));
  addEventListener('keydown', (event) => isRefused(event) && event.preventDefault(), true);
  keepWheelFromEnlarging();
  // The side buttons of a mouse go back and forward in the history.
  addEventListener('mouseup', (event) => event.button > 2 && event.preventDefault(), true);
  addEventListener('contextmenu', (event) => {
    if (!isEditable(event.target)) event.preventDefault();
  });
  // The browser would leave the page to open a file or link that is dropped where nothing accepts
  // it.
  for (const type of ['dragover', 'drop'] as const)
    addEventListener(type, (event) => {
      if (event.defaultPrevented || !event.dataTransfer) return;
      // A text field inserts a dropped link as text.
      if (takesText(event.target) && !event.dataTransfer.types.includes('Files')) return;
      event.preventDefault();
      event.dataTransfer.dropEffect = 'none';
    });
}
