import type { ChartPalace, ChartStar } from './types';

/** 主星: the fourteen main stars. A palace without them is a 空宫, even if it has other stars. */
export const mainStarsOf = (palace: ChartPalace): ChartStar[] =>
  palace.mainStars.filter(({ level }) => level === 1);

/** 辅星: the names of all other stars. */
export function otherStarNamesOf(palace: ChartPalace): string[] {
  const others = palace.mainStars.filter(({ level }) => level > 1).map(({ name }) => name);
  return [...new Set([...others, ...palace.subStars])];
}

export const starNames = (stars: readonly ChartStar[]): string =>
  stars.map(({ name }) => name).join('、') || '空';

/** Adds 宫 to a palace's name, except for 命宫, which has it. */
export const withGong = (palaceName: string): string =>
  palaceName.endsWith('宫') ? palaceName : `${palaceName}宫`;
