/** An A4 page without the document's margins, in CSS pixels. */
const PAPER = { width: 703, height: 1032 };

/**
 * Runs in a document before it is printed.
 *
 * The style keeps messages, notes, tables and the like on one page. What doesn't fit below the text
 * before it then begins on a new page, together with the headings and the question that belong to
 * it, and the rest of the previous page stays empty. So a part may break if that could leave half a
 * page empty. A drawing can't break; it is parted from its question instead.
 *
 * The first board is made small enough to stand below the title.
 */
export const FIT_TO_PAGES = `{
  document.body.style.cssText = 'width: ${PAPER.width}px; padding: 0';
  const board = document.querySelector('.doc-head + .chart > img');
  if (board) {
    const { top, bottom } = board.getBoundingClientRect();
    const below = board.parentElement.getBoundingClientRect().bottom - bottom;
    board.style.maxHeight = Math.floor(${PAPER.height} - top - below) + 'px';
  }

  // The browser keeps the footer with the text before it only if both are in the same element.
  const end = document.querySelector('.turn:last-child > .turn-body, .body:not(:has(.turn))');
  end?.append(...document.querySelectorAll('.doc-foot, .doc-brand'));

  /** The question and the first of all elements that move to a new page together with a part. */
  const leadOf = (part) => {
    let first = part;
    let question;
    while (first.parentElement !== document.body) {
      const before = first.previousElementSibling;
      if (before && getComputedStyle(before).breakAfter !== 'avoid') break;
      first = before ?? first.parentElement;
      if (first.matches('.turn-user')) question = first;
    }
    return { first, question };
  };
  for (const part of document.querySelectorAll('.body *')) {
    if (getComputedStyle(part).breakInside !== 'avoid') continue;
    const { first, question } = leadOf(part);
    const height = part.getBoundingClientRect().bottom - first.getBoundingClientRect().top;
    if (height <= ${PAPER.height / 2}) continue;
    if (!part.matches('.chart-card')) part.style.breakInside = 'auto';
    else if (question) question.style.breakAfter = 'auto';
  }
  document.body.style.cssText = '';
}`;
