import { inPaperColours } from './paperColours';

/** What makes the look of a drawing outside this page. */
const SVG_PROPS = [
  'fill',
  'fill-opacity',
  'stroke',
  'stroke-width',
  'stroke-dasharray',
  'stroke-linecap',
  'stroke-linejoin',
  'stroke-opacity',
  'opacity',
  'paint-order',
  'font-size',
  'font-family',
  'font-weight',
  'text-anchor',
  'dominant-baseline',
];

const HTML_PROPS = [
  'color',
  'background-color',
  'border',
  'border-radius',
  'padding',
  'margin',
  'display',
  'flex-direction',
  'flex-wrap',
  'align-items',
  'justify-content',
  'gap',
  'text-align',
  'text-decoration-line',
  'line-height',
  'font-size',
  'font-weight',
  'white-space',
  'opacity',
];
/** Of an element without a content, such as the mark of a colour; text takes the room it needs. */
const EMPTY_PROPS = [...HTML_PROPS, 'width', 'height'];

/** What only serves somebody at the screen. */
const DROP_SELECTORS =
  '.chart-table-wrap, .chart-a11y-hint, .chart-tooltip, .chart-zones, .triad-hit';

/**
 * The charts of answers on the page, in their order, as HTML that stands by itself. One that is not
 * drawn holds its place with null. What was opened below a chart is no chart of the answer.
 */
export function collectChartHtml(...answers: (Element | null)[]): (string | null)[] {
  const blocks = answers.flatMap((answer) => [...(answer?.querySelectorAll('.chart-block') ?? [])]);
  return inPaperColours(() =>
    blocks.map((block) => {
      const card = block.querySelector('.chart-card');
      const drawing = card?.querySelector<SVGSVGElement>('.chart-drawing');
      return card && drawing ? serializeChartCard(card, drawing) : null;
    }),
  );
}

function serializeChartCard(card: Element, drawing: SVGSVGElement): string {
  const copy = card.cloneNode(true) as Element;
  const shown = [card, ...card.querySelectorAll('*')];
  // Documents have one text size, whatever the user has chosen for the screen.
  const scale = drawing.getBoundingClientRect().width / drawing.viewBox.baseVal.width || 1;
  [copy, ...copy.querySelectorAll('*')].forEach((element, i) =>
    element.setAttribute('style', styleOf(shown[i]!, scale)),
  );
  for (const element of copy.querySelectorAll(DROP_SELECTORS)) element.remove();
  for (const button of copy.querySelectorAll('button')) {
    const label = document.createElement('span');
    label.setAttribute('style', button.getAttribute('style') ?? '');
    label.append(...button.childNodes);
    button.replaceWith(label);
  }
  // As wide as on the screen, and narrower where the paper is.
  const { width } = drawing.viewBox.baseVal;
  const frame = `display:block;width:100%;max-width:${width}px;margin:0 auto;overflow:visible`;
  copy.querySelector('svg')?.setAttribute('style', frame);
  copy.setAttribute('style', `${copy.getAttribute('style')}margin:12px 0;break-inside:avoid`);
  // Its texts are in the characters of the page already.
  copy.setAttribute('translate', 'no');
  return copy.outerHTML;
}

function styleOf(element: Element, scale: number): string {
  const style = getComputedStyle(element);
  const write = (props: readonly string[]) =>
    props
      .map((prop) => [prop, style.getPropertyValue(prop)])
      .filter(([, value]) => value)
      .map((pair) => `${pair.join(':')};`)
      .join('');
  // A drawing has its own pixels.
  if (element instanceof SVGElement) return write(SVG_PROPS);
  return write(element.hasChildNodes() ? HTML_PROPS : EMPTY_PROPS).replace(
    /([\d.]+)px/g,
    (_, pixels: string) => `${Number((Number(pixels) / scale).toFixed(2))}px`,
  );
}
