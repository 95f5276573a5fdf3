import { s2t, tranStr } from './convert';

const UNTOUCHED = 'script, style, textarea, input';

/** Converts what is shown below `container`; attributes and typed text keep their characters. */
function walkDOMAndConvert(container: Node, toTraditional: boolean): void {
  const texts = document.createTreeWalker(container, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const node = texts.currentNode as Text;
    if (node.parentElement?.matches(UNTOUCHED) || !node.data.trim()) continue;
    show(node, tranStr(node.data, toTraditional));
  }
}

function show(node: Text, text: string): void {
  if (node.data === text) return;
  // An option without a value of its own is chosen by its text, which has to stay the page's.
  const option = node.parentElement;
  if (option instanceof HTMLOptionElement) option.setAttribute('value', option.value);
  node.data = text;
}

let observer: MutationObserver | undefined;

/** Shows the whole page in traditional or simplified characters, and what is added to it later. */
export function applyGlobalComplex(isComplex: boolean): void {
  walkDOMAndConvert(document.body, isComplex);
  stopComplexObserver();
  if (!isComplex) return;
  observer = new MutationObserver((changes) => {
    for (const node of changes.flatMap((change) => [...change.addedNodes])) {
      if (node instanceof Element) walkDOMAndConvert(node, true);
      else if (node instanceof Text) show(node, s2t(node.data));
    }
  });
  observer.observe(document.body, { childList: true, subtree: true });
}

export function stopComplexObserver(): void {
  observer?.disconnect();
  observer = undefined;
}
