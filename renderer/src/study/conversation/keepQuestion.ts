import { headOf } from '../../lib/cutText';
import { reportError } from '../../lib/reportError';
import type { BoundCases } from '../cases/boundCases';
import type { ConversationStore } from './conversationStore';
import { STUDY_SCENE } from './openChat';
import type { KeptQuestion, Question } from './sendQuestion';

const TITLE_MAX = 20;

/**
 * Stores a question in the open chat. Creates a new chat if none is open, or if another window has
 * deleted it.
 */
export async function keepQuestion(
  store: ConversationStore,
  cases: BoundCases,
  { text, charts }: Question,
  bubbleId: number,
): Promise<KeptQuestion> {
  const { view } = store.get();
  let { chat } = store.get();
  const isAhead = cases.isAhead();
  const meta = cases.meta();
  const title = headOf(text, TITLE_MAX);
  const unstored = { scene: STUDY_SCENE, title, caseJson: meta };
  try {
    if (chat && !(await desk.chatHistory.get(chat.id))) chat = null;
    if (!chat) {
      const { id, createTime } = await desk.chatHistory.create(STUDY_SCENE, title);
      chat = { id, createTime, title };
      if (meta) await cases.persistCasesMeta(id, meta);
      if (view === store.get().view) {
        store.set({ chat });
        cases.adopt(id);
      }
    } else if (isAhead) {
      await cases.persistCasesMeta(chat.id, meta);
    }
  } catch (error) {
    reportError('研习会话新建失败', error);
    return { chat, unstored };
  }
  try {
    const refChart = charts.length > 0;
    const { saveMsg } = desk.chatHistory;
    const row = await saveMsg(chat.id, 'user', text, refChart, false, charts);
    store.patch(bubbleId, { dbId: row.id, unsaved: undefined });
  } catch (error) {
    reportError('研习会话用户消息落库失败', error);
    return { chat, unstored };
  }
  return { chat };
}
