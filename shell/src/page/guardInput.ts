const ON_MAC = navigator.platform.startsWith('Mac');

/** The browser's own keys that reload the page, leave it, or open one of the browser's pages. */
const ALONE = ['f1', 'f5', 'f7', 'browserback', 'browserforward', 'browserrefresh', 'browserhome'];
const WITH_CONTROL = ['r', 'n', 't', 'o', 'u', 'j', 'h', 'd', 'p', 's', 'f5', '[', ']'];
const WITH_CONTROL_SHIFT = ['r', 'n', 't', 'o', 'd', 'b', 'delete', 'f5'];
const WITH_ALT = ON_MAC ? [] : ['arrowleft', 'arrowright', 'home'];

function isBrowserKey(event: KeyboardEvent): boolean {
  const key = event.key.toLowerCase();
  // On a Mac, Control edits text and Command is what Control is elsewhere.
  if (ON_MAC ? event.metaKey : event.ctrlKey)
    return (event.shiftKey ? WITH_CONTROL_SHIFT : WITH_CONTROL).includes(key);
  return (event.altKey ? WITH_ALT : ALONE).includes(key);
}

function isEditable(target: EventTarget | null): boolean {
  return target instanceof Element && target.closest('input, textarea, [contenteditable]') !== null;
}

/** Where the browser puts in a text that is dropped; in other fields, too, it opens a link. */
const TAKES_TEXT = ':read-write:not([type^=date], [type=time], [type=month], [type=week])';

function takesText(target: EventTarget | null): boolean {
  return target instanceof Element && target.matches(TAKES_TEXT);
}

/** Takes away what a browser does by itself and an application's window must not. */
export function guardInput(): void {
  addEventListener('keydown', (event) => isBrowserKey(event) && event.preventDefault(), true);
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
