import { drawPicture, loadImage } from './canvas';
import { captureForPaper, type PaperPart } from './captureForPaper';
import { lookOf, nextPaint, unobstructed } from './unobstructed';

export const NOT_READY = '盘面区域未就绪，请稍后重试';
const FAILED = '截图失败，请重试';
/** A smaller element doesn't show a board. */
const LEAST_SIDE = 8;
const MOST_TRIES = 5;

/**
 * Returns a picture of a board as a PNG data address, without elements that float over it. A
 * scrolling board is taken in pieces, which are joined without the empty margins. Its scroll
 * position is restored. If the board changes meanwhile, for example because the window gets another
 * size or the user scrolls, the picture is taken again. For documents, where boards have a layout of
 * their own, `part` says what is captured.
 */
export async function captureElement(element: HTMLElement, part?: PaperPart): Promise<string> {
  for (let tries = 0; tries < MOST_TRIES; tries++) {
    const { width, height } = element.getBoundingClientRect();
    if (width < LEAST_SIDE || height < LEAST_SIDE) throw new Error(NOT_READY);
    const isScrolled = getComputedStyle(element).overflowY === 'auto';
    const taken = await unobstructed('board', async () => {
      if (part) return captureForPaper(element, part);
      const before = lookOf(element);
      const picture = await (isScrolled
        ? captureScrolled(element)
        : captureRect(element.getBoundingClientRect()));
      return lookOf(element) === before ? picture : undefined;
    });
    if (taken) return typeof taken === 'string' ? taken : stitchVertical(taken);
  }
  throw new Error(FAILED);
}

/** Captures a part of the window as it is displayed. */
async function captureRect({ x, y, width, height }: DOMRect): Promise<string> {
  const answer = await desk.capture.capture({ x, y, width, height });
  if (!answer.ok) throw new Error(answer.error || FAILED);
  return answer.dataUrl;
}

interface ScrolledPicture {
  /** Each piece shows the whole view, scrolled down by `offset`. */
  pieces: { dataUrl: string; offset: number }[];
  /** The width of the view in CSS pixels, which gives the scale of the pictures. */
  width: number;
  /** The visible part of the content, relative to the view when it is not scrolled. */
  content: DOMRect;
}

/**
 * Neighbouring pieces overlap by these pixels, because colours may be blurred at the edge of a
 * picture.
 */
const OVERLAP = 4;

/** Resolves to undefined if the user scrolls meanwhile. */
async function captureScrolled(scroller: Element): Promise<ScrolledPicture | undefined> {
  const before = scroller.scrollTop;
  const outer = scroller.getBoundingClientRect();
  const view = DOMRect.fromRect({
    x: Math.round(outer.left + scroller.clientLeft),
    y: Math.round(outer.top + scroller.clientTop),
    width: scroller.clientWidth,
    height: scroller.clientHeight,
  });
  const content = contentOf(scroller, view);
  const pieces: ScrolledPicture['pieces'] = [];
  try {
    for (let wanted = content.top; ;) {
      scroller.scrollTop = wanted;
      // At the end of the content, the element scrolls less than `wanted`.
      const offset = scroller.scrollTop;
      await nextPaint();
      pieces.push({ dataUrl: await captureRect(view), offset });
      // The page may show another board by now.
      if (!scroller.isConnected) throw new Error(NOT_READY);
      if (scroller.scrollTop !== offset) return undefined;
      const seen = offset + view.height;
      if (seen >= Math.min(content.bottom, scroller.scrollHeight) - 1 || offset < wanted - 1) break;
      wanted = seen - OVERLAP;
    }
  } finally {
    scroller.scrollTop = before;
  }
  return { pieces, width: view.width, content };
}

const MARGIN = 12;

const isSeen = (element: Element) => getComputedStyle(element).opacity !== '0';

/**
 * The visible parts of an element: its children, or their children if one is alone or has hidden
 * ones beside it.
 */
function seenParts({ children }: Element): Element[] {
  const seen = [...children].filter(isSeen);
  return seen.flatMap((part) => {
    const isAlone = seen.length === 1 && part.childElementCount > 0;
    return isAlone || ![...part.children].every(isSeen) ? seenParts(part) : part;
  });
}

/** The box around all parts of the content, with a margin that may reach beyond the content. */
function contentOf(scroller: Element, view: DOMRect): DOMRect {
  const parts = seenParts(scroller).map((part) => part.getBoundingClientRect());
  const drawn = scroller.parentElement?.querySelector('.drawing-extent');
  if (drawn) parts.push(within(drawn.getBoundingClientRect(), scroller, view));
  const rects = parts.filter(({ width, height }) => width >= LEAST_SIDE && height >= LEAST_SIDE);
  if (rects.length === 0) throw new Error(NOT_READY);
  const origin = { x: view.x, y: view.y - scroller.scrollTop };
  const left = Math.min(...rects.map((rect) => rect.left)) - origin.x - MARGIN;
  const top = Math.min(...rects.map((rect) => rect.top)) - origin.y - MARGIN;
  const right = Math.max(...rects.map((rect) => rect.right)) - origin.x + MARGIN;
  const bottom = Math.max(...rects.map((rect) => rect.bottom)) - origin.y + MARGIN;
  return DOMRect.fromRect({ x: left, y: top, width: right - left, height: bottom - top });
}

/** The part of a drawing that can be scrolled into view. It may reach beyond the board. */
function within(drawn: DOMRect, scroller: Element, view: DOMRect): DOMRect {
  const start = view.top - scroller.scrollTop;
  const [left, top] = [Math.max(drawn.left, view.left), Math.max(drawn.top, start)];
  const right = Math.min(drawn.right, view.right);
  const bottom = Math.min(drawn.bottom, start + scroller.scrollHeight);
  return new DOMRect(left, top, Math.max(0, right - left), Math.max(0, bottom - top));
}

async function stitchVertical({ pieces, width, content }: ScrolledPicture): Promise<string> {
  const images = await Promise.all(pieces.map(({ dataUrl }) => loadImage(dataUrl)));
  // The pictures are in device pixels.
  const scale = images[0]!.naturalWidth / width;
  const [x, y] = [Math.round(content.x * scale), Math.round(content.y * scale)];
  const size = [content.width, content.height].map((side) => Math.round(side * scale));
  return drawPicture(size[0]!, size[1]!, (pen) => {
    // Fills the background with the colour of the page, also in margins outside the view.
    pen.drawImage(images[0]!, 0, 0, 1, 1, 0, 0, size[0]!, size[1]!);
    images.forEach((image, i) => {
      const skipped = i === 0 ? 0 : Math.round((OVERLAP * scale) / 2);
      const top = Math.round(pieces[i]!.offset * scale) + skipped - y;
      const { naturalWidth, naturalHeight } = image;
      const height = naturalHeight - skipped;
      pen.drawImage(
        image,
        ...([0, skipped, naturalWidth, height] as const),
        ...([-x, top, naturalWidth, height] as const),
      );
    });
  });
}
