import {
  CharConfig,
  type EightChar,
  GenderEnum,
  type Lunar,
  present,
  Solar,
  type Yun,
} from '@vondrel/engine';
import { clockInput } from '../../birth/birthInput';
import { ensureEngineInit } from '../engineConfig';
import type { PersonInput } from '../../birth/types';
import type { Settings } from '../../settings/types';
import { type BaziColumn, pillarColsOf } from './columns';
import { daYunCells, type LuckCell, type LuckPicks } from './luck';

/** The eight characters of a person with the luck cycle, and where in it today lies. */
export interface BaziChart {
  ec: EightChar;
  yun: Yun;
  pillarCols: readonly BaziColumn[];
  gans: readonly string[];
  zhis: readonly string[];
  /** The start of luck as a date. */
  startDate: string;
  /** The ten luck periods as they are picked from. */
  decades: readonly LuckCell[];
  current: LuckPicks;
}

/** Throws for a birth that the calendar does not know. */
export function readBazi(person: PersonInput, settings: Settings, now = new Date()): BaziChart {
  ensureEngineInit(settings);
  // The late-Zi rule of the day pillar is also that of the start of luck.
  const { sect } = CharConfig.getInstance().eightCharConfig;
  // By the clock: eight characters are not corrected to true solar time.
  const birth = present(clockInput(person).lunar);
  const ec = birth.getEightChar(sect);
  const yun = ec.getYun(person.gender === 'male' ? GenderEnum.MAIL : GenderEnum.FEMAIL, sect);
  const pillarCols = pillarColsOf(ec);
  const today = Solar.fromDate(new Date(now));
  return {
    ec,
    yun,
    pillarCols,
    gans: pillarCols.map((column) => column.gan),
    zhis: pillarCols.map((column) => column.zhi),
    startDate: yun.getStartSolar().toYmd(),
    decades: daYunCells(ec, yun),
    current: currentLuck(yun, person.year > today.getYear() ? birth : today.getLunar()),
  };
}

/** The luck period, flowing year and flowing month that hold a date. */
function currentLuck(yun: Yun, date: Lunar): LuckPicks {
  const daYun = yun.computeCurDaYun(date);
  const liuNian = daYun.getCurLiuNian(date) ?? daYun.getLiuNianList()[0];
  return {
    dyIdx: daYun.getIndex(),
    lnIdx: liuNian?.getIndex() ?? 0,
    // A leap month counts as the month of its number.
    lyIdx: Math.abs(date.getMonth()) - 1,
  };
}
