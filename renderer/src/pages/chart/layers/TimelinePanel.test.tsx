import { CharType } from '@vondrel/engine';
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { type ChartData, DEFAULT_LAYER, type LayerState } from '../../../charts/ziwei/types';
import { TimelinePanel } from './TimelinePanel';

const chartOf = (panType: CharType) =>
  ({
    panType,
    daxian: [{ age: '6-15', name: '命宫', ganzhi: '丙寅', dizhi: '寅', years: [1989, 1990] }],
    tongXianYears: [1984, 1985],
  }) as ChartData;

const day: LayerState = {
  layer: 'liuri',
  daxianIdx: -1,
  liunianYear: 1984,
  liuyue: 1,
  liuri: 2,
  liushi: null,
};

/** Each section as its title, the number of its entries and the marked one. */
function sectionsOf(chart: ChartData | null, layer: LayerState): string[] {
  const html = renderToStaticMarkup(
    <TimelinePanel chart={chart} layer={layer} onLayerChange={() => {}} onFold={() => {}} />,
  );
  return html
    .split('<section')
    .slice(1)
    .map((section) => {
      const title = /<h3>(..)/.exec(section)?.[1];
      const marked = /aria-pressed="true">(.*?)<\/button>/.exec(section)?.[1] ?? '';
      return `${title} ${section.split('<button').length - 1} ${marked.replace(/<.*?>/g, '')}`;
    });
}

test.each<[string, ChartData | null, LayerState, string[]]>([
  ['no chart', null, DEFAULT_LAYER, ['大限 1 ']],
  ['the natal layer', chartOf(CharType.SANHE), DEFAULT_LAYER, ['大限 2 ']],
  [
    'a day of 童限 in 三合',
    chartOf(CharType.SANHE),
    day,
    [
      '大限 2 起限前(童限)',
      '流年 2 1984 甲子',
      '流月 12 正月 丙寅',
      '流日 30 初二 丁卯',
      '流时 12 ',
    ],
  ],
  [
    'the same in 四化, which stops at the month',
    chartOf(CharType.SIHUA),
    day,
    ['大限 2 起限前(童限)', '流年 2 1984 甲子', '流月 12 正月 丙寅'],
  ],
])('%s', (_, chart, layer, expected) => {
  expect(sectionsOf(chart, layer)).toEqual(expected);
});
