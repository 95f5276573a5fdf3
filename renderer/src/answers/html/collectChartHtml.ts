import { copyAsWritten } from '../../lib/chinese/display';
import { withChartsOnPaper } from '../charts/onPaper';
import { CARD_FONT_PX } from '../charts/useMeasure';
import { inPaperColours } from './paperColours';

/** The styles that a drawing needs outside the page. */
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
/**
 * For elements without content, such as the colour marks of a legend. Others get the size of their
 * text.
 */
const EMPTY_PROPS = [...HTML_PROPS, 'width', 'height'];

/** Elements that are only useful on screen. */
const DROP_SELECTORS =
  '.chart-table-wrap, .chart-a11y-hint, .chart-tooltip, .chart-zones, .triad-hit';

/**
 * Returns the charts of answers on the page, in order, as HTML with inline styles. A chart that has
 * no drawing is null, so that the positions stay right. Below each drawing are the values and
 * sentences that the page shows under the pointer. What the user has opened there is left out.
 */
export function collectChartHtml(...answers: (Element | null)[]): (string | null)[] {
  const blocks = answers.flatMap((answer) => [...(answer?.querySelectorAll('.chart-block') ?? [])]);
  const serialize = (block: Element) => {
    const card = block.querySelector('.chart-card');
    const drawing = card?.querySelector<SVGSVGElement>('.chart-drawing');
    return card && drawing ? serializeChartCard(card, drawing) : null;
  };
  return inPaperColours(() => withChartsOnPaper(() => blocks.map(serialize)));
}

function serializeChartCard(card: Element, drawing: SVGSVGElement): string {
  const copy = copyAsWritten(card);
  const shown = [card, ...card.querySelectorAll('*')];
  // Documents have the normal text size, whatever size the user has chosen.
  const scale = Number.parseFloat(getComputedStyle(card).fontSize) / CARD_FONT_PX;
  [copy, ...copy.querySelectorAll('*')].forEach((element, i) => {
    if (!element.closest('.chart-details'))
      element.setAttribute('style', styleOf(shown[i]!, scale));
  });
  for (const element of copy.querySelectorAll(DROP_SELECTORS)) element.remove();
  for (const button of copy.querySelectorAll('button')) {
    const label = document.createElement('span');
    label.setAttribute('style', button.getAttribute('style') ?? '');
    label.append(...button.childNodes);
    button.replaceWith(label);
  }
  const { width } = drawing.viewBox.baseVal;
  const frame = `display:block;width:100%;max-width:${width}px;margin:0 auto;overflow:visible`;
  copy.querySelector('svg')?.setAttribute('style', frame);
  copy.setAttribute('style', `${copy.getAttribute('style')}margin:12px 0;break-inside:avoid`);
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
  // A drawing scales as a whole, so its values stay.
  if (element instanceof SVGElement) return write(SVG_PROPS);
  return write(element.hasChildNodes() ? HTML_PROPS : EMPTY_PROPS).replace(
    /([\d.]+)px/g,
    (_, pixels: string) => `${Number((Number(pixels) / scale).toFixed(2))}px`,
  );
}
