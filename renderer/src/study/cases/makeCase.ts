import type { LiuYaoCaseRow, PersonRow, QimenCaseRow } from '@vondrel/bridge';
import { buildLiuYaoFacts, type LiuYaoChart } from '@vondrel/liuyao';
import {
  buildChartForSource,
  factsForChart,
  materializeQimenConfig,
  withFormerJu,
} from '@vondrel/qimen';
import { restoreQimenConfig } from '../../archive/cases/restoreQimenConfig';
import { birthOfRow } from '../../birth/personInput';
import type { PersonInput } from '../../birth/types';
import { buildBaziCase } from '../../charts/bazi/baziCase';
import { buildChart } from '../../charts/ziwei/arrange';
import { CHAR_TYPE_MAP } from '../../charts/ziwei/plateStyle';
import type { MiaoWangMap } from '../../charts/ziwei/types';
import { reportError } from '../../lib/reportError';
import type { PlateSettings, Settings } from '../../settings/types';
import type { StudySystem } from '../studySystem';
import type { CaseCtx } from './caseCtx';

/** What charts are arranged by; the app state is one. */
export interface ChartRules {
  settings: PlateSettings;
  miaoWangMap: MiaoWangMap;
}

type CasePayload = Pick<CaseCtx, 'system' | 'chart' | 'baziFacts' | 'baziText'>;

/** A person's chart in one of the two systems, in place of the one before. */
export function buildCasePayload(
  person: PersonInput | undefined,
  system: StudySystem,
  { settings, miaoWangMap }: ChartRules,
): CasePayload {
  // Any other system is cast for a question: a person is studied by the Zi Wei chart there too.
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

/** Without a birth date there is no chart: any other date would speak of somebody else. */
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

/** Throws when the stored hexagram cannot be read. */
export function caseOfLiuYao(row: LiuYaoCaseRow): CaseCtx {
  const liuyaoChart = JSON.parse(row.chartJson ?? '') as LiuYaoChart;
  return {
    ...questionCase(row, '六爻卦例'),
    system: 'liuyao',
    liuyaoText: buildLiuYaoFacts(liuyaoChart, { showNaYin: true }),
    liuyaoChart,
  };
}

/** Throws when the stored board cannot be read; its text is empty when it says nothing. */
export function caseOfQimen(row: QimenCaseRow, settings: Settings): CaseCtx {
  return {
    ...questionCase(row, '奇门案例'),
    system: 'qimen',
    qimenText: factsForChart(boardOfCase(row, settings), settings),
  };
}

/** As it was saved. One of 置闰法 may have another bureau today, and is read as it opens. */
function boardOfCase({ askTime, chartJson }: QimenCaseRow, settings: Settings): unknown {
  const saved: unknown = JSON.parse(chartJson ?? '');
  const config = restoreQimenConfig(saved, materializeQimenConfig(settings));
  if (!askTime || config?.juMethod !== 'ZHIRUN') return saved;
  const chart = buildChartForSource({ askTime, config });
  return chart ? withFormerJu(chart, chartJson) : saved;
}

const questionCase = (row: LiuYaoCaseRow | QimenCaseRow, name: string) => ({
  uid: row.uid,
  name: row.title || row.question || name,
  gender: 'male' as const,
  bornDate: row.askTime ?? '',
});
