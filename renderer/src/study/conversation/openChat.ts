import type { StudyChatRow } from '@vondrel/bridge';
import { isSameRow } from '../../lib/otherArchive';
import { failureText, type StudyBubble } from './bubbles';

/** A stored chat. Its number alone may be another one's, in another database. */
export interface OpenChat extends Pick<StudyChatRow, 'id' | 'createTime'> {
  title: string;
}

export const isStored = async (chat: OpenChat): Promise<boolean> =>
  isSameRow(chat, await desk.chatHistory.get(chat.id));

/** Stores what was said elsewhere as the beginning of a chat; `onKept` hears the number of each message. */
export async function keepTalk(
  chat: OpenChat,
  said: readonly StudyBubble[],
  onKept: (bubbleId: number, dbId: number) => void,
): Promise<void> {
  for (const { id, role, content, err, refChart, caseNames } of said) {
    const text = err ? failureText(content, err) : content;
    if (!text) continue;
    const { saveMsg } = desk.chatHistory;
    const row = await saveMsg(chat.id, role, text, refChart, err !== undefined, caseNames);
    onKept(id, row.id);
  }
}
