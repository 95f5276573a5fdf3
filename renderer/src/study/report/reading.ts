import type {
  FortuneRequest,
  KeepAsReport,
  NoteRefPayload,
  PersonRow,
  StudyChatRow,
} from '@vondrel/bridge';
import { birthOfRow } from '../../birth/personInput';
import type { PersonInput } from '../../birth/types';
import { buildBaziCase } from '../../charts/bazi/baziCase';
import { buildChart } from '../../charts/ziwei/arrange';
import { buildChatFacts } from '../../charts/ziwei/chatFacts';
import { CHAR_TYPE_MAP } from '../../charts/ziwei/plateStyle';
import { reportError } from '../../lib/reportError';
import type { Settings } from '../../settings/types';
import { requestAnswer } from '../answer/requestAnswer';
import { type CaseCtx, momentText, studyCaseSystem } from '../cases/caseCtx';
import type { ChartRules } from '../cases/makeCase';
import { sentChartOf } from '../cases/sentChart';
import { caseOfReport, citedOfDesc, descOfCase } from '../cases/storedCase';
import { buildChatMeta, type CaseDesc, parseChatMeta } from '../cases/studyMeta';
import { codesText } from '../notes/noteRefs';
import { pickedTimeLine } from '../question/chartContext';
import { buildBaziContent, buildFortuneContent, buildSynastryContent } from './chartContent';
import type { ReportOrder, ReportRow } from './report';

/** `chart` is 解析 of one chart, `synastry` is 合盘 of two. */
export type ReadingMode = 'chart' | 'synastry';

export const HEPAN_SUBTYPES = [
  { code: 'LOVE', name: '感情' },
  { code: 'COOPERATION', name: '合作' },
  { code: 'FAMILY', name: '亲情' },
  { code: 'GENERAL', name: '综合' },
] as const;

export type HepanSubtype = (typeof HEPAN_SUBTYPES)[number]['code'];

/** The persons or the case of a report. */
export interface Reading {
  mode: ReadingMode;
  /** 甲方 is the first one. A stored case may have no chart. */
  parties: readonly CaseCtx[];
  /** Only for 合盘: 感情, 合作 … */
  kind?: string;
}

/** Names the persons of a report: 感情 · 张三 1984-02-04 08:30 × 李四 1990-05-06 10:00. */
export function aboutText({ kind, parties }: Reading): string {
  const names = parties.map((party) => `${party.name} ${momentText(party)}`.trim());
  return [...(kind ? [kind] : []), names.join(' × ')].join(' · ');
}

/** The births of a stored report. They tell apart reports that have the same title in a list. */
export const storedMoments = ({ caseJson }: Pick<StudyChatRow, 'caseJson'>): string =>
  parseChatMeta(caseJson)
    .cases.map((desc) => momentText(citedOfDesc(desc)))
    .join(' × ');

/** The scenes of all stored reports begin with this text. */
export const READING_SCENE = 'fortune';
const SCENE = { chart: 'fortune_chart', synastry: 'fortune_synastry' } as const;
/** The maximum number of questions, including the first one. */
const MOST_ROUNDS = 10;

export const sceneKind = (scene: string): ReadingMode =>
  scene === SCENE.synastry ? 'synastry' : 'chart';

/** Makes the case of 乙方. Null without a birth date. */
export function partnerOf(row: PersonRow, rules: ChartRules): CaseCtx | null {
  const { uid, name, bornDate } = row;
  const person = birthOfRow(row);
  if (!person || !bornDate) return null;
  const chart = partnerChart(person, rules);
  return (
    chart && {
      uid,
      name: name ?? '',
      gender: person.gender,
      bornDate,
      system: 'ziwei',
      person,
      chart,
    }
  );
}

/** The chart of 乙方 always has the style 三合. */
function partnerChart(person: PersonInput, { settings, miaoWangMap }: ChartRules) {
  try {
    return buildChart(person, CHAR_TYPE_MAP.sanhe, settings, miaoWangMap);
  } catch (error) {
    reportError('乙方排盘失败', error);
    return null;
  }
}

interface ReadingChoice {
  subtype: HepanSubtype;
  question: string;
  /** One case, or 甲方 and 乙方. */
  parties: readonly CaseCtx[];
  noteRefs: NoteRefPayload[];
}

