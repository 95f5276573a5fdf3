/*
 * Measures the time to arrange Zi Wei charts and their layers, and the heap that remains after
 * many of them. All tests work on one shared chart object, so each starts from the state the last
 * one left. Console output is off except while a figure is reported.
 */
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { test } from 'vitest';
import { figure, medianMs } from '../../../scripts/bench/figure';
import {
  ArrangeChartFactory,
  CharConfig,
  CharType,
  createDefaultUserConfig,
  InputInfo,
  ObjectUtil,
  type OrEmpty,
  type Palace,
  PalaceLayerEnum,
} from '../src';

const chart = ArrangeChartFactory.getInstance();

// The engine logs each chart to the console. A spy would keep the calls and spoil the memory
// figure.
const print = console.log;
const silence = (): void => {
  console.log = () => {};
};
silence();
CharConfig.getInstance().initCharConfig(createDefaultUserConfig());

/** Arranges another person in each run, each born in another year. */
function arrange(run: number): void {
  const input = new InputInfo();
  // Days end at 28, so each date exists in its month. Run 54 gives 1984-7-27 at 6:30; the whole
  // combination repeats only after 2520 runs.
  input.setSolarDate(1930 + (run % 90), 1 + (run % 12), 1 + (run % 28), run % 24, 30);
  chart.initPalace(PalaceLayerEnum.BEN_MING);
  chart.arrangeChart(CharType.SANHE, input);
}

function report(name: string, value: number, unit: string, limit: number): void {
  console.log = print;
  figure(name, value, unit, limit);
  silence();
}

const found = (palace: OrEmpty<Palace>): Palace => {
  if (ObjectUtil.isNull(palace)) throw new Error('no such palace');
  return palace;
};

test('arranging', () => {
  report('Zi Wei chart with its decade', medianMs(3000, arrange, 500), 'ms', 0.5);
});

test('laying a layer', () => {
  arrange(54);
  const [, second] = chart.getPalaceSortMap().values();
  const { dizhi, startYear } = found(second ?? {});
  // Measured in this order on the same chart, so the palace lookups of a later layer see what the
  // earlier ones laid.
  const layers = {
    decade: () => chart.arrangeDaxian(dizhi),
    year: () => chart.arrangeLiunian(found(chart.findPalaceByYear(startYear)), startYear, true),
    month: (run: number) => {
      const month = 1 + (run % 12);
      chart.arrangeLiuyue(found(chart.findPalaceByMonth(month)), month);
    },
    day: (run: number) => {
      const day = 1 + (run % 29);
      chart.arrangeLiuri(found(chart.findPalaceByDay(day)), startYear, 12, day);
    },
    hour: (run: number) =>
      chart.arrangeLiushi(found(chart.findPalaceByHour(1 + (run % 12))), startYear, 12, 5),
  };
  for (const [name, lay] of Object.entries(layers)) {
    report(`Zi Wei ${name} layer`, medianMs(3000, lay, 500), 'ms', 0.1);
  }
});

test('memory', () => {
  // Set after the start, the flag reaches only contexts created later, so gc is fetched from a new
  // one.
  setFlagsFromString('--expose-gc');
  const collect = runInNewContext('gc') as () => void;
  const heap = (): number => {
    collect();
    return process.memoryUsage().heapUsed / 2 ** 20;
  };
  // Warms up first, so that what is set up once and kept doesn't count as growth.
  for (let run = 0; run < 1000; run++) arrange(run);
  const before = heap();
  for (let run = 0; run < 10_000; run++) arrange(run);
  // Spread over 10,000 charts, 1 MiB is about 105 bytes each, so even a small object kept per
  // chart would show.
  report('heap growth over 10,000 Zi Wei charts', heap() - before, 'MiB', 1);
});
