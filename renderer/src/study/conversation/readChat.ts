import type { StudyChatMsgRow } from '@vondrel/bridge';
import type { BoundCases } from '../cases/boundCases';
import { type CaseCtx, studySentCases } from '../cases/caseCtx';
import { reportedChartOf, sentChartOf } from '../cases/sentChart';
import { caseOfReport } from '../cases/storedCase';
import { buildChatMeta, parseChatMeta } from '../cases/studyMeta';
import { type Reading, sceneKind } from '../report/reading';
import { rowsToBubbles, type StudyBubble } from './bubbles';

/** Reads a stored chat and its cases, ready to be shown. */
export async function readChat(chatId: number, cases: Pick<BoundCases, 'readCasesMeta' | 'rules'>) {
  const [row, messages, summary] = await Promise.all([
    desk.chatHistory.get(chatId),
    desk.chatHistory.load(chatId),
    desk.chatHistory.getSummary(chatId).catch(() => null),
  ]);
  if (!row) throw new Error('没有这个会话');
  const { cases: descs, ref } = parseChatMeta(row.caseJson);
  // A summary of several charts keeps the births for its text alone. Questions are about those persons
  // who are still in the archive.
  const withoutBirths = descs.map(({ snap: _, ...desc }) => desc);
  const isSummary = row.scene === 'pan_pattern';
  const stored = await cases.readCasesMeta(
    isSummary ? buildChatMeta(withoutBirths, ref) : row.caseJson,
  );
  const report: Reading | null = row.scene.startsWith('study')
    ? null
    : {
        mode: sceneKind(row.scene),
        parties: await Promise.all(descs.map((desc) => caseOfReport(desc, cases.rules()))),
      };
  return {
    stored,
    shown: {
      chat: { id: chatId, createTime: row.createTime, title: row.title ?? '' },
      report,
      bubbles: bubblesOf(messages, report, stored.cases),
      summary,
    },
  };
}

/** The stored messages with their charts, which a report has only once for all of them. */
export function bubblesOf(
  messages: readonly StudyChatMsgRow[],
  report: Reading | null,
  cases: readonly CaseCtx[],
): StudyBubble[] {
  if (!report) return rowsToBubbles(messages, studySentCases(cases).map(sentChartOf));
  const charts = report.parties.map(reportedChartOf);
  return rowsToBubbles(messages).map((bubble) => ({ ...bubble, refChart: true, charts }));
}
