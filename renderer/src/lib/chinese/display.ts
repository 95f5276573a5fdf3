import { htmlToT, s2t, tranStr } from './convert';

const UNTOUCHED = 'script, style, textarea, input';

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
  const text = tranStr(node.data, toTraditional);
  if (node.data === text || node.parentElement?.matches(UNTOUCHED)) return;
  // An option without a value of its own is chosen by its text, which has to stay the page's.
  const option = node.parentElement;
  if (option instanceof HTMLOptionElement) option.setAttribute('value', option.value);
  written.set(node, { text: writtenText(node), shown: text });
  node.data = text;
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

/** A text that leaves the page, in the characters in which the page shows it. */
export const asShown = (text: string): string => (observer ? s2t(text) : text);

export const htmlAsShown = (html: string): string => (observer ? htmlToT(html) : html);
