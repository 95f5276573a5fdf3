import type { StudyChatRow } from '@vondrel/bridge';
import { isSameRow } from '../../lib/otherArchive';

/** The id alone may belong to another chat in another database. */
export type StoredChat = Pick<StudyChatRow, 'id' | 'createTime'>;

export interface OpenChat extends StoredChat {
  title: string;
}

/** The scene of new chats. */
export const STUDY_SCENE = 'study_interpret';

export const isStored = async (chat: StoredChat): Promise<boolean> =>
  isSameRow(chat, await desk.chatHistory.get(chat.id));

/** The id of a chat that is to be opened again; undefined if the open database lacks it. */
export const storedId = async (chat: StoredChat): Promise<number | undefined> =>
  (await isStored(chat).catch(() => false)) ? chat.id : undefined;