/**
 * Builds the order for a report. Its texts are made now and are used for all follow-up questions.
 */
export function readingOrder(
  mode: ReadingMode,
  { subtype, question: typed, parties, noteRefs }: ReadingChoice,
  settings: Settings,
): ReportOrder<Reading> {
  const isPair = mode === 'synastry';
  const question = typed.trim();
  const told = parties.map((party) => tell(party, settings));
  const reported = parties.map((party) => ({ ...party, reported: sentChartOf(party).board }));
  const names = parties.map(({ name }) => name).join(' × ');
  const kind = HEPAN_SUBTYPES.find(({ code }) => code === subtype)?.name ?? subtype;
  const title = isPair ? `合盘·${kind}：${names}` : `解析：${names}`;
  const [one, other] = told;
  const [a, b] = parties;

  const content = [
    isPair ? buildSynastryContent(subtype, a?.chart, b?.chart) : one?.content,
    a && pickedTimeLine(a),
    isPair && noteRefs.length > 0 && codesText(['甲方', '乙方']),
  ];
  const head = {
    fortuneType: isPair ? 'HEPAN' : FORTUNE_TYPE[a ? studyCaseSystem(a) : 'ziwei'],
    content: content.filter(Boolean).join('\n\n'),
  };
  const charts = isPair
    ? {
        hepanSubtype: subtype,
        user1Content: one?.content,
        user2Content: other?.content,
        user1Facts: one?.facts,
        user2Facts: other?.facts,
      }
    : { chartFacts: one?.facts ?? null };
  const send = (request: FortuneRequest, keepIn: KeepAsReport) =>
    isPair ? desk.fortune.synastry(request, keepIn) : desk.fortune.chart(request, keepIn);
  return {
    about: { mode, parties: reported, ...(isPair && { kind }) },
    ask: (listener, keepIn, further) =>
      requestAnswer(
        desk.fortune,
        () =>
          send(
            further
              ? { ...head, ...further, followUp: true, ...charts }
              : { ...head, question, ...charts, ...(noteRefs.length > 0 && { noteRefs }) },
            keepIn,
          ),
        listener,
      ),
    asked: question || '请解析这张命盘',
    rounds: MOST_ROUNDS,
    scene: SCENE[mode],
    title,
    question: question || title,
    meta: buildChatMeta(reported.map(descOfParty), true),
  };
}

const FORTUNE_TYPE = { ziwei: 'ZIWEI', bazi: 'BAZI', liuyao: 'LIUYAO', qimen: 'QIMEN' };

/**
 * The data of a party that is sent to the service: a text, and structured facts if there are any.
 */
function tell(party: CaseCtx, settings: Settings): { content: string; facts: object | null } {
  const { qimenText, liuyaoText, person, chart } = party;
  const text = qimenText || liuyaoText;
  if (text) return { content: text, facts: null };
  if (studyCaseSystem(party) === 'bazi') {
    const bazi = person && buildBaziCase(person, settings);
    return bazi
      ? { content: buildBaziContent(person, bazi), facts: bazi.facts }
      : { content: '', facts: null };
  }
  return { content: buildFortuneContent(chart), facts: chart ? buildChatFacts(chart) : null };
}

/** Reports store `qimen: true` for a qimen board instead of its `system`. */
function descOfParty(party: CaseCtx): CaseDesc {
  const { system, snap, ...desc } = descOfCase(party);
  const kind = system === 'qimen' ? { qimen: true as const } : { system };
  const { reported: board } = party;
  return { ...desc, ...kind, ...(board && { board }), ...(snap && { snap }) };
}

/** The persons of a stored report, with the names and births that they had then. */
export async function restoreSessionCases(row: ReportRow, rules: ChartRules): Promise<Reading> {
  const mode = sceneKind(row.scene);
  const descs = parseChatMeta(row.caseJson).cases.slice(0, mode === 'synastry' ? 2 : 1);
  const parties = await Promise.all(
    descs.map(async (desc, place) => {
      const party = await caseOfReport(desc, rules);
      const { person } = party;
      return place === 1 && person ? { ...party, chart: partnerChart(person, rules) } : party;
    }),
  );
  const kind = HEPAN_SUBTYPES.find(({ name }) => row.title?.startsWith(`合盘·${name}：`))?.name;
  return { mode, parties, ...(kind && { kind }) };
}
