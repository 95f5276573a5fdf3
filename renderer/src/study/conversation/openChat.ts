import type { StudyChatRow } from '@vondrel/bridge';
import { isSameRow } from '../../lib/otherArchive';
import { failureText, type StudyBubble } from './bubbles';

/** A stored chat. The id alone may belong to another chat in another database. */
export interface OpenChat extends Pick<StudyChatRow, 'id' | 'createTime'> {
  title: string;
}

export const isStored = async (chat: OpenChat): Promise<boolean> =>
  isSameRow(chat, await desk.chatHistory.get(chat.id));

/** Stores messages of another database as the beginning of a chat; `onKept` gets their new ids. */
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
