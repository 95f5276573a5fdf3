import type { DaYun } from '@vondrel/engine';
import type { PersonInput } from '../../birth/types';
import { reportError } from '../../lib/reportError';
import type { PlateSettings } from '../../settings/types';
import { personFateBits, type PersonFateBits, todayText } from '../personFacts';
import { wuxingOf } from '../wuxing';
import type { BaziColumn, LuckPillar } from './columns';
import { type LuckMonth, luckOf, picksOfMonth } from './luck';
import { readBazi } from './readBazi';

/*
 * The facts of an eight-character chart. `facts` is sent as JSON with a question: the names, order
 * and texts of its fields are fixed, and absent ones are left out.
 */

/** A pillar in the facts. */
export interface PillarFacts {
  /** 年柱 月柱 日柱 时柱 大运 流年 流月 */
  name: string;
  ganzhi: string;
  gan: string;
  zhi: string;
  tenGod: string;
  /** 本气 first. `hiddenTenGods` has the same order. */
  hiddenGans: readonly string[];
  hiddenTenGods: readonly string[];
  nayin: string;
  xunkong: string;
  /** 星运 */
  dishi: string;
  /** 自坐 */
  zizuo: string;
}

const WX_KEYS = ['金', '木', '水', '火', '土'] as const;

interface BaZiFacts {
  rizhu: string;
  yueling: string;
  pillars: PillarFacts[];
  wuxingCount: Record<(typeof WX_KEYS)[number], number>;
  /** Without the years before luck starts. */
  dayun: {
    ganzhi: string;
    startAge: number;
    endAge: number;
    startYear: number;
    endYear: number;
  }[];
  currentDayun: string;
  currentLiunian: string;
  qiyun: string;
}

interface BaziCaseFacts extends PersonFateBits {
  today: string;
  /** Keywords for the current luck: its pillars and their ten gods. */
  dayunFlags: string[];
  bazi: BaZiFacts;
}

export interface BaziCase {
  pillarsText: string;
  oneLiner: string;
  facts: BaziCaseFacts;
  /** The four pillars of the birth, then the present 大运, 流年 and 流月. */
  columns: readonly PillarFacts[];
}

export function pillarFactsOf(column: BaziColumn): PillarFacts {
  return {
    name: column.header,
    ganzhi: column.gan + column.zhi,
    gan: column.gan,
    zhi: column.zhi,
    tenGod: column.tenGod,
    hiddenGans: column.hidden,
    hiddenTenGods: column.zhiTenGods,
    nayin: column.naYin,
    xunkong: column.xunKong,
    dishi: column.xingYun,
    zizuo: column.ziZuo,
  };
}

/** Returns null, and logs the error, for a birth that the calendar does not know. */
export function buildBaziCase(
  person: PersonInput,
  settings: PlateSettings = {},
  now = new Date(),
): BaziCase | null {
  try {
    return caseOf(person, settings, now);
  } catch (error) {
    reportError('八字事实构建失败', error);
    return null;
  }
}

function caseOf(person: PersonInput, settings: PlateSettings, now: Date): BaziCase {
  const { ec, yun, pillarCols, current } = readBazi(person, settings, now);
  const pillars = pillarCols.map(pillarFactsOf);
  const luck = luckOf(ec, yun, current).columns.map(pillarFactsOf);
  const [dayun, liunian] = luck;
  const periods = yun.getDaYunList();
  const period = periods[current.dyIdx];
  const year = period?.getLiuNianList()[current.lnIdx];

  const pillarsText = pillars.map(({ ganzhi }) => ganzhi).join(' ');
  const rizhu = pillars[2]?.gan ?? '';
  const yueling = pillars[1]?.zhi ?? '';
  const wuxingCount = countWuxing(pillarsText);
  const counts = WX_KEYS.map((wx) => `${wx}${wuxingCount[wx]}`).join(' ');
  return {
    pillarsText,
    oneLiner:
      `八字：${pillarsText} · 日主${rizhu}${wuxingOf(rizhu)}` +
      ` · 月令${yueling}（${wuxingOf(yueling)}） · 五行 ${counts}`,
    facts: {
      ...personFateBits(person),
      today: todayText(now),
      dayunFlags: [
        '大运',
        '流年',
        `大运${dayun?.ganzhi}`,
        `流年${liunian?.ganzhi}`,
        ...new Set([dayun?.tenGod, liunian?.tenGod].filter((god): god is string => !!god)),
      ],
      bazi: {
        rizhu,
        yueling,
        pillars,
        wuxingCount,
        dayun: periods.slice(1).map((daYun) => ({ ganzhi: pairOf(daYun), ...spanOf(daYun) })),
        currentDayun: period ? `${pairOf(period)}（${spanText(period)}）` : '',
        currentLiunian: year
          ? `${liunian?.ganzhi}（${year.getYear()}年 · ${year.getAge()}岁）`
          : '',
        qiyun: yun.getYunStartDesc(),
      },
    },
    columns: [...pillars, ...luck],
  };
}

/**
 * The luck that the board shows, which is that of today unless the user has picked another one: 大运
 * 乙酉 38-47岁 · 2027-2036，流年 2032 壬子 … Empty if this birth has no such luck.
 */
export function pickedLuckText(
  person: PersonInput,
  settings: PlateSettings,
  picked?: LuckMonth,
): string {
  const { yun, current } = readBazi(person, settings);
  const picks = picked ? picksOfMonth(yun, picked) : current;
  if (!picks) return '';
  const daYun = yun.getDaYunList()[picks.dyIdx];
  const liuNian = daYun?.getLiuNianList()[picks.lnIdx];
  const liuYue = liuNian?.getLiuYueList()[picks.lyIdx];
  return [
    daYun && `${picks.dyIdx === 0 ? '小运' : '大运'} ${pairOf(daYun)} ${spanText(daYun)}`,
    liuNian && `流年 ${liuNian.getYear()} ${pairOf(liuNian)}`,
    liuYue && `流月 ${pairOf(liuYue)}（${liuYue.getJieName()}起）`,
  ]
    .filter(Boolean)
    .join('，');
}

function countWuxing(characters: string): BaZiFacts['wuxingCount'] {
  const count = { 金: 0, 木: 0, 水: 0, 火: 0, 土: 0 };
  for (const character of characters) {
    const wx = WX_KEYS.find((key) => key === wuxingOf(character));
    if (wx) count[wx] += 1;
  }
  return count;
}

const pairOf = (luck: LuckPillar): string => luck.getGan().name + luck.getDizhi().name;

const spanOf = (daYun: DaYun) => ({
  startAge: daYun.getStartAge(),
  endAge: daYun.getEndAge(),
  startYear: daYun.getStartYear(),
  endYear: daYun.getEndYear(),
});

function spanText(daYun: DaYun): string {
  const { startAge, endAge, startYear, endYear } = spanOf(daYun);
  return `${startAge}-${endAge}岁 · ${startYear}-${endYear}`;
}
