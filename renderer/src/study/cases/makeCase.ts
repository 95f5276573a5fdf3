import type { LiuYaoCaseRow, PersonRow, QimenCaseRow } from '@vondrel/bridge';
import { buildLiuYaoFacts, type LiuYaoChart } from '@vondrel/liuyao';
import {
  buildChartForSource,
  factsForChart,
  materializeQimenConfig,
  restoreQimenConfig,
  withFormerJu,
} from '@vondrel/qimen';
import { birthOfRow } from '../../birth/personInput';
import type { PersonInput } from '../../birth/types';
import { buildBaziCase } from '../../charts/bazi/baziCase';
import { marksOf } from '../../charts/qimen/sameBoard';
import { buildChart } from '../../charts/ziwei/arrange';
import { CHAR_TYPE_MAP } from '../../charts/ziwei/plateStyle';
import type { MiaoWangMap } from '../../charts/ziwei/types';
import { reportError } from '../../lib/reportError';
import type { PlateSettings, Settings } from '../../settings/types';
import type { StudySystem } from '../studySystem';
import type { CaseCtx } from './caseCtx';

/** The settings that charts depend on. The app state has these fields. */
export interface ChartRules {
  settings: PlateSettings;
  miaoWangMap: MiaoWangMap;
}

type CasePayload = Pick<CaseCtx, 'system' | 'chart' | 'baziFacts' | 'baziText'>;

/**
 * The fields of a case that depend on the system. All are set, so that they replace those of the
 * other system.
 */
export function buildCasePayload(
  person: PersonInput | undefined,
  system: StudySystem,
  { settings, miaoWangMap }: ChartRules,
): CasePayload {
  // The other systems are not about persons, so the Zi Wei chart is used for them.
  const none: CasePayload = {
    system: system === 'bazi' ? 'bazi' : 'ziwei',
    chart: null,
    baziFacts: undefined,
    baziText: undefined,
  };
  if (!person) return none;
  if (system === 'bazi') {
    const bazi = buildBaziCase(person, settings);
    return bazi ? { ...none, baziFacts: bazi.facts, baziText: bazi.pillarsText } : none;
  }
  try {
    return { ...none, chart: buildChart(person, CHAR_TYPE_MAP.sihua, settings, miaoWangMap) };
  } catch (error) {
    reportError('案例排盘失败', error);
    return none;
  }
}

/**
 * Makes a case of a person. Without a full birth date it has no chart, because a made-up date would
 * give a wrong one.
 */
export function caseOfPerson(row: PersonRow, system: StudySystem, rules: ChartRules): CaseCtx {
  const person = birthOfRow(row);
  return {
    uid: row.uid,
    name: row.name || '未命名',
    gender: row.gender === 0 ? 'female' : 'male',
    bornDate: row.bornDate ?? '',
    ...(person && { person }),
    ...buildCasePayload(person, system, rules),
  };
}

/** Throws if the stored hexagram cannot be read. */
export function caseOfLiuYao(row: LiuYaoCaseRow): CaseCtx {
  const liuyaoChart = JSON.parse(row.chartJson ?? '') as LiuYaoChart;
  return {
    ...questionCase(row, '六爻卦例'),
    system: 'liuyao',
    liuyaoText: buildLiuYaoFacts(liuyaoChart, { showNaYin: true }),
    liuyaoChart,
  };
}

/** Throws if the stored board cannot be read. The text is empty if the board has no content. */
export function caseOfQimen(row: QimenCaseRow, settings: Settings): CaseCtx {
  const { askTime, chartJson } = row;
  const saved: unknown = JSON.parse(chartJson ?? '');
  const config = restoreQimenConfig(saved, materializeQimenConfig(settings));
  const cast = askTime && config ? buildChartForSource({ askTime, config }) : null;
  // With 置闰法, today's calculation may give another bureau than the saved board has. The case then
  // has the new one, as when it is opened.
  const board = cast && config?.juMethod === 'ZHIRUN' ? withFormerJu(cast, chartJson) : saved;
  return {
    ...questionCase(row, '奇门案例'),
    system: 'qimen',
    qimenText: factsForChart(board, settings),
    ...(cast && { qimenMarks: marksOf(cast) }),
  };
}

const questionCase = (row: LiuYaoCaseRow | QimenCaseRow, name: string) => ({
  uid: row.uid,
  name: row.title || row.question || name,
  gender: 'male' as const,
  bornDate: row.askTime ?? '',
});
