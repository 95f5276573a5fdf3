/*
 * Declares the requests for stored chats, their messages and their summaries. Apart from `create`
 * and `list`, each takes the `chatId` of an existing chat. Some answers may be null, so a page has
 * to check them before use.
 */
import { request } from '../declare';
import type {
  ChatSummary,
  SentChart,
  StudyChatListRow,
  StudyChatMsgRow,
  StudyChatRow,
} from '../records/chats';

/**
 * `refChart` and `isErr` are typed unknown: the compiler lets a page pass anything, so a handler
 * has to narrow them itself.
 */
export const chatHistory = {
  create: request<[scene: string, title?: string | null], StudyChatRow>(),
  /** Any `role` but "assistant" counts as the user's. */
  saveMsg: request<
    [
      chatId: number,
      role: string,
      content: string,
      refChart?: unknown,
      isErr?: unknown,
      charts?: readonly SentChart[],
    ],
    StudyChatMsgRow
  >(),
  rename: request<[chatId: number, title: string], void>(),
  setCase: request<[chatId: number, caseJson: string | null], void>(),
  setRecordNo: request<[chatId: number, recordNo: string], void>(),
  list: request<[limit?: number | null, scenePrefix?: string | null], StudyChatListRow[]>(),
  get: request<[chatId: number], StudyChatRow | null>(),
  load: request<[chatId: number], StudyChatMsgRow[]>(),
  delete: request<[chatId: number], void>(),
  getSummary: request<[chatId: number], ChatSummary | null>(),
  saveSummary: request<
    [chatId: number, text: string, upToMsgId: number, tokens: number],
    ChatSummary | null
  >(),
  clearSummary: request<[chatId: number], void>(),
};
