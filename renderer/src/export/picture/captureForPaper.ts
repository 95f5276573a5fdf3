import { lookOf, nextPaint } from './unobstructed';
import './paper.css';

/** Prints as sharp as text, and fills the page of an HTML document. */
const DENSITY = 3;
/** Boards measure their texts before they draw their lines, which takes a few frames. */
const MOST_FRAMES = 20;

/** 宫位详情 and the board above it are higher than a page, so each has a picture of its own. */
export type PaperPart = 'board' | 'detail';

/**
 * Takes a picture for a document. Paper always has the same width, so the board gets the layout for
 * it (`paper.css`), whatever size the window has. Its drawing moves with it. Meanwhile the board lies
 * over its own place on the page, which stays as it is. In a small window the board is smaller, and
 * is captured at a higher density. Resolves to undefined if the window changes.
 */
export async function captureForPaper(
  board: HTMLElement,
  part: PaperPart,
): Promise<string | undefined> {
  const sheet = board.closest<HTMLElement>('.chart-board, .qm-board-view, .ly-chart-area') ?? board;
  // A board that is only drawn for its picture has the layout already.
  const isDrawnOnly = 'paper' in sheet.dataset;
  const place = sheet.cloneNode(false) as HTMLElement;
  if (!isDrawnOnly) {
    sheet.before(place);
    sheet.dataset['paper'] = '';
    putOver(place, sheet, 1);
  }
  try {
    await settled(sheet);
    // The user may have left the page.
    if (!sheet.isConnected) return undefined;
    const { offsetWidth, offsetHeight } = sheet;
    const detail = sheet.querySelector('.qm-detail')?.getBoundingClientRect();
    const cut = detail ? detail.top - sheet.getBoundingClientRect().top - GAP : offsetHeight;
    const [top, bottom] = part === 'board' ? [0, cut] : [cut, offsetHeight];

    const most = Math.min(1, innerWidth / offsetWidth, innerHeight / offsetHeight);
    // The captured rectangle has whole pixels.
    const width = Math.floor(offsetWidth * most);
    const scale = width / offsetWidth;
    sheet.style.transform = `scale(${scale})`;
    if (!isDrawnOnly) putOver(place, sheet, scale);
    const before = lookOf(sheet);
    await nextPaint();
    const { x, y } = sheet.getBoundingClientRect();
    const answer = await desk.capture.capture({
      x,
      y: y + top * scale,
      width,
      height: (bottom - top) * scale,
      density: DENSITY / scale,
    });
    if (!answer.ok) throw new Error(answer.error);
    return lookOf(sheet) === before ? answer.dataUrl : undefined;
  } finally {
    sheet.style.transform = '';
    if (!isDrawnOnly) {
      delete sheet.dataset['paper'];
      sheet.style.inset = '';
      place.remove();
    }
  }
}

/** Lays the sheet over the middle of its place, but within the window. */
function putOver(place: Element, sheet: HTMLElement, scale: number): void {
  const { x, y, width, height } = place.getBoundingClientRect();
  const within = (middle: number, size: number, end: number) =>
    Math.max(0, Math.round(Math.min(middle - size / 2, end - size)));
  sheet.style.left = `${within(x + width / 2, sheet.offsetWidth * scale, innerWidth)}px`;
  sheet.style.top = `${within(y + height / 2, sheet.offsetHeight * scale, innerHeight)}px`;
}

/** Half of the space above 宫位详情. */
const GAP = 7;

async function settled(sheet: HTMLElement): Promise<void> {
  for (let frame = 0, last = ''; frame < MOST_FRAMES; frame++) {
    await nextPaint();
    const now = sheet.innerHTML;
    if (now === last) return;
    last = now;
  }
}
