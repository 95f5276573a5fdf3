import { PICTURE_DENSITY } from '@vondrel/bridge';
import { FIT_TABLES } from './fitTables';

/** An A4 page without the document's margins, in CSS pixels. */
const PAPER = { width: 703, height: 1032 };
/** How small a board may get, compared to its size on the paper or on the screen, to be readable. */
const LEAST_SCALE = { paper: 0.85, screen: 0.7 };

/**
 * Runs in a document before it is printed.
 *
 * The style keeps messages, notes, tables and the like on one page. What doesn't fit below the text
 * before it then begins on a new page, together with the headings and the question that belong to
 * it, and the rest of the previous page stays empty. So a part may break if that could leave half a
 * page empty. A drawing can't break; it is parted from its question instead.
 *
 * Boards are made a little smaller if the whole document then fits on one page, or all boards on the
 * first one. The first board always stands below the title.
 */
export const FIT_TO_PAGES = `{
  // Everything is measured with the styles for paper.
  for (const { media } of document.styleSheets[0].cssRules) if (media) media.mediaText = 'all';
  document.body.style.width = '${PAPER.width}px';
  ${FIT_TABLES}
  // The browser keeps the footer with the text before it only if both are in the same element.
  const end = document.querySelector('.turn:last-child > .turn-body, .body:not(:has(.turn))');
  end?.append(...document.querySelectorAll('.doc-foot, .doc-brand'));

  const boards = [...document.querySelectorAll('.chart > img')];
  /** Makes the boards smaller until an element ends on the first page, if they stay readable. */
  const fitsFirstPage = (element) => {
    const over = element.getBoundingClientRect().bottom - ${PAPER.height};
    if (over <= 0) return true;
    const heights = boards.map((board) => board.getBoundingClientRect().height);
    const scale = 1 - over / heights.reduce((sum, height) => sum + height, 0);
    const isReadable = boards.every(({ naturalHeight }, i) => {
      const onScreen = naturalHeight / ${PICTURE_DENSITY};
      const least = Math.min(heights[i] * ${LEAST_SCALE.paper}, onScreen * ${LEAST_SCALE.screen});
      return heights[i] * scale >= least;
    });
    if (!isReadable) return false;
    boards.forEach((board, i) => {
      board.style.maxHeight = Math.floor(heights[i] * scale) + 'px';
    });
    return true;
  };
  if (
    boards.length > 0 &&
    !fitsFirstPage(document.body) &&
    !fitsFirstPage(boards.at(-1).parentElement)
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
  document.body.style.width = '';
}`;
