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
  /** The names of these charts, as a JSON list; missing in some messages from before 1.0.0. */
  caseNames: StoredText;
  /** The same charts as a JSON list of `SentChart`; missing in messages from before 1.0.0. */
  charts: StoredText;
  /** 1 when the content is an error text. */
  isErr: number;
  createTime: StoredText;
}

/** A chart that was sent with a question. */
export interface SentChart {
  /** The name that messages show. Before 1.0.0, only this was stored. */
  cited: string;
  /** The system with the birth or the cast. A chart keeps its key when its name changes. */
  key?: string;
  /** A short text that changes with the marks on the board: other rules can change them. */
  board?: string;
  /** Tells it from charts with the same name: has the name, the birth or the cast, and the system. */
  label?: string;
  /** The person or the saved case, which stays the same when name and birth are corrected. */
  uid?: string;
}

/** Replaces the older messages of a chat when a question is sent. */
export interface ChatSummary {
  text: string;
  upToMsgId: number;
  tokens: number;
  time: string;
  version: number;
}
