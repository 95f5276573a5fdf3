import { t2s } from './convert';
import { shownInTraditional } from './shown';

const UNTOUCHED = 'script, style, textarea, input';
/** Whatever shows the name of a person bears this attribute: 于谦 is not 於謙. */
const AS_TYPED = '[translate=no]';

/** The original text of each node that is shown in converted characters. */
const written = new WeakMap<Text, { text: string; shown: string }>();

/** The original text of a node. It has the same length as the converted one. */
export function writtenText(node: Text): string {
  const known = written.get(node);
  return known?.shown === node.data ? known.text : node.data;
}

/** Converts what is shown below `container`; attributes and typed text keep their characters. */
function walkDOMAndConvert(container: Node, toTraditional: boolean): void {
  const texts = document.createTreeWalker(container, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) convert(texts.currentNode as Text, toTraditional);
}

function convert(node: Text, toTraditional: boolean): void {
  const text = writtenText(node);
  const shown = toTraditional ? shownInTraditional(text) : t2s(text);
  const parent = node.parentElement;
  if (node.data === shown || parent?.matches(UNTOUCHED) || parent?.closest(AS_TYPED)) return;
  // An option without a value of its own is chosen by its text, which has to stay the page's.
  if (parent instanceof HTMLOptionElement) parent.setAttribute('value', parent.value);
  written.set(node, { text, shown });
  node.data = shown;
}

let observer: MutationObserver | undefined;

/**
 * Shows the whole page in traditional or simplified characters, and in traditional ones also what
 * is added to it or changed in place later.
 */
export function applyGlobalComplex(isComplex: boolean): void {
  walkDOMAndConvert(document.body, isComplex);
  stopComplexObserver();
  if (!isComplex) return;
  observer = new MutationObserver((changes, self) => {
    // The page has changed these texts, so the stored originals are out of date.
    for (const { target } of changes) if (target instanceof Text) written.delete(target);
    for (const { target, addedNodes } of changes) {
      if (target instanceof Text) convert(target, true);
      for (const node of addedNodes) {
        if (node instanceof Text) convert(node, true);
        else walkDOMAndConvert(node, true);
      }
    }
    // The changes just made here are no news.
    self.takeRecords();
  });
  observer.observe(document.body, { childList: true, characterData: true, subtree: true });
}

export function stopComplexObserver(): void {
  observer?.disconnect();
  observer = undefined;
}

export const isShownTraditional = (): boolean => observer !== undefined;

/**
 * A text that leaves the page, in the characters in which the page shows it; `names` are those of the
 * persons in it.
 */
export const asShown = (text: string, names?: readonly string[]): string =>
  observer ? shownInTraditional(text, names) : text;

export function htmlAsShown(html: string): string {
  if (!observer) return html;
  const template = document.createElement('template');
  template.innerHTML = html;
  walkDOMAndConvert(template.content, true);
  return template.innerHTML;
}
