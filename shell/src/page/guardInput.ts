const ON_MAC = navigator.platform.startsWith('Mac');

const keys = (names: string) => names.split(' ');

/**
 * The browser's own keys that reload, leave, close, print or enlarge the page, or open one of the
 * browser's pages. Control with 0 stays: it takes back what an earlier version let enlarge.
 */
const ALONE = keys('f1 f5 f7 f12 browserback browserforward browserrefresh browserhome');
const WITH_SHIFT = [...ALONE, 'escape'];
const WITH_CONTROL = keys(`r n t o u j d p s f5 [ ] + = - _ ${ON_MAC ? 'y ,' : 'h w f4'}`);
const WITH_CONTROL_SHIFT = keys('r n t o d b i j c p w q delete f5 + = - _');
const WITH_ALT = ON_MAC ? [] : ['arrowleft', 'arrowright', 'home'];

function isBrowserKey(event: KeyboardEvent): boolean {
  const key = event.key.toLowerCase();
  // On a Mac, Control edits text and Command is what Control is elsewhere.
  if (ON_MAC ? event.metaKey : event.ctrlKey)
    return (event.shiftKey ? WITH_CONTROL_SHIFT : WITH_CONTROL).includes(key);
  if (event.altKey) return WITH_ALT.includes(key);
  return (event.shiftKey ? WITH_SHIFT : ALONE).includes(key);
}

function isEditable(target: EventTarget | null): boolean {
  return target instanceof Element && target.closest('input, textarea, [contenteditable]') !== null;
}

/** Where the browser puts in a text that is dropped; in other fields, too, it opens a link. */
const TAKES_TEXT = ':read-write:not([type^=date], [type=time], [type=month], [type=week])';

function takesText(target: EventTarget | null): boolean {
  return target instanceof Element && target.matches(TAKES_TEXT);
}

/**
 * An enlarged page gives pictures of boards that are cut off. Where a listener can refuse the wheel,
 * scrolling waits for the page, so there is one only while Control is held.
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

/** Takes away what a browser does by itself and an application's window must not. */
export function guardInput(): void {
  addEventListener('keydown', (event) => isBrowserKey(event) && event.preventDefault(), true);
  keepWheelFromEnlarging();
  // The buttons at the side of a mouse walk through the history.
  addEventListener('mouseup', (event) => event.button > 2 && event.preventDefault(), true);
  addEventListener('contextmenu', (event) => {
    if (!isEditable(event.target)) event.preventDefault();
  });
  // A file or link dropped beside the places that take one would replace the page.
  for (const type of ['dragover', 'drop'] as const)
    addEventListener(type, (event) => {
      if (event.defaultPrevented || !event.dataTransfer) return;
      // A text field takes the link's text.
      if (takesText(event.target) && !event.dataTransfer.types.includes('Files')) return;
      event.preventDefault();
      event.dataTransfer.dropEffect = 'none';
    });
}
