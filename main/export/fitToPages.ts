import { FIT_TABLES } from './fitTables';

/** An A4 page without the document's margins, in CSS pixels. */
const PAPER = { width: 703, height: 1032 };
/** Boards are laid out for this width. The smallest texts of smaller ones would be hard to read. */
const LEAST_SCALE = 0.9;
/** Their texts are larger. */
const LEAST_SCALE_OF_BAZI = 0.77;

/**
 * Runs in a document before it is printed, and decides where its pages break:
 * - Messages, notes and tables stay on one page with their headings and their question, unless that
 *   could leave half a page empty. A drawing never breaks; it is parted from its question instead.
 * - Boards get a little smaller if the whole text then fits on the first page. Those of 八字 may become
 *   smaller still if the code does, too. The first board always stands below the title.
 * - The code at the end may take the last lines of a long text to another page, but no part that
 *   can't break. It rather stands alone there.
 */
export const FIT_TO_PAGES = `{
  // Everything is measured with the styles for paper.
  for (const { media } of document.styleSheets[0].cssRules)
    if (media?.mediaText === 'print') media.mediaText = 'all';
  document.body.style.width = '${PAPER.width}px';
  ${FIT_TABLES}
  const boards = [...document.querySelectorAll('.chart > img')];
  const heights = boards.map((board) => board.getBoundingClientRect().height);
  const least = document.querySelector('.chart:not(.bazi)') ? ${LEAST_SCALE} : ${LEAST_SCALE_OF_BAZI};
  /** Makes the boards smaller until an element ends on the first page, if they stay readable. */
  const fitsFirstPage = (element, leastScale) => {
    const over = element.getBoundingClientRect().bottom - ${PAPER.height};
    const scale = 1 - Math.max(0, over) / heights.reduce((sum, height) => sum + height, 0);
    if (scale < leastScale) return false;
    boards.forEach((board, i) => {
      board.style.maxHeight = Math.floor(heights[i] * scale) + 'px';
    });
    return true;
  };
  // The code after the text may stand on another page.
  if (
    boards.length > 0 &&
    !fitsFirstPage(document.body, least) &&
    !fitsFirstPage(document.querySelector('.body'), ${LEAST_SCALE})
  ) {
    const { top, bottom } = boards[0].getBoundingClientRect();
    const below = boards[0].parentElement.getBoundingClientRect().bottom - bottom;
    boards[0].style.maxHeight = Math.floor(${PAPER.height} - top - below) + 'px';
  }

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

  const end = document.querySelector('.turn:last-child > .turn-body, .body:not(:has(.turn))');
  let last = end?.closest('.turn') ?? end;
  while (last && getComputedStyle(last).breakInside !== 'avoid') last = last.lastElementChild;
  if (last) document.querySelector('.doc-foot').style.breakBefore = 'auto';
  // The browser keeps the footer with the last lines only if both are in the same element.
  else end?.append(...document.querySelectorAll('.doc-foot, .doc-brand'));
  document.body.style.width = '';
}`;
