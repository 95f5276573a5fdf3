import type { ChatMessage, NoteRefPayload, StudyChatRow } from '@vondrel/bridge';
import { todayText } from '../../../charts/personFacts';
import { buildChatFacts } from '../../../charts/ziwei/chatFacts';
import { requestAnswer } from '../../../study/answer/requestAnswer';
import type { CaseCtx } from '../../../study/cases/caseCtx';
import type { ChartRules } from '../../../study/cases/makeCase';
import { sentChartOf } from '../../../study/cases/sentChart';
import { caseOfReport, descOfCase } from '../../../study/cases/storedCase';
import { parseChatMeta } from '../../../study/cases/studyMeta';
import { codesText } from '../../../study/notes/noteRefs';
import type { ReportOrder } from '../../../study/report/report';

export const PATTERN_SCENE = 'pan_pattern';

/** Whose charts a summary compares. */
export interface Pattern {
  names: readonly string[];
  /**
   * The charts as they were then. Those of a summary from before 1.0.0 are the present ones, and have no
   * `reported`.
   */
  parties: readonly CaseCtx[];
  /** The chart shown before the exported text; undefined if a stored summary has none. */
  first: CaseCtx | undefined;
  /** How many notes were sent along; 0 for a stored summary, for which it is unknown. */
  notes: number;
}

/** The request for a summary of these charts. Their facts are calculated now. */
export function patternOrder(
  cases: readonly CaseCtx[],
  question: string,
  noteRefs: readonly NoteRefPayload[],
): ReportOrder<Pattern> {
  const names = cases.map(({ name }) => name);
  const places = cases.map((_case, i) => `第${i + 1}张盘`);
  const reported = cases.map((each) => ({ ...each, reported: sentChartOf(each).board }));
  const count = cases.length;
  const messages = buildPanPatternMessages(count, question);
  const facts = cases.flatMap(({ chart, name }) =>
    chart ? [{ ...buildChatFacts(chart), caseName: name }] : [],
  );
  const about = `${names.join('、')}的紫微斗数命盘（共 ${count} 张，做跨盘规律与共性总结）`;
  const context = {
    systemType: 'ziwei',
    chartFactsList: facts,
    chartFacts: facts[0],
    fateCode: `${names.join('、')}（${count} 张命盘）`,
    personalContext: about + (noteRefs.length > 0 ? `\n${codesText(places)}` : ''),
    ...(noteRefs.length > 0 && { noteRefs: [...noteRefs] }),
  };
  const asked = messages.map(({ content }) => content).join('\n');
  return {
    about: { names, parties: reported, first: reported[0], notes: countNotes(noteRefs) },
    ask: (listener, keepIn) =>
      requestAnswer(
        desk.ai,
        () => desk.ai.chat({ scene: PATTERN_SCENE, messages, context }, keepIn),
        listener,
      ),
    asked,
    rounds: 1,
    scene: PATTERN_SCENE,
    title: buildPanPatternTitle(names),
    question: asked,
    meta: JSON.stringify({
      cases: reported.map((each) => ({ ...descOfCase(each), board: each.reported })),
    }),
  };
}

export const countNotes = (payloads: readonly NoteRefPayload[]): number =>
  payloads.reduce((sum, { notes }) => sum + notes.length, 0);

function buildPanPatternMessages(count: number, question: string): ChatMessage[] {
  const focus = question.trim();
  const content =
    `我选了 ${count} 张命盘（见上文【命盘结构化事实】，已逐张标注案例名）。请横向总结这些盘的` +
    '**规律与共性**：共同规律、共性清单、差异对照、存疑与建议；不要逐盘重复解读。' +
    (focus && `\n\n另外我想特别关注：${focus}`);
  return [{ role: 'user', content }];
}

const NAMED = 3;

export function buildPanPatternTitle(names: readonly string[], date = new Date()): string {
  const more = names.length > NAMED ? ` 等 ${names.length} 张` : '';
  return `多盘总结 · ${names.slice(0, NAMED).join('、')}${more} · ${todayText(date)}`;
}

/** Whose charts a stored summary compares. */
export async function patternOfChat(
  { caseJson }: Pick<StudyChatRow, 'caseJson'>,
  rules: ChartRules,
): Promise<Pattern> {
  const { cases } = parseChatMeta(caseJson);
  const parties = await Promise.all(cases.map((desc) => caseOfReport(desc, rules)));
  return {
    names: cases.map(({ name }) => name),
    parties,
    first: parties[0]?.chart ? { ...parties[0], reported: cases[0]?.board } : undefined,
    notes: 0,
  };
}
