import type { BoundCases } from '../cases/boundCases';
import { studySentCases } from '../cases/caseCtx';
import { sentChartOf } from '../cases/sentChart';
import { rowsToBubbles } from './bubbles';

/** Reads a stored chat and its cases, ready to be shown. */
export async function readChat(chatId: number, cases: Pick<BoundCases, 'readCasesMeta'>) {
  const [row, messages, summary] = await Promise.all([
    desk.chatHistory.get(chatId),
    desk.chatHistory.load(chatId),
    desk.chatHistory.getSummary(chatId).catch(() => null),
  ]);
  if (!row) throw new Error('没有这个会话');
  const stored = await cases.readCasesMeta(row.caseJson);
  const charts = studySentCases(stored.cases).map(sentChartOf);
  return {
    stored,
    shown: {
      chat: { id: chatId, createTime: row.createTime, title: row.title ?? '' },
      isReport: !row.scene.startsWith('study'),
      bubbles: rowsToBubbles(messages, charts),
      summary,
    },
  };
}
