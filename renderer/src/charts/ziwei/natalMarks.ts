import { CharType } from '@vondrel/engine';
import { arrangementRules } from '../plateSettings';
import { buildChart } from './arrange';
import type { ChartData, StarHuaCode } from './types';

/**
 * The palaces of a natal chart with their stars and 四化, as one text. Charts with the same marks
 * are the same to the user, whatever the rules. Every style has some stars that others lack, so the
 * text is always made from one, with all the stars that the user may have hidden.
 */
export function natalMarks({ person, rules }: ChartData): string {
  return buildChart(person, CharType.SANHE, arrangementRules(rules))
    .palaces.map(({ dizhi, name, shen, mainStars, mingHua, zihuaOuter, zihuaInnerNamed }) => {
      const stars = mainStars.map((star, i) => [star.name, star.hua, mingHua[i]].join(' '));
      return [
        dizhi + name,
        shen && '身',
        ...stars.toSorted(),
        ...changesOf('离心', zihuaOuter),
        ...changesOf('向心', zihuaInnerNamed),
      ]
        .filter(Boolean)
        .join(' ');
    })
    .join('\n');
}

const changesOf = (kind: string, changes: readonly StarHuaCode[]): string[] =>
  changes.map(({ star, code }) => kind + star + code).toSorted();
