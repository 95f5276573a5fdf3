import type { StoredText } from './persons';

export interface StudyChatRow {
  id: number;
  /** The feature that owns the chat. Histories are filtered by the beginning of this text. */
  scene: string;
  title: StoredText;
  /** The case cards bound to the chat. */
  caseJson: StoredText;
  summary: StoredText;
  summaryUpToMsgId: number | null;
  summaryTokens: number | null;
  summaryTime: StoredText;
  summaryVersion: number | null;
  recordNo: StoredText;
  createTime: StoredText;
  updateTime: StoredText;
}

export interface StudyChatListRow extends StudyChatRow {
  msgCount: number;
}

export type ChatRole = 'user' | 'assistant';

export interface StudyChatMsgRow {
  id: number;
  chatId: number;
  role: ChatRole;
  content: StoredText;
  /** 1 when the question was sent with the bound charts. */
  refChart: number;
  /** Whose charts these were, as a JSON list; older versions kept no names. */
  caseNames: StoredText;
  /** 1 when the content is an error text. */
  isErr: number;
  createTime: StoredText;
}

/** Replaces the older messages of a chat when a question is sent. */
export interface ChatSummary {
  text: string;
  upToMsgId: number;
  tokens: number;
  time: string;
  version: number;
}
