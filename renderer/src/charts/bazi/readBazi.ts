import { type EightChar, GenderEnum, type Lunar, Solar, type Yun } from '@vondrel/engine';
import { eightCharOf } from '../../birth/eightChar';
import type { PersonInput } from '../../birth/types';
import type { PlateSettings } from '../../settings/types';
import { type BaziColumn, pillarColsOf } from './columns';
import { daYunCells, type LuckCell, type LuckPicks } from './luck';

/** The eight characters of a person with all luck periods, and today's place among them. */
export interface BaziChart {
  ec: EightChar;
  yun: Yun;
  pillarCols: readonly BaziColumn[];
  gans: readonly string[];
  zhis: readonly string[];
  /** When luck starts. */
  startSolar: Solar;
  /** The ten luck periods as cells to pick from. */
  decades: readonly LuckCell[];
  current: LuckPicks;
  /** 虚岁 of today, which changes at 立春 as the flowing year does; a dash before the birth. */
  age: string;
}

/** Throws for a birth that the calendar does not know. */
export function readBazi(
  person: PersonInput,
  settings: PlateSettings,
  now = new Date(),
): BaziChart {
  const ec = eightCharOf(person, settings);
  const gender = person.gender === 'male' ? GenderEnum.MAIL : GenderEnum.FEMAIL;
  // The start of luck follows the same late-Zi rule as the day pillar.
  const yun = ec.getYun(gender, ec.getSect());
  const pillarCols = pillarColsOf(ec);
  const birth = ec.getLunar();
  const today = Solar.fromDate(new Date(now)).getLunar();
  const isBorn = !today.getSolar().isBefore(birth.getSolar());
  return {
    ec,
    yun,
    pillarCols,
    gans: pillarCols.map((column) => column.gan),
    zhis: pillarCols.map((column) => column.zhi),
    startSolar: yun.getStartSolar(),
    decades: daYunCells(ec, yun),
    current: currentLuck(yun, isBorn ? today : birth),
    age: isBorn ? `${ageOn(today, birth)}岁` : '—',
  };
}

/** The luck period, flowing year and flowing month that hold a date. */
function currentLuck(yun: Yun, date: Lunar): LuckPicks {
  const daYun = yun.computeCurDaYun(date);
  // Undefined for a birth between the lunar new year and a later 立春: its first 流年 has not begun
  // yet.
  const liuNian = daYun.getCurLiuNian(date);
  return {
    dyIdx: daYun.getIndex(),
    lnIdx: liuNian?.getIndex() ?? 0,
    lyIdx: liuNian?.getCurLiuYue(date).getIndex() ?? 0,
  };
}

/**
 * Keeps counting after the last luck period. `Math.max` is for births between the lunar new year
 * and a later 立春: on that day `yearByLiChun` is still the year before.
 */
const ageOn = (today: Lunar, birth: Lunar): number =>
  Math.max(today.yearByLiChun - birth.getYear(), 0) + 1;
