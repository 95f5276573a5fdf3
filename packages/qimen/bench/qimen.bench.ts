/*
 * Measures the median time to build a board and read the relations of all its palaces, separately
 * for each dish.
 */
import { test } from 'vitest';
import { figure, medianMs } from '../../../scripts/bench/figure';
import { buildQimenChart, defaultWangShuaiConfig, palaceRelationsOf } from '../src';

/**
 * Made once, outside the measured function, so its cost is not part of the figure.
 */
const wangShuai = defaultWangShuaiConfig();

/** A different moment for each run, within thirty years. */
const momentOf = (run: number): Date =>
  new Date(2000 + (run % 30), run % 12, 1 + (run % 28), run % 24);

test.each(['ZHUANPAN', 'FEIPAN'])('%s', (dish) => {
  const board = medianMs(
    3000,
    (run) => {
      const chart = buildQimenChart({ askTime: momentOf(run), dish, wangShuai });
      return chart.palaces.map(({ gong }) => palaceRelationsOf(chart, gong));
    },
    500,
  );
  figure(`qimen board with relations and verdicts, ${dish}`, board, 'ms', 1);
});
