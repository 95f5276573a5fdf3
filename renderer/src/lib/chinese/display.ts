import { shownInTraditional, withNames } from '@vondrel/bridge/chinese';

const UNTOUCHED = 'script, style, textarea, input';
/** Elements that show the name of a person have this attribute: 于谦 is not 於謙. */
const AS_TYPED = '[translate=no]';
/** Answers, questions and notes, where names stand among other words. */
const RUNNING_TEXT = '.selectable, [data-running-text]';
/** Attributes that a user reads or hears. */
const READ = ['title', 'placeholder', 'aria-label', 'alt'];
const WITH_READ = READ.map((name) => `[${name}]`).join();

/** A text on the page, or an attribute that is read. */
type Shown = Text | Attr;

/** The original text of each node that is shown in converted characters. */
const written = new WeakMap<Shown, { text: string; shown: string }>();
/** Options that got their original text as their value. */
const valued = new WeakSet<HTMLOptionElement>();

/** The original text of a node. It has the same length as the converted one. */
export function writtenText(node: Shown): string {
  const known = written.get(node);
  const text = node.nodeValue ?? '';
  return known?.shown === text ? known.text : text;
}

/**
 * The names of persons on the page. Single characters are too common to be told from other text.
 */
function namesOnPage(): string[] {
  const names = Array.from(document.querySelectorAll(AS_TYPED), (each) => each.textContent);
  return [...new Set(names)].filter((name) => name.length > 1);
}

/** The texts and the read attributes of `container` and everything in it. */
function* shownIn(container: Node): Generator<Shown> {
  const texts = document.createTreeWalker(container, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) yield texts.currentNode as Text;
  if (container instanceof Element) yield* attributesOf(container);
  if (container instanceof Element || container instanceof DocumentFragment)
    for (const element of container.querySelectorAll(WITH_READ)) yield* attributesOf(element);
}

function* attributesOf(element: Element): Generator<Attr> {
  for (const name of READ) {
    const attribute = element.getAttributeNode(name);
    if (attribute) yield attribute;
  }
}

function convertAll(container: Node, names = namesOnPage()): void {
  for (const node of shownIn(container)) convert(node, names);
}

function convert(node: Shown, names: readonly string[]): void {
  const text = writtenText(node);
  const isText = node instanceof Text;
  const element = isText ? node.parentElement : node.ownerElement;
  if (element?.closest(AS_TYPED) || (isText && element?.matches(UNTOUCHED))) return;
  const held = names.filter((name) => text.includes(name));
  // An attribute often joins a name to other words: 关闭于谦.
  const isLabel = held.length > 0 && isText && !element?.closest(RUNNING_TEXT);
  const shown = withNames(shownInTraditional(text), text, held, isLabel);
  if (node.nodeValue === shown) return;
  if (isText && element instanceof HTMLOptionElement) keepValue(element, text);
  written.set(node, { text, shown });
  node.nodeValue = shown;
}

/** An option without a `value` is selected by its text, so its original text becomes the value. */
function keepValue(option: HTMLOptionElement, text: string): void {
  if (option.hasAttribute('value') && !valued.has(option)) return;
  option.setAttribute('value', text);
  valued.add(option);
}

function restoreAll(): void {
  for (const node of shownIn(document.body)) {
    const text = writtenText(node);
    if (node.nodeValue !== text) node.nodeValue = text;
  }
  for (const option of document.querySelectorAll('option'))
    if (valued.delete(option)) option.removeAttribute('value');
}

let observer: MutationObserver | undefined;

/**
 * Shows the whole page in traditional characters, also what is added or changed later, or again as
 * it was written.
 */
export function applyGlobalComplex(isComplex: boolean): void {
  stopComplexObserver();
  if (!isComplex) return restoreAll();
  convertAll(document.body);
  observer = new MutationObserver((changes, self) => {
    const changed = new Set<Shown>();
    for (const { target, attributeName } of changes) {
      const attribute = attributeName && (target as Element).getAttributeNode(attributeName);
      if (attribute) changed.add(attribute);
      if (target instanceof Text) changed.add(target);
    }
    // The page has changed these texts, so the stored originals are out of date.
    for (const node of changed) written.delete(node);
    const names = namesOnPage();
    for (const node of changed) convert(node, names);
    for (const { addedNodes } of changes) {
      for (const node of addedNodes) {
        if (node instanceof Text) convert(node, names);
        else convertAll(node, names);
      }
    }
    // Drops the changes that were just made here.
    self.takeRecords();
  });
  observer.observe(document.body, {
    childList: true,
    characterData: true,
    attributeFilter: READ,
    subtree: true,
  });
}

export function stopComplexObserver(): void {
  observer?.disconnect();
  observer = undefined;
}

export const isShownTraditional = (): boolean => observer !== undefined;

/** A copy of an element with the original texts, which the page may show converted. */
export function copyAsWritten(element: Element): Element {
  const copy = element.cloneNode(true) as Element;
  const originals = [...shownIn(element)];
  [...shownIn(copy)].forEach((node, i) => (node.nodeValue = writtenText(originals[i]!)));
  return copy;
}

/**
 * A text for use outside the page or in a field, in the characters in which the page shows it.
 * `names` are the names of persons in it.
 */
export const asShown = (text: string, names?: readonly string[]): string =>
  observer ? shownInTraditional(text, names) : text;

export function htmlAsShown(html: string): string {
  if (!observer) return html;
  const template = document.createElement('template');
  template.innerHTML = `<div class="selectable">${html}</div>`;
  convertAll(template.content);
  return template.content.firstElementChild?.innerHTML ?? '';
}
