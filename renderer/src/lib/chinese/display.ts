import { t2s } from './convert';
import { shownInTraditional, withNames } from './shown';

const UNTOUCHED = 'script, style, textarea, input';
/** Elements that show the name of a person have this attribute: 于谦 is not 於謙. */
const AS_TYPED = '[translate=no]';
/** Answers, questions and notes, where names stand among other words. */
const RUNNING_TEXT = '.selectable, [data-running-text]';
/** The original text of each node that is shown in converted characters. */
const written = new WeakMap<Text, { text: string; shown: string }>();

/** The original text of a node. It has the same length as the converted one. */
export function writtenText(node: Text): string {
  const known = written.get(node);
  return known?.shown === node.data ? known.text : node.data;
}

/**
 * The names of persons on the page. Single characters are too common to be told from other text.
 */
function namesOnPage(): string[] {
  const names = Array.from(document.querySelectorAll(AS_TYPED), (each) => each.textContent);
  return [...new Set(names)].filter((name) => name.length > 1);
}

/** Converts the text below `container`, but no attributes and no text that the user typed. */
function walkDOMAndConvert(container: Node, toTraditional: boolean, names = namesOnPage()): void {
  const texts = document.createTreeWalker(container, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) convert(texts.currentNode as Text, toTraditional, names);
}

function convert(node: Text, toTraditional: boolean, names: readonly string[]): void {
  const text = writtenText(node);
  const parent = node.parentElement;
  const converted = toTraditional ? shownInTraditional(text) : t2s(text);
  const held = names.filter((name) => text.includes(name));
  const isLabel = held.length > 0 && !parent?.closest(RUNNING_TEXT);
  const shown = withNames(converted, text, held, isLabel);
  if (node.data === shown || parent?.matches(UNTOUCHED) || parent?.closest(AS_TYPED)) return;
  // An option without a `value` is selected by its text, so its original text becomes the value.
  if (parent instanceof HTMLOptionElement) parent.setAttribute('value', parent.value);
  written.set(node, { text, shown });
  node.data = shown;
}

let observer: MutationObserver | undefined;

/**
 * Shows the whole page in traditional or simplified characters. In traditional mode, text that is
 * added or changed later is converted too.
 */
export function applyGlobalComplex(isComplex: boolean): void {
  walkDOMAndConvert(document.body, isComplex);
  stopComplexObserver();
  if (!isComplex) return;
  observer = new MutationObserver((changes, self) => {
    // The page has changed these texts, so the stored originals are out of date.
    for (const { target } of changes) if (target instanceof Text) written.delete(target);
    const names = namesOnPage();
    for (const { target, addedNodes } of changes) {
      if (target instanceof Text) convert(target, true, names);
      for (const node of addedNodes) {
        if (node instanceof Text) convert(node, true, names);
        else walkDOMAndConvert(node, true, names);
      }
    }
    // Drops the changes that were just made here.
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
 * A text for use outside the page, in the characters in which the page shows it. `names` are the
 * names of persons in it.
 */
export const asShown = (text: string, names?: readonly string[]): string =>
  observer ? shownInTraditional(text, names) : text;

export function htmlAsShown(html: string): string {
  if (!observer) return html;
  const template = document.createElement('template');
  template.innerHTML = `<div class="selectable">${html}</div>`;
  walkDOMAndConvert(template.content, true);
  return template.content.firstElementChild?.innerHTML ?? '';
}
