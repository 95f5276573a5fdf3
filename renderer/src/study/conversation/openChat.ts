import type { StudyChatRow } from '@vondrel/bridge';
import { isSameRow } from '../../lib/otherArchive';

/** The id is not enough, because another database may have another chat with the same id. */
export type StoredChat = Pick<StudyChatRow, 'id' | 'createTime'>;

export interface OpenChat extends StoredChat {
  title: string;
}

/** The scene of new chats. */
export const STUDY_SCENE = 'study_interpret';

export const isStored = async (chat: StoredChat): Promise<boolean> =>
  isSameRow(chat, await desk.chatHistory.get(chat.id));

/** The id of the chat; undefined if the open database doesn't have it. */
export const storedId = async (chat: StoredChat): Promise<number | undefined> =>
  (await isStored(chat).catch(() => false)) ? chat.id : undefined;
