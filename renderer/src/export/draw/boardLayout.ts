import type { Box } from './shapes';

/** A part of a board that stays in one piece when the board gets a new layout. */
export interface Card extends Box {
  /** Boxes of its texts and cell corners. The keys stay the same when the layout changes. */
  marks: ReadonlyMap<string, Box>;
}

/** The positions of everything on a board, in pixels from the drawing's top left corner. */
export interface BoardLayout {
  width: number;
  height: number;
  cards: readonly Card[];
}

/** No card contains another one. */
const CARDS = [
  '.mp-board',
  '.bazi-body > *',
  '.qm-board-box > :not(.qm-board-row)',
  '.qm-board-row > *',
  '.ly-chart-body > *',
].join();
/** Elements that users frame as a whole. */
const CELLS = '[data-dizhi], button, td';

/** Measures the board in `host`; the drawing over it has the same size. */
export function layoutOf(host: HTMLElement): BoardLayout {
  const origin = host.getBoundingClientRect();
  // For a document, the whole board is shown smaller in a small window.
  const scale = host.offsetWidth / origin.width || 1;
  const range = document.createRange();
  const boxOf = ({ x, y, width, height }: DOMRect): Box => ({
    x: (x - origin.x) * scale,
    y: (y - origin.y) * scale,
    w: width * scale,
    h: height * scale,
  });

  function addMarks(element: Element, path: string, marks: Map<string, Box>): void {
    element.childNodes.forEach((node, i) => {
      const place = `${path}/${i}`;
      if (node instanceof Element) {
        // Pictures leave out some buttons, which then have no place.
        const isShown = node.getClientRects().length > 0;
        if (isShown && node.matches(CELLS))
          addCorners(boxOf(node.getBoundingClientRect()), place, marks);
        addMarks(node, place, marks);
      } else if (node instanceof Text) {
        range.selectNodeContents(node);
        // Only the first line of a wrapped text, because its height gives the size of the letters.
        const [line] = range.getClientRects();
        if (line && line.height > 0) marks.set(`${place} ${node.data}`, boxOf(line));
      }
    });
  }

  const cards = Array.from(host.querySelectorAll(CARDS), (card) => {
    const box = boxOf(card.getBoundingClientRect());
    const marks = new Map<string, Box>();
    addCorners(box, '', marks);
    addMarks(card, '', marks);
    return { ...box, marks };
  });
  return { width: host.offsetWidth, height: host.offsetHeight, cards };
}

function addCorners({ x, y, w, h }: Box, place: string, marks: Map<string, Box>): void {
  [x, x + w].forEach((left, column) =>
    [y, y + h].forEach((top, row) =>
      marks.set(`${place} ${column}${row}`, { x: left, y: top, w: 0, h: 0 }),
    ),
  );
}
