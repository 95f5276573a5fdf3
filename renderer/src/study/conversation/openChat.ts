import type { StudyChatRow } from '@vondrel/bridge';
import { isSameRow } from '../../lib/otherArchive';

/** Where this is kept over a restart, another archive may have another chat with the same id. */
export type StoredChat = Pick<StudyChatRow, 'id' | 'createTime'>;

export interface OpenChat extends StoredChat {
  title: string;
}

/** The scene of new chats. */
export const STUDY_SCENE = 'study_interpret';

/** The id of the chat; undefined if the open database doesn't have it. */
export const storedId = async (chat: StoredChat): Promise<number | undefined> =>
  isSameRow(chat, await desk.chatHistory.get(chat.id).catch(() => null)) ? chat.id : undefined;
