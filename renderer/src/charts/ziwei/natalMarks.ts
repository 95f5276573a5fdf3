import { CharType } from '@vondrel/engine';
import { buildChart } from './arrange';
import type { ChartData } from './types';

/**
 * The palaces of a natal chart with their stars and 四化, as one text. Charts with the same marks
 * are the same to the user, whatever the rules. Every style has some stars that others lack, so the
 * text is always made from one.
 */
export function natalMarks({ person, rules }: ChartData): string {
  return buildChart(person, CharType.SANHE, rules)
    .palaces.map(({ dizhi, name, shen, mainStars }) => {
      const stars = mainStars.map((star) => star.name + (star.hua ?? '')).toSorted();
      return [dizhi + name, shen && '身', ...stars].filter(Boolean).join(' ');
    })
    .join('\n');
}
