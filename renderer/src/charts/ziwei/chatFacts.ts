import { currentLunarYear, personFateBits, type PersonFateBits, todayText } from '../personFacts';
import { HUA_TEXT } from './board/hua';
import { mainStarsOf, starNames, withGong } from './palaceStars';
import { PAN_TYPE_TEXT, panKindOfCharType } from './plateStyle';
import type { ChartData, Hua } from './types';

interface StarPlace {
  star: string;
  palace: string;
}

interface SihuaPlace extends StarPlace {
  /** 禄 权 科 忌 */
  sihua: string;
}

/**
 * A whole Zi Wei chart as it is sent with a question. It goes out as JSON: names, order and texts
 * of the fields are fixed, and absent ones are left out.
 */
export interface ChartFacts extends PersonFateBits {
  stars: StarPlace[];
  /** By the birth year. */
  sihua: SihuaPlace[];
  wuxingju?: string;
  mingzhu?: string;
  shenzhu?: string;
  /** By the stem of 命宫. */
  mingSihua: SihuaPlace[];
  daxian: { age: string; palace: string; ganzhi: string; years: number[] }[];
  palaces: { palace: string; ganzhi: string; ming: boolean; shen: boolean; laiyin: boolean }[];
  /** Today's date and the current decade, so that the AI need not work them out from ages. */
  today: string;
  currentDaxian?: string;
}

export function buildChatFacts(chart: ChartData, now = new Date()): ChartFacts {
  const { center, palaces } = chart;
  const currentDaxian = currentDaxianText(chart, now);
  return {
    stars: palaces.flatMap((palace) => {
      const names = new Set([...palace.mainStars.map(({ name }) => name), ...palace.subStars]);
      return [...names].map((star) => ({ star, palace: palace.name }));
    }),
    sihua: sihuaOf(chart, 'shengNianHua'),
    ...birthOf(chart),
    ...(center.wuxingju && { wuxingju: center.wuxingju }),
    ...(center.mingzhu && { mingzhu: center.mingzhu }),
    ...(center.shenzhu && { shenzhu: center.shenzhu }),
    mingSihua: sihuaOf(chart, 'mingHua'),
    daxian: chart.daxian.map(({ age, name, ganzhi, years }) => ({
      age,
      palace: name,
      ganzhi,
      years,
    })),
    palaces: palaces
      .filter(({ name }) => name)
      .map(({ name, ganzhi, ming, shen, laiYin }) => ({
        palace: name,
        ganzhi,
        ming,
        shen,
        laiyin: laiYin,
      })),
    today: todayText(now),
    ...(currentDaxian && { currentDaxian }),
  };
}

/** Adds true solar time if the chart uses it, because its hour may differ from the clock's. */
function birthOf({ person, center }: ChartData): PersonFateBits {
  const bits = personFateBits(person);
  const sunTime = center.localTimeDate.slice(0, 16);
  if (!bits.fate || !sunTime) return bits;
  return { ...bits, fate: `${bits.fate} 按真太阳时排盘（公历 ${sunTime}）` };
}

function sihuaOf({ palaces }: ChartData, list: 'shengNianHua' | 'mingHua'): SihuaPlace[] {
  return palaces.flatMap((palace) =>
    palace.mainStars.flatMap((star, i) => {
      const hua: Hua | null | undefined = palace[list][i];
      return hua ? { sihua: HUA_TEXT[hua], star: star.name, palace: palace.name } : [];
    }),
  );
}

/** Such as 26-35岁（丁酉 · 夫妻 · 2026-2035）; undefined when no decade holds the present year. */
export function currentDaxianText(chart: ChartData, now = new Date()): string | undefined {
  const year = currentLunarYear(now);
  const marked = chart.palaces.find(({ currentDaXian }) => currentDaXian);
  const decades = chart.daxian.toSorted(
    (a, b) => Number(b.dizhi === marked?.dizhi) - Number(a.dizhi === marked?.dizhi),
  );
  const current = decades.find(({ years }) => years.includes(year));
  if (!current) return undefined;
  const { age, ganzhi, name, years } = current;
  return `${age}岁（${ganzhi} · ${name} · ${years[0]}-${years.at(-1)}）`;
}

/** Such as 张三；四化；紫微在命宫；命宫（丙寅）主 紫微、天府；迁移（壬申）主 七杀 */
export function chartOneLiner(chart: ChartData | null | undefined): string {
  if (!chart) return '';
  const ziwei = chart.palaces.find(({ mainStars }) => mainStars.some((s) => s.name === '紫微'));
  return [
    chart.center.name,
    PAN_TYPE_TEXT[panKindOfCharType(chart.panType)],
    ziwei && `紫微在${withGong(ziwei.name)}`,
    ...chart.palaces
      .filter(({ ming, shen }) => ming || shen)
      .map((palace) => `${palace.name}（${palace.ganzhi}）主 ${starNames(mainStarsOf(palace))}`),
  ]
    .filter(Boolean)
    .join('；');
}
