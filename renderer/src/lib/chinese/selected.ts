import { HAN } from '@vondrel/bridge/chinese';
import { writtenText } from './display';

const hanOf = (text: string): string => text.match(HAN)?.join('') ?? '';

/** The selected text in its original characters, even if the page shows it converted. */
export function selectedAsWritten(selection: Selection): string {
  const range = selection.getRangeAt(0);
  const { startContainer, startOffset, endContainer, endOffset } = range;
  const shown = selection.toString();
  const shownHan = hanOf(shown);
  let writtenHan = '';
  const nodes = document.createTreeWalker(range.commonAncestorContainer, NodeFilter.SHOW_TEXT);
  for (let node: Node | null = nodes.currentNode; node; node = nodes.nextNode()) {
    if (!(node instanceof Text) || !range.intersectsNode(node)) continue;
    const from = node === startContainer ? startOffset : 0;
    const to = node === endContainer ? endOffset : node.length;
    // Text that is hidden or can't be selected is in the range, but not in the selected text.
    if (!shownHan.startsWith(hanOf(node.data.slice(from, to)), writtenHan.length)) continue;
    writtenHan += hanOf(writtenText(node).slice(from, to));
  }
  let place = 0;
  return shown.replace(HAN, (char) => writtenHan[place++] ?? char);
}
